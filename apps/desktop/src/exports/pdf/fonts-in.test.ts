import { expect, test } from "vitest";
import { fontsIn } from "./fonts-in";

test("the fonts of a PDF are found behind more photos than a text can hold", () => {
  const pdf = Buffer.alloc(2 ** 29 + 100);
  pdf.write("/FontFile2 3 0 R /BaseFont /ABCDEF+Lora-Bold", 2 ** 29);
  expect(fontsIn(pdf)).toEqual({ fonts: 1, fontNames: ["Lora-Bold"] });
});
