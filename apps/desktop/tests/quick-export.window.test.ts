import { execFileSync } from "node:child_process";
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { ElementRecord } from "@wenucraft/design-format";
import { PNG } from "pngjs";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { placeOf } from "../src/page-driver/mouse";
import { type InPage, inPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { documentOf, packageOf, pictureRef } from "./designs";
import { open } from "./editor";

let run: RunningApp;
let page: InPage;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
  page = inPage(run.window);
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

const halves = new PNG({ width: 60, height: 60 });
halves.data.forEach((_, i) => (halves.data[i] = i % 4 === 3 ? 255 : (i % 4 === 0) === (i / 4) % 60 < 30 ? 220 : 40));
const photo = PNG.sync.write(halves);

const star = { type: "path", path: [["M", 0, -30], ["L", 18, 25], ["L", -28, -9], ["L", 28, -9], ["L", -18, 25], ["Z"]], left: -28, top: -30, strokeWidth: 0 };
const picture = { type: "image", id: "photo", zunName: "photo.png", src: pictureRef(photo), left: 200, top: 150.3, width: 60, height: 60, scaleX: 4.3, scaleY: 4.3, angle: 25, strokeWidth: 0, clipPath: star };
const box = (id: string, left: number, fill: string, more = {}) => ({ type: "rect", id, left, top: 500, width: 80, height: 60, strokeWidth: 0, fill, ...more });

async function openCard(name: string, elements: ElementRecord[]): Promise<string> {
  const { id } = await run.app.vault.importPackage(packageOf(`wenu_${name}`, documentOf(name, [elements]), { [pictureRef(photo)]: photo }));
  await run.window.reload();
  await open(page, name);
  return id;
}

/** Chooses and exports in the dialog; answers what it said of the size, and the files that were written. */
async function exportAs(folder: string, format: string, scale: number): Promise<{ what: string; size: string; files: string[] }> {
  run.app.seams.forcedExportDir = join(run.folder, folder);
  const said = await page(async ({ until, find, need }, format, scale) => {
    await until(() => find("wenu-quick-export"));
    need(`[data-format=${format}]`).click();
    need(`[data-scale="${scale}"]`).click();
    await until(() => find(`[data-scale="${scale}"].on`));
    const said = { what: need("wenu-quick-export .what").textContent, size: need("wenu-quick-export .size").textContent };
    need("wenu-quick-export .go").click();
    await until(() => !find("wenu-quick-export") || find("wenu-quick-export .error"));
    return said;
  }, format, scale);
  return { ...said, files: readdirSync(join(run.folder, folder)) };
}

test("a masked and turned picture, saved from the menu at any zoom, has the pixels of the page's picture", async () => {
  const id = await openCard("Mask", [{ ...picture, globalCompositeOperation: "multiply" }]);
  const box = await page(async ({ all, canvas, until }) => {
    const out = all(".zoom button").find(({ title }) => title === "Zoom out")!;
    for (let press = 0; press < 9 && canvas().getZoom() > 0.45; press++) {
      const before = canvas().getZoom();
      out.click();
      await until(() => canvas().getZoom() < before);
    }
    const { left, top, width, height } = canvas().item(0).getBoundingRect();
    return { left, top, width, height, zoom: canvas().getZoom() };
  });
  expect(box.zoom).toBeLessThan(0.45);

  run.app.seams.forcedContextChoice = ["export:object"];
  const at = await placeOf({ scene: page }, "photo");
  await run.window.input.mouse({ type: "move", ...at });
  await run.window.input.mouse({ type: "down", ...at, button: "right" });
  await run.window.input.mouse({ type: "up", ...at, button: "right" });
  const [w, h] = [Math.round(box.width), Math.round(box.height)];
  expect(await exportAs("alone", "png", 2)).toEqual({ what: "photo.png", size: `${w} × ${h} → ${2 * w} × ${2 * h} px`, files: ["Mask_-_photo.png"] });

  run.app.seams.forcedExportDir = join(run.folder, "page");
  await page(({ wenu }, id) => wenu.exportImage(id, { scale: 2, transparent: true }), id);
  const read = (file: string) => PNG.sync.read(readFileSync(join(run.folder, file)));
  const [alone, whole] = [read("alone/Mask_-_photo.png"), read("page/Mask.png")];
  expect(Math.max(Math.abs(alone.width - 2 * w), Math.abs(alone.height - 2 * h))).toBeLessThanOrEqual(2);
  const [left, top] = [Math.floor(2 * box.left), Math.floor(2 * box.top)];
  let different = 0;
  for (let y = 0; y < alone.height; y++) {
    const row = alone.data.subarray(4 * y * alone.width, 4 * (y + 1) * alone.width);
    const start = 4 * ((top + y) * whole.width + left);
    row.forEach((value, i) => (different += Math.abs(value - whole.data[start + i]!) > 8 ? 1 : 0));
  }
  // Of more than a million values.
  expect(different).toBeLessThan(10);
});

test("several elements make one picture, without what lies between them and white where a JPG has nothing", async () => {
  await openCard("Boxes", [box("a", 40, "#cc0000"), box("between", 130, "#00cc00"), box("b", 240, "#0000cc", { top: 520 })]);
  await page(async ({ canvas, until, find, need }) => {
    canvas().discardActiveObject();
    document.dispatchEvent(new KeyboardEvent("keydown", { code: "KeyA", key: "a", ctrlKey: true, bubbles: true, cancelable: true }));
    await until(() => canvas().getActiveObjects().length === 3);
    canvas().item(1).visible = false;
    await until(() => find("header .quick-export"));
    need("header .quick-export").click();
  });
  const { what, size, files } = await exportAs("several", "jpg", 1);
  expect([what, size, files]).toEqual(["3 elements together", "280 × 80 px", ["Boxes_-_3_elements_together.jpg"]]);
  const folder = join(run.folder, "several");
  execFileSync("ffmpeg", ["-v", "error", "-i", files[0]!, "out.png"], { cwd: folder });
  const { width, height, data } = PNG.sync.read(readFileSync(join(folder, "out.png")));
  const at = (x: number, y: number) => [...data.subarray(4 * (y * width + x), 4 * (y * width + x) + 3)].map((value) => Math.round(value / 51));
  expect([[width, height], at(20, 20), at(120, 30), at(240, 10), at(240, 50)]).toEqual([[280, 80], [4, 0, 0], [5, 5, 5], [5, 5, 5], [0, 0, 4]]);
});

test("Enter right after the click on Export opens no second dialog", async () => {
  await openCard("Once", [box("a", 40, "#cc0000")]);
  run.app.seams.forcedExportDir = null;
  const asked = vi.spyOn(run.app.shell.dialogs, "save").mockResolvedValue(null);
  await page(async ({ canvas, select, until, find, need }) => {
    await select(canvas().item(0));
    await until(() => find("header .quick-export"));
    need("header .quick-export").click();
    await until(() => find("wenu-quick-export .go"));
    for (let press = 0; press < 2; press += 1) need("wenu-quick-export .go").click();
    await until(() => !find("wenu-quick-export"));
  });
  expect(asked).toHaveBeenCalledOnce();
});

test("what the host refuses is said in the dialog, which stays", async () => {
  const id = await openCard("Gone", [box("a", 40, "#cc0000")]);
  await page(async ({ canvas, select, until, find, need }) => {
    await select(canvas().item(0));
    await until(() => find("header .quick-export"));
    need("header .quick-export").click();
  });
  run.app.vault.remove(id);
  await exportAs(".", "png", 1);
  expect(await page(({ need }) => need("wenu-quick-export .error").textContent)).toBe(`Could not export: design ${id} not found`);
});
