import { beforeEach, describe, expect, test } from "vitest";
import { IText, StaticCanvas, Textbox } from "../model";
import { FormatText } from "./format-text";

describe("a style for a text", () => {
  let text: IText;
  const own = (name: string) => text.getSelectionStyles(0, 4).map((style) => (style as Record<string, unknown>)[name]);
  const select = (start: number, end: number) => Object.assign(text, { isEditing: true, selectionStart: start, selectionEnd: end });

  beforeEach(() => {
    text = new IText("word", { fill: "#000000", zunStyles: { strokeChecked: false, color: "#000000" } });
    text.setSelectionStyles({ fill: "#ff0000", fontWeight: "bold" }, 1, 2);
  });

  test("reaches the whole text when nothing is typed, and its settings remember the colour", () => {
    FormatText.setStyle(text, "fill", "#00ff00");
    expect([text.fill, own("fill"), own("fontWeight")]).toEqual(["#00ff00", Array(4).fill(undefined), [undefined, "bold", undefined, undefined]]);
    expect(text.zunStyles).toEqual({ strokeChecked: false, color: "#00ff00" });
  });

  test("leaves an empty list to store when no letter has a style of its own", () => {
    FormatText.setStyle(text, "fill", "#00ff00");
    FormatText.setStyle(text, "fontWeight", "normal");
    expect(text.toObject().styles).toEqual([]);
  });

  test.each([["a caret", 2, 2], ["all of it", 0, 4]])("reaches the whole text with %s selected", (_what, start, end) => {
    select(start, end);
    FormatText.setStyle(text, "fill", "#00ff00");
    expect([text.fill, own("fill")]).toEqual(["#00ff00", Array(4).fill(undefined)]);
  });

  test.each([
    ["fontWeight", "bold", false, ["bold", "", "bold", undefined]],
    ["fontWeight", "bold", true, ["bold", "bold", "bold", undefined]],
    ["fill", "#ff0000", false, ["#ff0000", "#ff0000", "#ff0000", undefined]],
  ])("reaches the selected characters: %s %s, directly: %s", (name, value, isDirect, expected) => {
    select(0, 3);
    FormatText.setStyle(text, name, value, isDirect);
    expect(own(name)).toEqual(expected);
    expect(text.get(name)).not.toBe(value);
  });

  test("on characters is seen at once in a text that was drawn before", () => {
    const canvas = new StaticCanvas(document.createElement("canvas"), { width: 200, height: 80 });
    const box = new Textbox("word", { width: 200 }) as unknown as IText;
    canvas.add(box);
    canvas.renderAll();
    Object.assign(box, { isEditing: true, selectionStart: 2, selectionEnd: 4 });
    FormatText.setStyle(box, "fill", "#00ff00", true);
    canvas.renderAll();
    const { data } = canvas.getContext().getImageData(0, 0, 200, 80);
    expect(data.some((value, index) => index % 4 === 1 && value > 200 && data[index - 1]! < 50)).toBe(true);
  });
});
