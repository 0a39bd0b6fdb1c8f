/*
 * Builds a design from the PNG and JPEG files of one folder by working the editor's own dialog and
 * buttons. The options and the folder are checked first, so a wrong call ends with code 1 before
 * the page is touched. Pictures are placed one at a time and laid out only when all have been
 * tried, because the size of a cell depends on their number. Then the design is saved and its
 * picture taken, and the app ends after a wait for the covers.
 */
import { existsSync, readdirSync, writeFileSync } from "node:fs";
import { join, resolve } from "node:path";
import type { App } from "../app";
import { valueOf } from "../arguments";
import { answering } from "../page-driver/answers";
import { inTime } from "../page-driver/in-time";
import { inPage, type PageTools } from "../page-driver/page-tools";
import { signIn } from "../page-driver/steps";
import { pressFolder } from "./parts";

/**
 * "8.5x11in" gives 8.5, 11 and "in"; "8.5x11" gives an empty unit, which becomes inches further
 * down. Spaces or other units don't match.
 */
const SIZE = /^(\d+(?:\.\d+)?)x(\d+(?:\.\d+)?)(in|px|)$/;

/** Makes a sheet of stickers from a folder of pictures: a new design, with a picture of the app that shows it. */
export async function sheet(app: App): Promise<void> {
  const { args } = app.launch;
  const window = app.mainWindow!;
  await window.setBackgroundThrottling(false);
  const from = resolve(valueOf(args, "--sheet-from=") || ".");
  const name = valueOf(args, "--sheet-name=") || "sheet";
  // "2.7" gives 2 columns. A missing value, 0 or something that is no number gives 4, while -1
  // stays as it is and is refused below.
  const columns = Math.floor(Number(valueOf(args, "--sheet-cols="))) || 4;
  const [, width, height, unit] = SIZE.exec(valueOf(args, "--sheet-size=") || "8.5x11in") ?? [];
  const refuse = (reason: string) => {
    console.error(reason);
    return app.end(1);
  };
  if (!width || !height || columns < 1) return refuse("give me --sheet-size=<width>x<height> with in or px, such as 8.5x11in, and --sheet-cols=<1 or more>");
  const out = pressFolder(app, "--sheet-out=");
  // The order of the names decides the place in the grid. They are compared as text, so "10.png"
  // comes before "2.png". A folder that doesn't exist counts as empty.
  const files = existsSync(from) ? readdirSync(from).filter((file) => /\.(png|jpe?g)$/i.test(file)).sort() : [];
  if (files.length === 0) return refuse(`no images in ${from}`);

  const page = inPage(window);
  await page(({ wait }) => wait(2500));
  await page(signIn, "Wenucraft");
  const made = await page(createDesign, { title: valueOf(args, "--sheet-title=") || "", width, height, unit: unit || "in" });
  // A string is the reason for a failure; an object is the size of the page.
  if (typeof made === "string") return refuse(made);
  console.log(`SHEET canvas ${made.width} × ${made.height}`);

  for (const file of files) {
    // Each picture is awaited, since the path stands in the shared seams only while its own `work`
    // runs.
    const count = await answering(app, { forcedImagePath: join(from, file) }, () => page(placePicture));
    process.stdout.write(`\r  placed ${count}/${files.length}`);
  }
  process.stdout.write("\n");
  console.log(`  laid out ${await page(layOut, columns)} sticker(s) in ${columns} columns`);

  await page(({ showTool }) => showTool("Layers"));
  await page(({ wait }) => wait(900));
  await page(({ save }) => save());
  await page(({ wait }) => wait(2500));
  writeFileSync(join(out, `${name}.png`), await window.capture());
  console.log(`  ${name}.png`);
  // The library shows the sheet too.
  await inTime(() => !app.covers.isDrawing);
  console.log("SHEET DONE");
  await app.end(0);
}

/** Answers the size of the new page, or why there is none. */
async function createDesign({ find, all, until, wait, enter }: PageTools, { title, width, height, unit }: Record<"title" | "width" | "height" | "unit", string>) {
  find("wenu-library button.create")?.click();
  // Gives up after 4.5 seconds with null.
  const dialog = await until(() => find("wenu-new-design"), 0, 4500);
  if (!dialog) return "the New design dialog did not open";
  const name = dialog.querySelector<HTMLInputElement>("input[type=text]");
  if (title && name) enter(name, title);
  const sides = dialog.querySelectorAll<HTMLInputElement>("input[type=number]");
  for (const [i, side] of [width, height].entries()) {
    // A field is told twice, as by typing and as by leaving it, so a listener for either event
    // hears it.
    enter(sides[i]!, side);
    enter(sides[i]!, side, "change");
  }
  // The list of units is the one that has this unit.
  const units = [...dialog.querySelectorAll("select")].find((list) => [...list.options].some(({ value }) => value === unit));
  if (units) enter(units, unit, "change");
  await wait(400);
  all("wenu-new-design button").find((button) => /create/i.test(button.textContent ?? ""))?.click();
  const canvas = await until(() => globalThis.orvaneCanvas, 0, 16_000);
  if (!canvas) return "no canvas after Create";
  await wait(1200);
  return { width: canvas.zun_canvas_width, height: canvas.zun_canvas_height };
}

/** Takes the next picture in as a person does; answers how many objects there are then. */
async function placePicture({ buttons, until, count }: PageTools): Promise<number> {
  const before = count();
  buttons("header").find(({ title }) => /add an image/i.test(title))?.click();
  // When nothing arrives within 12 seconds the count stays the same, and the caller goes on to the
  // next file.
  await until(() => count() !== before, 0, 12_000);
  return count();
}

/** Every picture in the middle of its cell, as large as fits into the smallest; answers how many there are. */
function layOut({ canvas, objects }: PageTools, columns: number): number {
  const page = canvas();
  const stickers = objects().filter(({ type }) => type === "image");
  // On a page of 1000 × 1200 the margins are 70 and 72. Ten pictures in 4 columns need 3 rows, so
  // a cell is 215 wide and 352 high, and `side` is 0.82 × 215 = 176.3.
  const [left, top] = [page.zun_canvas_width * 0.07, page.zun_canvas_height * 0.06];
  const cellWidth = (page.zun_canvas_width - 2 * left) / columns;
  const cellHeight = (page.zun_canvas_height - 2 * top) / Math.ceil(stickers.length / columns);
  const side = 0.82 * Math.min(cellWidth, cellHeight);
  // While objects are selected together their positions count from the selection, not from the
  // page.
  page.discardActiveObject();
  for (const [i, sticker] of stickers.entries()) {
    // The longer side is made to fit: 400 × 200 becomes 176.3 × 88.15.
    const scale = side / Math.max(sticker.width, sticker.height);
    sticker.set({ scaleX: scale, scaleY: scale, angle: 0 });
    // With the numbers above, the picture at index 5 lies in the second column of the second row,
    // with its centre at 70 + 215 × 1.5 = 392.5 and 72 + 352 × 1.5 = 600.
    const centre = sticker.getCenterPoint().setXY(left + cellWidth * ((i % columns) + 0.5), top + cellHeight * (Math.floor(i / columns) + 0.5));
    sticker.setXY(centre, "center", "center");
    sticker.setCoords();
  }
  page.requestRenderAll();
  // Setting properties from code raises no such event by itself, so the new layout is announced
  // here.
  page.fire("zun:data_changed" as never);
  return stickers.length;
}
