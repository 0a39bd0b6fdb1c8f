import { expect, test } from "vitest";
import type { DesignDocument, DesignPage } from "@wenucraft/design-format";
import { canvasData } from "./canvas-data";

test("the bleed is drawn in design units, whatever the design's resolution", () => {
  const page: DesignPage = { page_num: 1, elements: [], background: null };
  const card: DesignDocument = {
    name: "", width: 750, height: 1050, unit: "in", dpi: 150, print: { width: 5, height: 7, unit: "in" }, bleed: true, bleed_value: 0.125, pages: [page],
  };
  expect(canvasData(card, page)).toMatchObject({ bleed: true, bleedValue: 18.75 });
  expect(canvasData({ ...card, print: undefined, bleed: undefined }, page)).toMatchObject({ bleed: false, bleedValue: 12 });
});
