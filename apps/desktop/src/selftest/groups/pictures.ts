/** Pictures on the page: added, exchanged, cropped, fitted, and under everything else. */
import { copyFileSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { model } from "@wenucraft/canvas-engine";
import { answering } from "../../page-driver/answers";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "ingests a file into the vault",
  "same bytes are stored once",
  "adds an image to the canvas",
  "image loads from the vault URL",
  "a long status message does not widen the window",
  "choosing a picture offers the library, not just the file dialog",
  "a picture taken from the library reaches the element",
  "the picker leaves the element as it found it",
  "replace image keeps its place",
  "undo restores the replaced picture",
  "crop shows the chosen part, in place",
  "a cropped image exports cropped",
  "show all, and undo, restore the picture",
  "fit and fill to the page",
  "background image covers the page and is saved",
  "background image removes and undoes",
  "choosing a picture on the page leaves the left panel alone",
  "replacing swaps the picture without adding a layer",
  "the new picture fits the old one's box rather than spilling out of it",
  "replacing a picture records a step that can be undone",
  "the replace check put the original picture back",
  "the replace check put the panel and selection back",
  "image persists and stays portable",
  "image can be deleted",
] as const;
type Run = FrameOf<typeof checks>;

export const pictures: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    await storing(frame);
    const id = await adding(frame);
    await exchanging(frame, id);
    await cropping(frame, id);
    await fitting(frame, id);
    await background(frame);
    await fromThePanel(frame, id);
    await keeping(frame, id);
  },
};

const icon = ({ app }: Run, name: string) => join(app.places.APP_ASSETS, "icons", name);

async function storing(frame: Run): Promise<void> {
  const { check, app, state } = frame;
  const add = () => app.vault.addAsset(state.designId, readFileSync(icon(frame, "resize_1.png")), { ext: "png" });
  const [first, again] = [await add(), await add()];
  check("ingests a file into the vault", /^assets\/images\/[0-9a-f]{64}\.png$/.test(first.ref), first.ref);
  check("same bytes are stored once", again.shared && again.ref === first.ref, `shared: ${again.shared}`);
}

async function adding(frame: Run): Promise<string> {
  const { scene, check, app } = frame;
  const folder = mkdtempSync(join(tmpdir(), "wenu-selftest-"));
  try {
    const file = join(folder, `${"a picture with a very long name ".repeat(6)}.png`);
    copyFileSync(icon(frame, "resize_1.png"), file);
    const seen = await answering(app, { forcedImagePath: file }, () => scene(async ({ add, idOf, until, find, tidy }) => {
      const picture = (await add("Add an image")) as model.FabricImage;
      await until(() => tidy(find("header .status")?.textContent).startsWith("Added"));
      const status = find("header .status")!;
      return {
        id: idOf(picture), kinds: [picture.type, picture.zunElementType].join(), src: picture.getSrc(),
        page: document.documentElement.scrollWidth, window: innerWidth, status: Math.round(status.getBoundingClientRect().width), says: status.textContent,
      };
    }));
    check("adds an image to the canvas", seen.kinds === "image,image", seen.kinds);
    check("image loads from the vault URL", seen.src.startsWith("wenu://"), seen.src.slice(0, 60));
    check("a long status message does not widen the window", seen.says.length > 150 && seen.page <= seen.window && seen.status >= 100,
      `${seen.page}px page in a ${seen.window}px window, ${seen.status}px of "${seen.says.slice(0, 30)}…" shown`);
    return seen.id;
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}

async function exchanging(frame: Run, id: string): Promise<void> {
  const { scene, check, app } = frame;
  const seen = await answering(app, { forcedImagePath: icon(frame, "control_3.png") }, () => scene(async ({ selectById, byId, buttons, until, find, all, count, undo, select, pageText }, id) => {
    const measure = () => {
      const picture = byId(id) as model.FabricImage;
      const { x, y } = picture.getCenterPoint();
      return { src: picture.getSrc(), size: [picture.getScaledWidth(), picture.getScaledHeight()], centre: [x, y], count: count() };
    };
    await select();
    const start = pageText();
    const before = measure();
    const choose = async () => {
      await selectById(id);
      buttons("wenu-inspector").find((button) => button.textContent.includes("Replace image"))!.click();
      await until(() => all("wenu-pick-image .picture").length > 0, 300);
    };
    await choose();
    const tiles = all("wenu-pick-image .picture");
    const offered = { tiles: tiles.length, fromComputer: Boolean(find("wenu-pick-image .from-computer")) };
    tiles.at(-1)!.click();
    await until(() => measure().src !== before.src, 300);
    const taken = { changed: measure().src !== before.src, closed: Boolean(await until(() => !find("wenu-pick-image .sheet"))) };
    await undo();
    const left = pageText() === start;

    await choose();
    find("wenu-pick-image .from-computer")?.click();
    await until(() => measure().src !== before.src, 300);
    const after = measure();
    await undo();
    return { offered, taken, left, before, after, undone: measure().src };
  }, id));
  const { offered, before, after } = seen;
  check("choosing a picture offers the library, not just the file dialog", offered.tiles > 0 && offered.fromComputer, JSON.stringify(offered));
  check("a picture taken from the library reaches the element", seen.taken.changed && seen.taken.closed, JSON.stringify(seen.taken));
  check("the picker leaves the element as it found it", seen.left);
  const keeps = after.size.every((side, i) => Math.abs(side - before.size[i]!) <= 1) && after.centre.every((side, i) => Math.abs(side - before.centre[i]!) < 1);
  check("replace image keeps its place", after.src !== before.src && keeps && after.count === before.count, JSON.stringify({ size: after.size, centre: after.centre }));
  check("undo restores the replaced picture", seen.undone === before.src);
}

async function cropping({ scene, check }: Run, id: string): Promise<void> {
  const seen = await scene(async ({ selectById, byId, need, until, find, enter, wait, undo, pageText, canvas, select }, id) => {
    await select();
    const start = pageText();
    await selectById(id);
    const picture = byId(id) as model.FabricImage;
    const source = picture.getElement() as HTMLImageElement;
    const whole = [source.naturalWidth, source.naturalHeight] as const;
    const want = { x: Math.round(whole[0] / 4), y: Math.round(whole[1] / 4), w: Math.round(whole[0] / 2), h: Math.round(whole[1] / 2) };
    const open = async () => {
      need("wenu-inspector .crop").click();
      await until(() => find("wenu-crop-dialog .crop-apply"), 300);
    };
    const close = async (button: string) => {
      need(`wenu-crop-dialog ${button}`).click();
      await wait(200);
    };
    await open();
    for (const side of ["w", "h", "x", "y"] as const) {
      enter(need<HTMLInputElement>(`wenu-crop-dialog .crop-${side}`), String(want[side]), "change");
      await wait(100);
    }
    // The middle half keeps the picture's middle.
    const before = picture.getCenterPoint();
    await close(".crop-apply");
    const after = picture.getCenterPoint();
    const crop = [picture.cropX, picture.cropY, picture.width, picture.height].map(Math.round);
    const svg = picture.toSVG();
    await open();
    await close(".crop-reset");
    await close(".crop-apply");
    const shown = [Math.round(picture.width), Math.round(picture.cropX)].join() === `${whole[0]},0`;
    await undo();
    await undo();
    return { want: Object.values(want), crop, stays: Math.hypot(after.x - before.x, after.y - before.y), svg, shown, undone: pageText() === start && Boolean(canvas()) };
  }, id);
  const [x, y, w, h] = seen.want;
  check("crop shows the chosen part, in place", seen.crop.join() === [x, y, w, h].join() && seen.stays < 1, JSON.stringify({ crop: seen.crop, moved: seen.stays }));
  check("a cropped image exports cropped", new RegExp(`viewBox="${x} ${y} ${w} ${h}"`).test(seen.svg) || /id="imageCrop_/.test(seen.svg), /viewBox="[^"]*"/.exec(seen.svg)?.[0]);
  check("show all, and undo, restore the picture", seen.shown && seen.undone, `whole ${seen.shown}, undone ${seen.undone}`);
}

async function fitting({ scene, check }: Run, id: string): Promise<void> {
  const seen = await scene(async ({ selectById, byId, need, wait, canvas, undo, pageText }, id) => {
    const start = pageText();
    await selectById(id);
    const { zun_canvas_width: width, zun_canvas_height: height } = canvas();
    const after = async (button: string) => {
      need(`wenu-picture-buttons .${button}`).click();
      await wait(300);
      const box = byId(id)!.getBoundingRect();
      return { width: box.width / width, height: box.height / height, centred: Math.abs(box.left + box.width / 2 - width / 2) < 1 };
    };
    const found = { fit: await after("fit"), fill: await after("fill") };
    await undo();
    await undo();
    return { ...found, restored: pageText() === start };
  }, id);
  const { fit, fill } = seen;
  const isFit = Math.abs(Math.max(fit.width, fit.height) - 1) < 0.01 && fit.centred;
  const isFilled = Math.abs(Math.min(fill.width, fill.height) - 1) < 0.01 && fill.centred;
  check("fit and fill to the page", isFit && isFilled && seen.restored, JSON.stringify(seen));
}

async function background(frame: Run): Promise<void> {
  const { scene, check, app, state } = frame;
  const seen = await answering(app, { forcedImagePath: icon(frame, "control_3.png") }, () => scene(async ({ select, need, until, find, canvas, save, undo }) => {
    await select();
    const image = () => canvas().backgroundImage;
    need("wenu-page-panel .add-bg").click();
    (await until(() => find("wenu-pick-image .from-computer"), 200))!.click();
    await until(image);
    const covers = image()!.getScaledWidth() >= canvas().zun_canvas_width - 1 && image()!.getScaledHeight() >= canvas().zun_canvas_height - 1;
    const thumb = Boolean(await until(() => find("wenu-page-panel .bg-thumb img")));
    await save();
    need("wenu-page-panel .remove-bg").click();
    const removed = Boolean(await until(() => !image()));
    await undo();
    const back = Boolean(image());
    await undo();
    return { covers, thumb, removed, back, gone: !image() };
  }));
  const stored = JSON.stringify(app.vault.get(state.designId)!.document.pages[0]!.backgroundImage ?? null);
  check("background image covers the page and is saved", seen.covers && seen.thumb && /"src":"assets\//.test(stored), JSON.stringify(seen));
  check("background image removes and undoes", seen.removed && seen.back && seen.gone);
}

async function fromThePanel({ scene, check }: Run, id: string): Promise<void> {
  const seen = await scene(async ({ select, selectById, byId, openTool, pressTool, find, all, until, count, undo, wait, canvas }, id) => {
    if (openTool() !== "none") await pressTool(openTool());
    await select();
    await selectById(id);
    await wait(300);
    const panels = [openTool()];
    await pressTool("Images", () => all("wenu-pictures .replace").length > 0);
    panels.push(openTool());
    const picture = byId(id) as model.FabricImage;
    const [source, before, width, height] = [picture.getSrc(), count(), picture.getScaledWidth(), picture.getScaledHeight()];
    const isHome = (tile: HTMLElement) => source.includes(tile.dataset["hash"]!);
    const replaceWith = async (wanted: (tile: HTMLElement) => boolean) => {
      const from = picture.getSrc();
      all("wenu-pictures .picture").find(wanted)!.querySelector<HTMLElement>(".replace")!.click();
      await until(() => picture.getSrc() !== from, 300);
    };
    await replaceWith((tile) => !isHome(tile));
    const other = picture.getSrc();
    const replaced = { changed: picture.getSrc() !== source, same: byId(id) === picture, noNewLayer: count() === before };
    const fits = picture.getScaledWidth() <= width + 1 && picture.getScaledHeight() <= height + 1;
    await replaceWith(isHome);
    const home = picture.getSrc() === source;
    const now = () => (byId(id) as model.FabricImage).getSrc();
    await undo();
    const undone = [now() === other];
    await undo();
    undone.push(now() === source);
    await pressTool("Images", () => !find("wenu-pictures"));
    return { panels, replaced, fits, home, undone, left: [openTool(), canvas().getActiveObjects().length].join() };
  }, id);
  check("choosing a picture on the page leaves the left panel alone", seen.panels.join() === "none,Images", `after picking: ${seen.panels[0]}; opened on purpose: ${seen.panels[1]}`);
  check("replacing swaps the picture without adding a layer", Object.values(seen.replaced).every(Boolean), JSON.stringify(seen.replaced));
  check("the new picture fits the old one's box rather than spilling out of it", seen.fits);
  check("replacing a picture records a step that can be undone", seen.undone.every(Boolean));
  check("the replace check put the original picture back", seen.home);
  check("the replace check put the panel and selection back", seen.left === "none,0", seen.left);
}

async function keeping({ scene, check, app, state }: Run, id: string): Promise<void> {
  await scene(({ save }) => save());
  const stored = app.vault.get(state.designId)!.document.pages[0]!.elements.find((element) => element.id === id);
  const loaded = await scene(async ({ wenu }, design, id) => (await wenu.loadDesign(design)).pages[0]!.elements.find((element) => element.id === id)?.src, state.designId, id);
  check("image persists and stays portable", stored?.src?.startsWith("assets/images/") && loaded?.startsWith("wenu://"), `${stored?.src?.slice(0, 24)}… is read as ${loaded?.slice(0, 24)}…`);
  const left = await scene(async ({ selectById, press, count, byId }, id) => {
    const before = count();
    await selectById(id);
    await press("Delete element");
    return { before, after: count(), gone: !byId(id) };
  }, id);
  check("image can be deleted", left.gone && left.after === left.before - 1, `${left.before} -> ${left.after} object(s)`);
}
