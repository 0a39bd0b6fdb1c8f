import { expect, it } from "vitest";
import { FabricText, Textbox } from "../model";
import { installOnce } from "../util/install-once";
import { WordsWithoutSpacesHook } from "./words-without-spaces";

installOnce(WordsWithoutSpacesHook);

it.each([
  ["Chinese", "人人生而自由在尊嚴和權利上一律平等"],
  ["Japanese", "すべての人間は自由であり平等である"],
  ["Thai", "ขอเชิญร่วมงานวันเกิดของเรา"],
  ["Lao", "ມະນຸດທຸກຄົນເກີດມາມີສິດທິ"],
  ["Khmer", "មនុស្សទាំងអស់កើតមកមានសេរីភាព"],
  ["Burmese", "လူတိုင်းသည်တူညီလွတ်လပ်သော"],
])("a %s sentence breaks in its box", (_, sentence) => {
  const text = sentence.repeat(4);
  const box = new Textbox(text, { fontSize: 40, width: 300 });
  expect(box.width).toBe(300);
  expect(box.textLines.length).toBeGreaterThan(1);
  expect(box.textLines.join("")).toBe(text);
});

it("one that fits stays whole, whatever stands beside it", () => {
  const { width } = new FabricText("生日快乐", { fontSize: 40 });
  expect(new Textbox("祝 生日快乐", { fontSize: 40, width }).textLines).toEqual(["祝", "生日快乐"]);
});

it("a box that a long name makes wider has the same lines when it is opened again", () => {
  // Lines may break at a space without a width, and letters that are all the same fit in any font.
  const [text, lines] = ["H HH\u200bHH HHHHH", ["H", "HH\u200bHH", "HHHHH"]];
  const box = new Textbox(text, { fontSize: 40, width: new FabricText("HHH", { fontSize: 40 }).width });
  expect(box.textLines).toEqual(lines);
  expect(new Textbox(text, { fontSize: 40, width: box.width }).textLines).toEqual(lines);
});

it("lines that may break anywhere get no spaces between Arabic letters", () => {
  expect(new Textbox("حفل زفاف", { splitByGrapheme: true, width: 500 }).textLines).toEqual(["حفل زفاف"]);
});
