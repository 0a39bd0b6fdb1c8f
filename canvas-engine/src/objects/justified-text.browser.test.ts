import { beforeAll, expect, it } from "vitest";
import { Canvas, Textbox } from "../model";
import { installOnce } from "../util/install-once";
import { JustifiedTextHook } from "./justified-text";

beforeAll(() => installOnce(JustifiedTextHook));

/** How the words of "one two  three" look: letters that follow each other in one colour are drawn together. */
it.each([
  ["the letter after a space", { 4: "red" }, ["one", "t:red", "wo", "three"]],
  ["the letter after two spaces", { 9: "red" }, ["one", "two", "t:red", "hree"]],
  ["a space", { 3: "red" }, ["one", "two", "three"]],
  ["a space and the letter before it", { 2: "red", 3: "red" }, ["on", "e:red", "two", "three"]],
  ["a whole word", { 4: "red", 5: "red", 6: "red" }, ["one", "two:red", "three"]],
])("in a justified line, %s has its own colour, on the canvas and in SVG", (_, colours, looks) => {
  const styles = { 0: Object.fromEntries(Object.entries(colours).map(([index, fill]) => [index, { fill }])) };
  const text = new Textbox("one two  three", { textAlign: "justify", width: 400, fill: "black", styles });
  const canvas = new Canvas(undefined, { width: 400, height: 100 });
  canvas.add(text);

  const drawn: string[] = [];
  const ctx = canvas.getContext();
  ctx.fillText = (letters) => void drawn.push(look(letters, String(ctx.fillStyle) === "#ff0000"));
  text._render(ctx);
  const written = Array.from(text.toSVG().matchAll(/<tspan([^>]*)>([^<]*)/g), ([, style, letters]) => look(letters!, style!.includes("rgb(255,0,0)")));
  expect([drawn, written].map((parts) => parts.filter(Boolean))).toEqual([looks, looks]);
});

const look = (letters: string, red: boolean) => letters.trim() && letters.trim() + (red ? ":red" : "");
