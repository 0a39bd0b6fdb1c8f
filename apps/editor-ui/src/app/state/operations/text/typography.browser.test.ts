import type { model } from "@wenucraft/canvas-engine";
import fredoka from "@fontsource/fredoka/files/fredoka-latin-400-normal.woff2?url";
import { afterEach, describe, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { openDesign, shape, words } from "../../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

describe("text style", () => {
  let open: Open;
  afterEach(() => open.close());

  const text = (id: string) => open.object(id) as model.IText;
  const type = (id: string, start: number, end: number) => {
    open.bridge.selectLayer(id);
    text(id).enterEditing();
    text(id).setSelectionStart(start);
    text(id).setSelectionEnd(end);
  };

  test("where texts disagree the first press turns bold on for all, as one step", async () => {
    open = await openDesign([{ elements: [words("a", "Tea", { fontWeight: "bold" }), words("b", "Cake"), shape("c")] }]);
    const { bridge } = open;
    const weights = () => ["a", "b"].map((id) => text(id).fontWeight);
    bridge.selectAll();
    expect(bridge.selection()).toMatchObject({ count: 3, textCount: 2, mixed: ["bold"] });
    bridge.toggleBold();
    expect(weights()).toEqual(["bold", "bold"]);
    bridge.toggleBold();
    expect(weights()).toEqual(["normal", "normal"]);
    await bridge.undo();
    await bridge.undo();
    expect(weights()).toEqual(["bold", "normal"]);
    expect(bridge.canUndo()).toBe(false);
  });

  test.each([
    ["a paragraph's last line keeps its words together", "Tea and cake for all of us", { fromLeft: true, toRight: false }],
    ["a Hebrew one's does so at the right", "חג שמח לכל המשפחה שלנו", { fromLeft: false, toRight: true }],
    ["a title is spread over its box", "Tea time", { fromLeft: true, toRight: true }],
  ])("justified, %s", async (_what, written, reaches) => {
    open = await openDesign([{ elements: [words("a", "New text", { width: 150 })] }]);
    open.bridge.selectLayer("a");
    open.bridge.setParagraph({ textAlign: "justify" });
    open.bridge.apply({ text: written });
    const last = text("a").textLines.length - 1;
    const left = text("a")._getLineLeftOffset(last);
    const right = text("a").__charBounds[last]!.reduce((sum, { kernedWidth }) => sum + kernedWidth, left);
    expect({ fromLeft: left < 1, toRight: right > 149 }).toEqual(reaches);
    expect(open.bridge.selection()!.textStyle!.textAlign).toBe("justify");
  });

  test("what is selected while typing is styled alone", async () => {
    open = await openDesign([{ elements: [words("a", "Tea party"), words("b", "Cake")] }]);
    const { bridge } = open;
    type("a", 4, 9);
    bridge.toggleItalic();
    bridge.apply({ fill: "#ff0000" });
    expect(bridge.selection()!.textStyle).toMatchObject({ italic: true, color: "#ff0000", range: { start: 4, end: 9 } });
    expect(text("a")).toMatchObject({ fontStyle: "normal", fill: "#112233" });
    text("a").setSelectionStart(1);
    expect(bridge.selection()!.textStyle).toMatchObject({ color: "#112233", mixedColor: true });
    bridge.clearSelection();
    bridge.selectAll();
    expect(bridge.selection()).toMatchObject({ fill: null, mixed: ["fill"] });
    bridge.selectLayer("a");
    expect(bridge.selection()!.textStyle).toMatchObject({ italic: false, color: "#112233", mixedColor: true, range: null });
    bridge.apply({ fill: "#00ff00" });
    expect(bridge.selection()!.textStyle).toMatchObject({ color: "#00ff00", mixedColor: false });
  });

  test("a text of which only a bold headline is left shows as bold, and one press ends that", async () => {
    const [bold, isBold] = [{ fontWeight: "bold" }, () => open.bridge.selection()!.textStyle!.bold];
    open = await openDesign([{ elements: [words("a", "Tea\nand cake", { styles: { 0: { 0: bold, 1: bold, 2: bold } } })] }]);
    const { bridge } = open;
    bridge.selectLayer("a");
    expect(isBold()).toBe(false);
    bridge.apply({ text: "Tea" });
    expect(isBold()).toBe(true);
    bridge.toggleBold();
    expect(text("a").getStyleAtPosition(0, true).fontWeight).toBe("normal");
  });

  test("fonts that were only tried on leave each text and each letter its own", async () => {
    const styles = { 0: { 1: { fontFamily: "Georgia" } } };
    open = await openDesign([{ elements: [words("a", "Tea", { styles, fontFamily: "Arial, serif" }), words("b", "Cake", { fontFamily: "Courier" })] }]);
    const { bridge } = open;
    const families = () => [text("a").fontFamily, text("a").styles[0]?.[1]?.fontFamily, text("b").fontFamily];
    const before = families();
    bridge.selectAll();
    bridge.tryFont("Impact");
    expect(families()).toEqual(["Impact, serif", undefined, "Impact"]);
    expect(bridge.serialisePage()!.elements.map(({ fontFamily }) => fontFamily)).toEqual(["Arial, serif", "Courier"]);
    bridge.tryFont("Verdana");
    bridge.tryFont(null);
    expect([families(), bridge.dirty()]).toEqual([before, false]);
    bridge.tryFont("Impact");
    bridge.pickFont("Verdana");
    expect(families()).toEqual(["Verdana, serif", undefined, "Verdana"]);
    await bridge.undo();
    expect([families(), bridge.canUndo()]).toEqual([before, false]);
  });

  test("a text stays where it is, and as wide, while fonts are tried on it", async () => {
    document.fonts.add(await new FontFace("Fredoka", `url(${fredoka})`).load());
    open = await openDesign([{ elements: [words("a", "Anna & Jonas"), words("b", "follow the music"), words("c", "Reception", { width: 1 })] }]);
    const { bridge } = open;
    bridge.selectLayer("a");
    bridge.setCurved(true);
    bridge.selectLayer("b");
    bridge.setTextPath(true);
    bridge.selectAll();
    const places = () => bridge.serialisePage()!.elements.map(({ left, top, width }) => [left, top, width]);
    const before = places();
    for (const family of ["Fredoka", "Courier", "Fredoka"]) {
      bridge.tryFont(family);
      expect(places()).toEqual(before);
    }
    bridge.tryFont(null);
    expect(places()).toEqual(before);
  });

  test("characters come in at the caret, or at the end", async () => {
    open = await openDesign([{ elements: [words("a", "Teas")] }]);
    const { bridge } = open;
    type("a", 1, 3);
    bridge.insertText("♥");
    expect([text("a").text, text("a").selectionStart]).toEqual(["T♥s", 2]);
    bridge.clearSelection();
    bridge.selectLayer("a");
    bridge.insertText("!");
    expect(bridge.layers()[0].label).toBe("T♥s!");
    bridge.setTextCase("upper");
    expect(bridge.selection()!.text).toBe("T♥S!");
  });

  test("typing goes on from what a panel has made of the text", async () => {
    open = await openDesign([{ elements: [words("a", "Tea party")] }]);
    const { bridge } = open;
    type("a", 9, 9);
    bridge.apply({ text: "Coffee" });
    await userEvent.keyboard("!");
    bridge.setTextCase("upper");
    await userEvent.keyboard("?");
    expect(text("a").text).toBe("COFFEE!?");
  });

  test("a size reaches the texts alone; a setting that nothing takes changes nothing", async () => {
    open = await openDesign([{ elements: [words("a", "Tea"), shape("b")] }]);
    const { bridge } = open;
    bridge.selectLayer("b");
    bridge.applyEach({ fontSize: 28 });
    bridge.setParagraph({ textAlign: "right" });
    expect(bridge.dirty()).toBe(false);
    bridge.selectAll();
    bridge.applyEach({ fontSize: 28 }, false);
    expect([text("a").fontSize, bridge.dirty(), bridge.canUndo()]).toEqual([28, true, false]);
  });

  test("the frame around several texts stays around them with another size", async () => {
    open = await openDesign([{ elements: [words("a", "Tea"), words("b", "Tea and cake for all", { top: 80 })] }]);
    open.bridge.selectAll();
    const bottom = (object: model.FabricObject) => object.getBoundingRect().top + object.getBoundingRect().height;
    for (const fontSize of [90, 12]) {
      open.bridge.applyEach({ fontSize });
      expect(bottom(open.canvas.getActiveObject()!)).toBeCloseTo(Math.max(bottom(text("a")), bottom(text("b"))));
    }
  });

  test.each([
    ["words", { textAlign: "right" }],
    ["mirror writing", { textAlign: "left", flipX: true }],
  ])("a box is brought in to its %s; the side that they are aligned to stays", async (_name, settings) => {
    open = await openDesign([{ elements: [words("a", "Tea", { ...settings, angle: 20 })] }]);
    const { bridge } = open;
    bridge.selectLayer("a");
    const side = text("a").getPointByOrigin("right", "center");
    expect(bridge.fitTextBox()).toBe(true);
    expect(text("a").width).toBeLessThan(60);
    expect(text("a").getPointByOrigin("right", "center").distanceFrom(side)).toBeCloseTo(0);
    expect([bridge.canFitTextBox(), bridge.fitTextBox()]).toEqual([false, false]);
  });
});
