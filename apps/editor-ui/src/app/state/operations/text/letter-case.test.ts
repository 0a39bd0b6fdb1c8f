import { expect, test } from "vitest";
import { inCase } from "./letter-case";

test.each([
  ["hello-world (new) o'neil", "Hello-World (New) O'Neil"],
  ["DON'T STOP, we’re here", "Don't Stop, We’re Here"],
  ["“élan” — ärger\nnächste zeile", "“Élan” — Ärger\nNächste Zeile"],
  ["КОМП'ЮТЕР д’артаньяна", "Комп'ютер Д’Артаньяна"],
  ["ﬁsh auf der straße", "Fish Auf Der Straße"],
])("writes %s as a title", (text, title) => {
  expect(inCase(text, "title")).toBe(title);
});
