import type { model } from "@wenucraft/canvas-engine";
import { afterEach, expect, test } from "vitest";
import { openDesign, words } from "../../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

let open: Open;
afterEach(() => open.close());

const text = (id: string) => open.object(id) as model.Textbox;
const letters = () => open.bridge.selection()!.letters;
const [red, blue] = ["#ff0000", "#0000ff"];

test("each letter has its colour, counted as the text counts it", async () => {
  open = await openDesign([{ elements: [words("a", "H😀 a\nyou"), words("long", "x".repeat(301))] }]);
  const { bridge } = open;
  bridge.selectLayer("a");
  expect(letters()!.map(({ index, ch }) => `${ch}${index}`)).toEqual(["H0", "😀1", "a3", "y5", "o6", "u7"]);
  bridge.setLetterColor(6, red, false);
  expect([letters()![4]!.color, bridge.canUndo()]).toEqual([red, false]);
  bridge.setCurved(true);
  expect(letters()!.map(({ index, ch }) => `${ch}${index}`)).toEqual(["H0", "😀1", "a4", "y6", "o7", "u8"]);
  bridge.setLetterColor(1, blue);
  expect(letters()!.map(({ color }) => color)).toEqual(["#112233", blue, "#112233", "#112233", red, "#112233"]);
  expect(bridge.selection()!.textStyle!.mixedColor).toBe(true);
  bridge.selectLayer("long");
  expect(letters()).toBeNull();
});

test("the first line's colours repeat, gaps included, until they are cleared", async () => {
  open = await openDesign([{ elements: [words("a", "ABCD\nxy")] }]);
  const { bridge } = open;
  bridge.selectLayer("a");
  bridge.setLetterColor(5, red);
  bridge.applyMultipleColors();
  expect([bridge.selection()!.multipleColors, letters()![4]!.color]).toEqual([false, red]);
  bridge.setLetterColor(0, red);
  bridge.setLetterColor(2, blue);
  bridge.applyMultipleColors();
  const line = text("a").styles[3]!;
  expect(Array.from({ length: 17 }, (_letter, index) => line[index]?.fill ?? "-").join(" ")).toBe(`${Array(5).fill(`${red} - ${blue}`).join(" ")} ${red} -`);
  expect(bridge.selection()!.multipleColors).toBe(true);
  bridge.clearMultipleColors();
  expect([bridge.selection()!.multipleColors, text("a").styles, text("a").zunMultipleStyles]).toEqual([false, {}, "{}"]);
});

test("repeated colours go on in a text that was arched, and once it is straight again", async () => {
  open = await openDesign([{ elements: [words("a", "AB\nCD")] }]);
  const { bridge } = open;
  bridge.selectLayer("a");
  bridge.setLetterColor(0, red);
  bridge.setLetterColor(1, blue);
  bridge.applyMultipleColors();
  const colours = () => letters()!.map(({ color }) => (color === red ? "r" : color === blue ? "b" : "-")).join("");
  const pinned = text("a").styles;
  bridge.setCurved(true);
  bridge.apply({ text: "AB\nCDEFG" });
  expect(colours()).toBe("rbrbrbr");
  bridge.setCurved(false);
  bridge.apply({ text: "AB\nCDEFGH" });
  expect([colours(), text("a").styles]).toEqual(["rbrbrbrb", pinned]);
});

test("a text follows another one's words, font, size and form; none may follow itself in a round", async () => {
  const elements = [words("a", "Party", { fontSize: 60 }), words("b", "x", { fill: red }), words("c", "y"), words("d", "z", { zunFlowObjectId: "__None__" })];
  open = await openDesign([{ elements }]);
  const { bridge } = open;
  bridge.selectLayer("a");
  bridge.setCurved(true);
  bridge.selectLayer("c");
  bridge.setFollow({ leaderId: "b" });
  bridge.selectLayer("b");
  bridge.setFollow({ leaderId: "a" });
  expect(text("b")).toMatchObject({ type: "curvedText", text: "Party", fontSize: 60, fill: red });
  bridge.setFollow({ percent: 250 }, false);
  expect([text("b").zunFlowObjectPercent, text("b").scaleX, text("c").text, text("c").type]).toEqual([200, 2, "Party", "curvedText"]);
  expect(text("b").getCenterPoint().distanceFrom(text("a").getCenterPoint())).toBeLessThan(0.01);
  bridge.selectLayer("a");
  expect(bridge.selection()!.follow).toMatchObject({ leaderId: null, leaders: [{ id: "d" }] });
  // As another program might have stored it.
  text("a").set({ zunFlowObjectId: "c" });
  bridge.apply({ text: "Round" });
  expect(text("c").text).toBe("Round");
  bridge.selectLayer("b");
  bridge.setFollow({ leaderId: null });
  expect([bridge.selection()!.follow!.leaderId, text("b").text]).toEqual([null, "Round"]);
});

test.each<[string, (copy: model.Textbox) => void]>([
  ["on the page", (copy) => {
    copy.enterEditing();
    copy.selectAll();
    copy.hiddenTextarea!.focus();
    document.execCommand("insertText", false, "28.00");
  }],
  ["beside it", () => open.bridge.apply({ text: "28.00" })],
])("what is typed %s into a text that repeats another is there for good, in all of them", async (_place, type) => {
  open = await openDesign([{ elements: [words("a", "14.50"), words("b", "14.50", { zunFlowObjectId: "a" }), words("c", "14.50", { zunFlowObjectId: "a" })] }]);
  open.bridge.selectLayer("b");
  type(text("b"));
  expect(["a", "b", "c"].map((id) => text(id).text)).toEqual(["28.00", "28.00", "28.00"]);
});

test("a text is clicked where it grew for what was typed into one that repeats it", async () => {
  open = await openDesign([{ elements: [words("a", "Tea", { left: 200, width: 40, textAlign: "right" }), words("b", "Tea", { left: 200, width: 40, textAlign: "right", zunFlowObjectId: "a" })] }]);
  open.bridge.selectLayer("b");
  open.bridge.apply({ text: "Peppermint" });
  expect(text("a").getBoundingRect().left).toBeCloseTo(text("a").left);
});

test("letters that were coloured in a text that repeats another stay so while more are typed there", async () => {
  open = await openDesign([{ elements: [words("a", "Tea"), words("b", "Tea", { zunFlowObjectId: "a" })] }]);
  open.bridge.selectLayer("b");
  open.bridge.setLetterColor(1, red);
  open.bridge.apply({ text: "Teas" });
  expect([text("a").styles, text("b").styles]).toEqual(Array(2).fill({ 0: { 1: { fill: red } } }));
});

test("typed into a text that repeats it, new words leave an arch in its place, and a gradient goes over all lines", async () => {
  const gradient = { gradientChecked: true, gradientStyle: "linear", gradientAngle: 90, gradientStartColor: red, gradientEndColor: blue };
  open = await openDesign([{ elements: [words("a", "Party", { zunStyles: gradient }), words("b", "Party", { zunFlowObjectId: "a" })] }]);
  const { bridge } = open;
  text("a").zunUpdateGradient();
  bridge.selectLayer("b");
  bridge.apply({ text: "Party\ntime" });
  expect((text("a").fill as unknown as model.Gradient<"linear">).coords.y1).toBeCloseTo(text("a").height);
  bridge.setCurved(true);
  bridge.selectLayer("a");
  bridge.setCurved(true);
  const middle = text("a").getCenterPoint();
  bridge.selectLayer("b");
  bridge.apply({ text: "Party time for everybody" });
  expect(text("a").getCenterPoint().distanceFrom(middle)).toBeLessThan(0.01);
});

test.each<[string, (bridge: Open["bridge"]) => void, string[]]>([
  ["an arch", (bridge) => bridge.setCurved(true), ["textAlign", "radius"]],
  ["a wave", (bridge) => {
    bridge.setTextPath(true);
    bridge.setTextPathShape({ shape: "wave", align: "descender", startOffset: 7, side: "right" });
  }, ["textAlign", "path", "zunTextPathType", "pathAlign", "pathStartOffset", "pathSide"]],
])("a follower on %s keeps that while its leader, a text box, moves and is aligned", async (_form, bend, settings) => {
  open = await openDesign([{ elements: [words("a", "Party", { textAlign: "left" }), words("b", "Party", { textAlign: "center", zunFlowObjectId: "a" })] }]);
  const { bridge } = open;
  bridge.selectLayer("b");
  bend(bridge);
  const form = () => settings.map((name) => (text("b").toObject() as unknown as Record<string, unknown>)[name]);
  const before = form();
  bridge.selectLayer("a");
  bridge.nudge(10, 0);
  bridge.setParagraph({ textAlign: "right" });
  expect(form()).toEqual(before);
});

test("a follower has its leader's coloured letters, from every line, whichever of them is bent", async () => {
  const styles = { 1: { 0: { fill: red } } };
  open = await openDesign([{ elements: [words("a", "Hi\nyou", { styles }), words("b", "x", { zunFlowObjectId: "a" })] }]);
  const { bridge } = open;
  const bend = (id: string, on: boolean) => {
    bridge.selectLayer(id);
    bridge.setCurved(on);
    bridge.selectLayer("a");
    bridge.nudge(10, 0);
  };
  bend("b", true);
  expect(text("b").styles).toEqual({ 0: { 3: { fill: red } } });
  bend("a", true);
  bend("b", false);
  expect([text("a").type, text("b").styles]).toEqual(["curvedText", styles]);
});
