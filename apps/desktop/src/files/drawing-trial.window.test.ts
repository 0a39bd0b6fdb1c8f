import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { type ExportStudio, openStudio } from "../../tests/exporting";
import { hangingDrawings } from "./drawing-trial";

let studio: ExportStudio;
beforeAll(async () => void (studio = await openStudio()));
afterAll(() => studio.close());

/** Twelve patterns of which each holds the one before ten times. */
const endless = (size: string) => `<svg xmlns="http://www.w3.org/2000/svg" ${size}><pattern id="p0" width="9" height="9" patternUnits="userSpaceOnUse"><path d="M0 0h5v5z"/></pattern>
  ${Array.from({ length: 12 }, (_, level) => `<pattern id="p${level + 1}" width="99" height="99" patternUnits="userSpaceOnUse">${`<path d="M0 0h90v90z" fill="url(#p${level})"/>`.repeat(10)}</pattern>`).join("")}
  <path d="M0 0h400v400z" fill="url(#p12)"/></svg>`;
const drawings: Record<string, string> = {
  plain: '<svg xmlns="http://www.w3.org/2000/svg"><path d="M0 0h9v9z"/></svg>',
  enormous: '<svg xmlns="http://www.w3.org/2000/svg" width="1000000" height="1"><path d="M0 0h9v9z"/></svg>',
  broken: "<svg ".repeat(1_000_000),
  endless: endless('width="400" height="400"'),
  // Pages give it its view box's.
  unsized: endless('width="0" height="0" viewBox="0 0 400 400"'),
  last: '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><foreignObject width="9" height="9"/></svg>',
};
const tried = (names: string[]) => hangingDrawings(studio.shell, new Map(names.map((name) => [`${name}.svg`, Buffer.from(drawings[name]!)])));

test("drawings that never come to their end are found, and the others pass, also meanwhile", async () => {
  const all = tried(Object.keys(drawings));
  expect(await tried(["plain"])).toEqual([]);
  expect((await all).sort()).toEqual(["endless.svg", "unsized.svg"]);
});

test("drawings that come one after the other are tried in one window", async () => {
  await tried(["plain"]);
  const opened = vi.spyOn(studio.shell, "createWindow");
  for (const name of ["broken", "last"]) await tried([name]);
  expect(opened).not.toHaveBeenCalled();
});

test("an app that ends meanwhile says nothing of the drawing", async () => {
  const trial = expect(tried(["endless"])).rejects.toThrow();
  while (studio.shell.windows().length === 0) await new Promise((soon) => setTimeout(soon, 20));
  await studio.shell.dispose();
  await trial;
});
