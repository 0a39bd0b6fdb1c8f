import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { createFrame } from "../src/selftest/frame";
import { inkEdges, inkIn, pageColour } from "../src/selftest/measure/bitmap";
import { countIn, exportWith, pngOf, renderPdf } from "../src/selftest/measure/outputs";
import { type RunningApp, startApp } from "./app";
import { openNew } from "./editor";

let run: RunningApp;
let id: string;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
  run.app.seams.forcedExportDir = run.folder;
  const bar = { type: "rect", left: 125, top: 100, width: 250, height: 500, strokeWidth: 0, fill: "#ff0000" };
  ({ id } = await openNew(run, "Measured", [[bar]]));
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

/** Whether the app's checks see what is in its exports: a reader that sees nothing would pass everything. */
test("the self-test's readers see an exported page as it is", async () => {
  const frame = createFrame(run.app, run.window);
  frame.state.designId = id;
  const picture = await pngOf(frame);
  expect([picture.width, inkEdges(picture, 0.3, 0.5)]).toEqual([500, { left: 125, right: 374, width: 250 }]);

  const { files } = (await frame.scene(({ wenu }, design) => wenu.exportPdf(design), id))!;
  const { bmp } = await renderPdf(run.app, files[0]!);
  expect([inkIn(bmp, 0.3, 0.5), inkIn(bmp, 0.95, 0.97)]).toEqual([expect.closeTo(0.5, 1), 0]);
  expect(pageColour(bmp).blue).toBeGreaterThan(240);
});

test("layers and cut-outs are counted by their pixels", async () => {
  const blue = (red: number, _: number, blue: number) => blue > 200 && red < 60;
  const stroke = (width: number) => countIn(run.app, id, [{ color: "#0000ff", width }], null, blue);
  const [thin, thick] = [await stroke(6), await stroke(14)];
  expect(thin).toBeGreaterThan(0);
  expect(thick).toBeGreaterThan(thin);

  const frame = createFrame(run.app, run.window);
  const whole = await exportWith(frame, id, false, true);
  const cut = await exportWith(frame, id, true, true);
  expect([whole.clearInSquare, whole.cornerAlpha]).toEqual([0, 0]);
  expect(cut.clearInSquare).toBeGreaterThan(1000);
  expect(await exportWith(frame, id, true, false)).toMatchObject({ clearInSquare: 0, cornerAlpha: 255, cornerRed: 255 });
});
