import { letterPlaces, type model } from "@wenucraft/canvas-engine";
import { afterEach, expect, test } from "vitest";
import { fieldBeside, openDesign, randomFrom, words } from "../../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

let open: Open;
let field: HTMLTextAreaElement;
afterEach(async () => {
  field.remove();
  await open.close();
});

const [red, blue] = ["#ff0000", "#0000ff"];
const text = () => open.object("a") as model.IText;

/** Each letter's own colour, line breaks left out. */
function colours(): unknown[] {
  const { styles, type } = text();
  return letterPlaces(text()).map(({ line, column, unit }) => (type === "curvedText" ? styles[0]?.[unit] : styles[line]?.[column])?.fill);
}
const coloured = (letters: string) => Object.fromEntries([...letters].map((letter, column) => [column, { r: { fill: red }, b: { fill: blue } }[letter] ?? {}]));

/** A text with a field beside it. */
async function begin(content: string, styles: object, bend: () => void): Promise<void> {
  open = await openDesign([{ elements: [words("a", content, { styles })] }]);
  open.bridge.selectLayer("a");
  bend();
  field = fieldBeside(open.bridge);
}
function write(start: number, end: number, letters: string): void {
  field.focus();
  field.setSelectionRange(start, end);
  document.execCommand(letters ? "insertText" : "delete", false, letters);
}

const forms: [string, () => void][] = [
  ["a box", () => {}],
  ["an arch", () => open.bridge.setCurved(true)],
  ["a wave", () => (open.bridge.setTextPath(true), open.bridge.setTextPathShape({ shape: "wave" }))],
];

test.each(forms)("a field that corrects the words of %s leaves the other letters their colours, also in another case", async (_form, bend) => {
  await begin("Anna & Jonas\nund 😀 alle", { 0: coloured("rrrr---bbbbb"), 1: coloured("b-r-b-r-b-") }, bend);
  const random = randomFrom(1);
  const upTo = (most: number) => Math.floor(random() * (most + 1));
  const count = (part: string) => letterPlaces({ text: part, graphemeSplit: text().graphemeSplit }).length;
  for (let edit = 0; edit < 60; edit += 1) {
    const letters = [...field.value];
    const first = upTo(letters.length);
    const [start, end] = [first, first + upTo(4)].map((place) => letters.slice(0, place).join("").length) as [number, number];
    const [before, was] = [colours(), field.value];
    write(start, end, ["", "a", "Jo", "\n", "an\nna", "😀"][upTo(5)]!);
    if (edit % 10 === 0) open.bridge.setTextCase(edit % 20 ? "upper" : "lower");
    const after = colours();
    const { selectionEnd: caret, value } = field;
    const [from, behind] = [count(value.slice(0, Math.min(start, caret))), count(value.slice(caret))];
    expect(after, `${edit}: ${JSON.stringify([was, value])}`).toEqual([...before.slice(0, from), ...after.slice(from, after.length - behind), ...before.slice(before.length - behind)]);
  }
});

test.each(forms)("a name put in front, and one that is put right, in %s", async (_form, bend) => {
  await begin("Anna & Jonas", { 0: coloured("-------rrrrr") }, bend);
  for (const [at, letter] of [..."Joh"].entries()) write(at, at, letter);
  expect(colours()).toEqual([...Array(10).fill(undefined), ...Array(5).fill(red)]);
  write(10, 15, "T");
  write(11, 11, "om");
  expect([text().text, colours().slice(10)]).toEqual(["JohAnna & Tom", [red, red, red]]);
  // Without a field, nobody says where the words are different.
  open.bridge.apply({ text: "Anna & Tom" });
  open.bridge.insertText("!");
  expect([text().text, colours()]).toEqual(["Anna & Tom!", [...Array(7).fill(undefined), ...Array(4).fill(red)]]);
});

test.each(forms)("letters that have two capitals leave the others their colours in %s, also on the way back", async (_form, bend) => {
  await begin("Maß ŉ Straße", { 0: coloured("r-b---rb--r-") }, bend);
  open.bridge.setTextCase("upper");
  const [r, b, n] = [red, blue, undefined];
  expect([text().text, colours()]).toEqual(["MASS ʼN STRASSE", [r, n, b, b, n, n, n, n, r, b, n, n, r, r, n]]);
  open.bridge.setTextCase("lower");
  expect([text().text, colours()]).toEqual(["mass ʼn strasse", [r, n, b, b, n, n, n, n, r, b, n, n, r, r, n]]);
});

test.each(forms)("a field leaves the lines their colours in %s, however the text ends them", async (_form, bend) => {
  await begin("one\r\ntwo\r\nend", { 0: coloured("rrr"), 1: coloured("bbb") }, bend);
  write(field.value.length, field.value.length, "s");
  expect([text().text, colours()]).toEqual(["one\ntwo\nends", [red, red, red, blue, blue, blue, ...Array(4).fill(undefined)]]);
});

test("a text that is in capitals whatever is typed takes them from a field, too", async () => {
  await begin("ANNA", { 0: coloured("rrbb") }, () => {});
  text().set({ zunForceText: "force_uppercase" });
  write(2, 2, "ß");
  expect([text().text, colours()]).toEqual(["ANSSNA", [red, red, red, red, blue, blue]]);
});
