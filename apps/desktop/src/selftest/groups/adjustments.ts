/** Pictures brightened, tinted, outlined and blended with others. */
import { join } from "node:path";
import type { model } from "@wenucraft/canvas-engine";
import { answering } from "../../page-driver/answers";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "adjust panel shows for images",
  "adjustments apply as filters",
  "outline stays last in the filter chain",
  "adjustments stored in orvane terms",
  "a zeroed slider removes its filter",
  "colour overlay modes are grouped, and none is left loose",
  "every mode offered is one the renderer draws",
  "choosing a mode reaches the picture, in orvane terms",
  "an image blends with another",
  "blend mode and size apply, stored in orvane terms",
  "adjustments persist",
  "the blend image is stored portably",
  "adjusted image exports on the vector route",
  "a page with a blended image exports vector",
  "undo keeps the blend; it can be removed",
  "large images filter at full resolution",
] as const;
type Run = FrameOf<typeof checks>;

export const adjustments: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    const file = join(frame.app.places.folder, "../fixtures/pattern.png");
    await answering(frame.app, { forcedImagePath: file }, async () => {
      const id = await frame.scene(async ({ add, idOf }) => idOf(await add("Add an image")));
      await tones(frame, id);
      await overlay(frame, id);
      await blending(frame, id);
      await kept(frame, id);
    });
    await large(frame);
  },
};

const routeOf = ({ scene, state }: Run) => scene(async ({ save, wenu }, design) => {
  await save();
  const { route, reason = "" } = (await wenu.exportPdf(design, { pages: "1" }))!.pages[0]!;
  return { route, reason };
}, state.designId);

async function tones(frame: Run, id: string): Promise<void> {
  const { scene, check, capture } = frame;
  const seen = await scene(async ({ selectById, byId, find, set, need, wait, until }, id) => {
    await selectById(id);
    const picture = byId(id) as model.FabricImage;
    const types = () => picture.filters.map(({ type }) => type);
    const shown = Boolean(find("wenu-inspector [data-section=adjust]")) && Boolean(find("wenu-adjustments input"));
    const before = types();
    await set(".adjust-brightness", "30");
    await set(".adjust-hue", "90");
    for (const box of [".adj-outline", ".adj-sepia"]) {
      need(`wenu-adjustments ${box}`).click();
      await wait(300);
    }
    // It is filtered when it is drawn.
    const isFiltered = () => picture.getElement() !== picture._originalElement;
    await until(isFiltered);
    const read = (type: string, key: string) => (picture.filters.find((filter) => filter.type === type) as unknown as Record<string, number> | undefined)?.[key];
    const { brightnessValue, sepiaChecked, imageStrokeChecked } = picture.zunStyles ?? {};
    const found = {
      shown, before, after: types(), brightness: read("Brightness", "brightness"), hue: read("HueRotation", "rotation"), filtered: isFiltered(),
      styles: { brightnessValue, sepiaChecked, imageStrokeChecked },
    };
    await set(".adjust-brightness", "0");
    return { ...found, zeroed: types() };
  }, id);
  const { after, styles } = seen;
  check("adjust panel shows for images", seen.shown, `${seen.before.length} filter(s) before`);
  check("adjustments apply as filters", Math.abs(seen.brightness! - 0.3) < 1e-6 && Math.abs(seen.hue! - 0.5) < 1e-6 && seen.filtered, after.join(" → "));
  check("outline stays last in the filter chain", after.at(-1) === "ImageStroke" && after.length === 4, after.join(" → "));
  check("adjustments stored in orvane terms", styles.brightnessValue === 0.3 && styles.sepiaChecked && styles.imageStrokeChecked, JSON.stringify(styles));
  check("a zeroed slider removes its filter", !seen.zeroed.includes("Brightness") && seen.zeroed.length === 3, seen.zeroed.join(" → "));
  await capture("app-adjust.png");
  const { route, reason } = await routeOf(frame);
  check("adjusted image exports on the vector route", route === "vector", `page 1: ${route} ${reason}`);
}

async function overlay({ scene, check }: Run, id: string): Promise<void> {
  const seen = await scene(async ({ byId, need, wait, set }, id) => {
    const picture = byId(id) as model.FabricImage;
    const look = () => picture.toCanvasElement({ enableRetinaScaling: false }).toDataURL();
    const plain = look();
    need("wenu-adjustments .adj-tint").click();
    await wait(300);
    const list = need<HTMLSelectElement>("wenu-adjustments .tint-mode");
    const groups = [...list.querySelectorAll("optgroup")].map(({ label }) => label);
    const loose = [...list.children].filter((child) => child.tagName === "OPTION" && !(child as HTMLOptionElement).hidden).length;
    const modes = [...list.options].filter(({ hidden }) => !hidden).map(({ value }) => value);
    await set("wenu-adjustments wenu-color-field .hex", "#3a7fd5");
    const notDrawn: string[] = [];
    for (const mode of modes) {
      await set(".tint-mode", mode);
      if (look() === plain) notDrawn.push(mode);
    }
    await set(".tint-mode", "screen");
    const stored = picture.zunStyles?.["blendColorMode"];
    const drawn = picture.filters.some((filter) => (filter as unknown as { mode?: string }).mode === "screen");
    need("wenu-adjustments .adj-tint").click();
    await wait(300);
    return { groups, loose, modes, notDrawn, stored, drawn };
  }, id);
  check("colour overlay modes are grouped, and none is left loose", seen.groups.length >= 4 && seen.loose === 0, seen.groups.join(" / "));
  check("every mode offered is one the renderer draws", seen.modes.length === 10 && seen.notDrawn.length === 0, `${seen.modes.join(", ")}; not drawn: ${seen.notDrawn.join() || "none"}`);
  check("choosing a mode reaches the picture, in orvane terms", seen.stored === "screen" && seen.drawn, JSON.stringify({ stored: seen.stored, drawn: seen.drawn }));
}

async function blending({ scene, check }: Run, id: string): Promise<void> {
  const seen = await scene(async ({ byId, need, until, find, set }, id) => {
    const picture = byId(id) as model.FabricImage;
    const blend = () => picture.filters.find(({ type }) => type === "BlendImage") as unknown as { mode: string; image: model.FabricImage } | undefined;
    need("wenu-adjustments .adj-blend").click();
    (await until(() => find("wenu-pick-image .from-computer"), 300))!.click();
    await until(blend, 300);
    const loaded = (blend()?.image.width ?? 0) > 0;
    await set("wenu-adjustments .blend-mode", "mask");
    await set(".blend-scale", "150");
    const { blendImageScale, blendImageChecked, blendImageMode } = picture.zunStyles ?? {};
    return { loaded, order: picture.filters.map(({ type }) => type), mode: blend()?.mode, styles: { blendImageScale, blendImageChecked, blendImageMode } };
  }, id);
  check("an image blends with another", seen.loaded, `filters: ${seen.order.join(" → ")}`);
  check("blend mode and size apply, stored in orvane terms", seen.mode === "mask" && seen.styles.blendImageScale === 1.5 && seen.styles.blendImageChecked && seen.styles.blendImageMode === "mask", JSON.stringify(seen.styles));
}

async function kept(frame: Run, id: string): Promise<void> {
  const { scene, check, app, state } = frame;
  const { route, reason } = await routeOf(frame);
  const stored = app.vault.get(state.designId)!.document.pages[0]!.elements.find((element) => element.id === id)!;
  const filters = stored["filters"] as { type: string; image?: { src: string } }[];
  const types = filters.map(({ type }) => type);
  check("adjustments persist", types.includes("Sepia") && types.includes("ImageStroke"), types.join(", "));
  const source = filters.find(({ type }) => type === "BlendImage")?.image?.src;
  const url = String((stored.zunStyles as { blendImageUrl?: string }).blendImageUrl);
  check("the blend image is stored portably", /^assets\/images\/[0-9a-f]{64}\.png$/.test(source ?? "") && url.startsWith("assets/"), source);
  check("a page with a blended image exports vector", route === "vector", `page 1: ${route} ${reason}`);
  const seen = await scene(async ({ selectById, byId, set, undo, need, until }, id) => {
    const has = () => (byId(id) as model.FabricImage).filters.some((filter) => filter.type === "BlendImage" && ((filter as unknown as { image?: model.FabricImage }).image?.width ?? 0) > 0);
    await selectById(id);
    await set(".adjust-hue", "10");
    await undo();
    const afterUndo = has();
    await selectById(id);
    need("wenu-adjustments .adj-blend").click();
    return { afterUndo, removed: Boolean(await until(() => !has(), 300)) };
  }, id);
  check("undo keeps the blend; it can be removed", seen.afterUndo && seen.removed, JSON.stringify(seen));
}

async function large({ scene, check }: Run): Promise<void> {
  const seen = await scene(({ classes }) => {
    const { FabricImage, filters } = classes();
    // Wider than what a graphics card filters at once, with a red edge.
    const source = Object.assign(document.createElement("canvas"), { width: 5096, height: 600 });
    const ctx = source.getContext("2d")!;
    for (const [colour, x, width] of [["#808080", 0, 5096], ["#ff0000", 4996, 100]] as const) {
      ctx.fillStyle = colour;
      ctx.fillRect(x, 0, width, 600);
    }
    const picture = new FabricImage(source, { filters: [new filters.Brightness({ brightness: 0.1 })] });
    picture.applyFilters();
    const filtered = picture.getElement() as HTMLCanvasElement;
    const edge = [...filtered.getContext("2d")!.getImageData(filtered.width - 50, 300, 1, 1).data];
    return { size: [filtered.width, filtered.height], edge, changed: filtered !== source };
  });
  const [red, green, , alpha] = seen.edge;
  check("large images filter at full resolution", seen.changed && seen.size.join() === "5096,600" && red! > 200 && green! < 80 && alpha === 255, `${seen.size.join("×")}, edge rgba(${seen.edge.join()})`);
}
