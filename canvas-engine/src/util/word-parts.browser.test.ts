import { expect, it } from "vitest";
import { wordParts } from "./word-parts";

it.each([
  ["「日」、日（日）日！", "「日」、|日|（日）|日！"],
  ["日“日”——日", "日|“日”——|日"],
  ["日Anna-Maria日", "日|Anna-Maria|日"],
  ["日っ日ェ日", "日っ|日ェ|日"],
  ["日10:30日￥100", "日|10:30|日￥100"],
  ["日👩‍👩‍👧🎉日", "日|👩‍👩‍👧|🎉|日"],
  ["བ་མི་", "བ་|མི་"],
  ["ልጅ፡ሁሉ", "ልጅ፡|ሁሉ"],
  ["e-mail@example.org", "e-mail@example.org"],
])("%s may break as %s", (sentence, parts) => {
  const letters = Array.from(new Intl.Segmenter().segment(sentence), ({ segment }) => segment);
  expect(wordParts(letters).map((part) => part.join("")).join("|")).toBe(parts);
});
