import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { ElementRecord } from "@wenucraft/design-format";
import pixelmatch from "pixelmatch";
import { PNG } from "pngjs";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { type InPage, inPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { documentOf, hashOf, label, packageOf, pictureRef } from "./designs";
import { open } from "./editor";

const SIZE = { width: 500, height: 700 };

/** Red to the right, green downwards, in steps that show where it lies; `clear` leaves its middle transparent. */
function painted(width: number, height: number, clear = false): Buffer {
  const png = new PNG({ width, height });
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const isHole = clear && Math.hypot(x / width - 0.5, y / height - 0.5) < 0.3;
      png.data.set([40 * Math.ceil((6 * x) / width), 40 * Math.ceil((6 * y) / height), 90, isHole ? 0 : 255], 4 * (y * width + x));
    }
  }
  return PNG.sync.write(png);
}
const photo = painted(1200, 900);
const texture = painted(200, 200, true);
const logo = painted(80, 40, true);
// Without a size of its own, as many drawing programs write it.
const drawing = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 90 90"><rect width="60" height="60" fill="#f00"/><circle cx="60" cy="60" r="30" fill="#00ff00"/></svg>');
const drawingRef = `assets/images/${hashOf(drawing)}.svg`;

const image = (id: string, src: string, left: number, top: number, width: number, height: number, scale = 1): ElementRecord =>
  ({ type: "image", id, zunName: id, src, left, top, width, height, scaleX: scale, scaleY: scale, strokeWidth: 0, filters: [], zunElementType: "image" });
const star: ElementRecord = {
  type: "path", id: "star", path: [["M", 0, -90], ["L", 54, 75], ["L", -84, -27], ["L", 84, -27], ["L", -54, 75], ["Z"]],
  left: 290, top: 60, strokeWidth: 0, fill: "#3b6cf0", zunElementType: "shape", zunName: "star",
};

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

async function openCard(name: string, elements: ElementRecord[]): Promise<string> {
  const files = { [pictureRef(photo)]: photo, [pictureRef(texture)]: texture, [pictureRef(logo)]: logo, [drawingRef]: drawing };
  const { id } = await run.app.vault.importPackage(packageOf(`wenu_${name}`, documentOf(name, [elements], SIZE), files));
  await run.window.reload();
  await open(page, name);
  return id;
}

/** The page as the board shows it, without handles. */
async function board(): Promise<PNG> {
  const url = await page(async ({ canvas, select }, width) => {
    await select();
    return canvas().toDataURL({ format: "png", multiplier: width / canvas().getWidth() });
  }, SIZE.width);
  return PNG.sync.read(Buffer.from(url.split(",")[1]!, "base64"));
}

/** Pixels in a thousand that differ clearly. */
function difference(a: PNG, b: PNG): number {
  expect([a.width, a.height]).toEqual([b.width, b.height]);
  return (1000 * pixelmatch(a.data, b.data, undefined, a.width, a.height, { threshold: 0.2 })) / (a.width * a.height);
}

test("cropped, blended, cut out, recoloured and repeated pictures look the same on the board, after undo, reopened and exported", async () => {
  const id = await openCard("Pictures", [
    image("logo", pictureRef(logo), 210, 560, 80, 40),
    image("photo", pictureRef(photo), 20, 20, 1200, 900, 0.2),
    star,
    image("hole", pictureRef(photo), 250, 330, 1200, 900, 0.1),
    image("drawing", drawingRef, 20, 320, 90, 90, 2),
  ]);
  const plain = await board();

  const sizes = await page(async ({ selectById, set, need, until, find, all, byId }, textureHash) => {
    const crop = async (part: Record<string, number>) => {
      need("wenu-inspector .crop").click();
      await until(() => find("wenu-crop-dialog [role=dialog]"));
      for (const [side, value] of Object.entries(part)) {
        const field = need<HTMLInputElement>(`.crop-${side}`);
        field.value = String(value);
        field.dispatchEvent(new Event("change"));
      }
      need(".crop-apply").click();
      await until(() => !find("wenu-crop-dialog"));
    };
    const tick = (box: string) => need(`wenu-inspector ${box}`).click();

    await selectById("photo");
    await crop({ w: 720, h: 900, x: 300 });
    await set(".adjust-brightness", "15");
    await set(".adjust-blur", "10");
    tick(".adj-blend");
    (await until(() => find(`wenu-pick-image [data-hash="${textureHash}"]`)))!.click();
    await until(() => find("wenu-adjustments .blend-scale"));

    await selectById("hole");
    await set(".mask-target", "star");
    await until(() => find("wenu-mask")!.textContent!.includes("Clipped to"));
    await selectById("star");
    tick(".mask-invert");

    await selectById("drawing");
    await crop({ w: 70, h: 70 });
    await until(() => all("wenu-inspector .svg-colour").length === 2);
    const red = need<HTMLInputElement>("wenu-inspector .svg-colour");
    red.value = "#0000ff";
    red.dispatchEvent(new Event("change"));
    await until(() => need<HTMLInputElement>("wenu-inspector .svg-colour").title === "#0000ff");

    await selectById("logo");
    tick(".pattern-toggle");
    (await until(() => all("wenu-pattern .layouts button").at(2)))!.click();
    await set(".pattern-hSpacing", "40");
    await until(() => find("wenu-pattern .layouts button:nth-child(3).on"));
    return ["photo", "drawing"].map((id) => [byId(id)!.width, byId(id)!.height]);
  }, hashOf(texture));
  expect(sizes).toEqual([[720, 900], [70, 70]]);

  const made = await board();
  expect(difference(made, plain)).toBeGreaterThan(100);

  await page(async ({ headerButton, canvas, until, wait }) => {
    for (const title of ["Undo", "Redo"]) {
      while (!headerButton(title)!.disabled) {
        headerButton(title)!.click();
        await wait(60);
      }
    }
    await until(() => canvas().getObjects()[0]?.type === "imagePattern", 300);
  });
  expect(difference(await board(), made)).toBeLessThan(1);

  await page(({ save }) => save());
  await run.window.reload();
  await open(page, "Pictures");
  expect(difference(await board(), made)).toBeLessThan(1);

  run.app.seams.forcedExportDir = run.folder;
  const { files } = (await page(({ wenu }, id) => wenu.exportImage(id, { format: "png", scale: 1 }), id))!;
  const exported = PNG.sync.read(readFileSync(files[0]!));
  expect(difference(exported, made)).toBeLessThan(5);
});

test("a photo from disk fills a headline, follows it, and is released from either side", async () => {
  const headline = { ...label("Tea"), id: "headline", left: 60, top: 60, width: 300, fontSize: 120, zunElementType: "text" };
  await openCard("Headline", [headline]);
  const file = join(run.folder, "Garden.png");
  writeFileSync(file, photo);
  run.app.seams.forcedImagePath = file;
  const told = await page(async ({ selectById, need, until, find, canvas, byId, press, tidy }) => {
    const line = () => tidy(find("wenu-mask")?.textContent);
    const together = () => {
      const copy = canvas().getObjects()[1]?.clipPath;
      return copy ? Math.round(copy.getCenterPoint().distanceFrom(byId("headline")!.getCenterPoint())) : "released";
    };
    await selectById("headline");
    need(".mask-from-file").click();
    await until(() => line().startsWith("Clipped to Tea"));
    const filled = together();
    await selectById("headline");
    const said = line();
    await press("Align to the right");
    const moved = together();
    need(".mask-release").click();
    await until(() => together() === "released");
    const free = line();
    need<HTMLSelectElement>(".mask-image").selectedIndex = 1;
    need(".mask-image").dispatchEvent(new Event("change"));
    await until(() => line().startsWith("Clipped to Tea"));
    need(".mask-release").click();
    await until(() => together() === "released");
    return { filled, said, moved, free, last: line().slice(0, 23) };
  });
  expect(told).toMatchObject({ filled: 0, moved: 0, said: expect.stringContaining("Filled with Garden.png"), free: expect.stringContaining("Show an image through this text."), last: "Clip to a text or shape" });
});
