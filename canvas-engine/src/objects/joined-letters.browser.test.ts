import { expect, it } from "vitest";
import { Canvas, Textbox } from "../model";
import { installOnce } from "../util/install-once";
import { JoinedLettersHook } from "./joined-letters";

it("parts of an Arabic word in colours of their own follow each other without a gap", () => {
  installOnce(JoinedLettersHook);
  const text = new Textbox("السبت", { direction: "rtl", width: 300, fontSize: 60, styles: { 0: { 2: { fill: "red" }, 3: { fill: "red" } } } });
  const canvas = new Canvas(undefined, { width: 400, height: 100 });
  canvas.add(text);
  const ctx = canvas.getContext();
  const drawn: { letters: string; x: number; width: number }[] = [];
  ctx.fillText = (letters, x) => void drawn.push({ letters, x, width: ctx.measureText(letters).width });
  text._render(ctx);
  expect(drawn.map(({ letters }) => letters)).toEqual(["ال", "سب", "ت"]);
  expect(drawn[1]!.x).toBeCloseTo(drawn[0]!.x - drawn[0]!.width, 0);
});
