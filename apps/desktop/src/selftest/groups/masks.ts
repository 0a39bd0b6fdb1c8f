/** Pictures shown through shapes and texts. */
import { join } from "node:path";
import { writeFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { answering } from "../../page-driver/answers";
import { addElements, openOwnDesign } from "../example-design";
import type { FrameOf, Group } from "../group";
import { colourAt, near } from "../measure/bitmap";
import { placesAtLetter, storedMask } from "../measure/masks";
import { renderPdf } from "../measure/outputs";

/**
 * Masks one picture in two ways, first by a star-shaped SVG and then by a text, and checks the
 * canvas, the stored design and the printed PDF. The ids of the star and picture go from run into
 * both steps. The second step begins by releasing the mask that the first one leaves on, so the
 * two cannot be swapped. Work inside the editor happens in scene callbacks, which take their
 * values as extra arguments and return findings for check to judge.
 */
const checks = [
  "an image clips to an SVG shape",
  "the mask follows its shape",
  "a mask can be inverted and back",
  "an image is released, then fills a text",
  "masks and SVG shapes are stored portably",
  "a new text mask prints as drawn",
  "undo brings a released mask back",
] as const;
type Run = FrameOf<typeof checks>;

export const masks: Group = {
  checks,
  async prepare(frame) {
    await openOwnDesign(frame, { name: "Selftest masks", width: 750, height: 1050 }, { background: "#22382f" });
    await addElements(frame);
  },
  async run(frame: Run) {
    // The process id in the name keeps two runs at the same time from writing or deleting each
    // other's star.
    const star = join(tmpdir(), `wenu-selftest-mask-${process.pid}.svg`);
    writeFileSync(star, '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100"><polygon points="50,2 61,38 98,38 68,60 79,96 50,74 21,96 32,60 2,38 39,38" fill="#e33"/></svg>');
    try {
      const picture = join(frame.app.places.folder, "../fixtures/pattern.png");
      // The object's properties are evaluated in order, so the star is added before the picture.
      const ids = await answering(frame.app, { forcedShapePath: star, forcedImagePath: picture }, () =>
        frame.scene(async ({ add, idOf }) => ({ star: idOf(await add("Add a shape from an SVG file")), picture: idOf(await add("Add an image")) })));
      await throughAShape(frame, ids);
      await throughAText(frame, ids);
    } finally {
      // Runs even when a step throws, and force keeps a file that is already gone from raising an
      // error of its own.
      rmSync(star, { force: true });
    }
  },
};

interface Ids {
  star: string;
  picture: string;
}

async function throughAShape({ scene, check, capture }: Run, ids: Ids): Promise<void> {
  const seen = await scene(async ({ selectById, byId, need, until, set, idOf, objects, canvas, wait }, { star, picture }) => {
    await selectById(picture);
    const offered = [...need<HTMLSelectElement>("wenu-inspector .mask-target").options].some(({ value }) => value === star);
    await set(".mask-target", star);
    // A function rather than a value, so each call reads the mask the picture has at that moment.
    const clip = () => byId(picture)!.clipPath;
    await until(clip, 300);
    const boxes = [byId(picture)!.getBoundingRect(), byId(star)!.getBoundingRect()] as const;
    // The check needs every entry here to be true. The edges may be off by 1: with the star's left
    // edge at 100, a picture starting at 101 still counts as covering it.
    const clipped = {
      offered, clip: Boolean(clip() && idOf(clip()!) === star && clip()!.absolutePositioned), above: objects().indexOf(byId(picture)!) === objects().indexOf(byId(star)!) + 1,
      covers: boxes[0].left <= boxes[1].left + 1 && boxes[0].top <= boxes[1].top + 1 && boxes[0].left + boxes[0].width >= boxes[1].left + boxes[1].width - 1,
    };
    const shape = byId(star)!;
    await selectById(star);
    // Setting left in code is not a drag, so the two events of a move are fired by hand below.
    shape.set({ left: shape.left + 40 });
    shape.setCoords();
    const apart: number[] = [];
    // The shape moves once, before the loop. The first reading shows that the mask catches up
    // during a move, the second that ending the move does not push it away again.
    for (const event of ["object:moving", "object:modified"] as const) {
      canvas().fire(event, { target: shape } as never);
      await wait(300);
      apart.push(Math.abs(clip()!.left - byId(star)!.left));
    }
    return { clipped, apart };
  }, ids);
  check("an image clips to an SVG shape", Object.values(seen.clipped).every(Boolean), JSON.stringify(seen.clipped));
  // A mask that stayed where it was would be about 40 away, far over the 0.5 allowed for rounding.
  check("the mask follows its shape", seen.apart.every((distance) => distance < 0.5), `${seen.apart.join(" and ")} apart during and after a move`);
  await capture("app-mask.png");
  const inverted = await scene(async ({ selectById, byId, need, wait }, { star, picture }) => {
    await selectById(star);
    const states: string[] = [];
    // The first click should give "true,0", with the star invisible while inverted, and the second
    // "false,1". Two clicks also leave the mask as it was for the text step.
    for (let i = 0; i < 2; i += 1) {
      need("wenu-mask .mask-invert").click();
      await wait(400);
      states.push([byId(picture)!.clipPath!.inverted, byId(star)!.opacity].join());
    }
    return states;
  }, ids);
  check("a mask can be inverted and back", inverted.join(" ") === "true,0 false,1", inverted.join(" → "));
}

async function throughAText({ scene, check, app, state }: Run, ids: Ids): Promise<void> {
  const seen = await scene(async ({ selectById, byId, need, until, set, save }, { star, picture }, text) => {
    const clip = () => byId(picture)!.clipPath;
    await selectById(star);
    need("wenu-mask .mask-release").click();
    const released = Boolean(await until(() => !clip(), 300));
    // Where the picture is missing, the text itself shows.
    byId(text)!.set({ fill: "#0000ff" });
    await selectById(text);
    // The mask is made from the other side here: the text is selected and picks its picture, while
    // before the picture picked its shape.
    await set(".mask-image", picture);
    await until(clip, 300);
    const filled = clip()?.type;
    // What follows looks the design up by its id, so the new mask has to be saved first.
    await save();
    return { released, filled };
  }, ids, state.addedTextId);
  check("an image is released, then fills a text", seen.released && seen.filled === "textbox", JSON.stringify(seen));
  const stored = storedMask(app, state.designId, { imageId: ids.picture, textId: state.addedTextId, shapeId: ids.star });
  // A path to the temporary star would fail here, and that file is deleted when the run ends.
  check("masks and SVG shapes are stored portably", stored.clip && stored.shapeSrc?.startsWith("assets/"), JSON.stringify(stored));
  const pdf = (await scene(({ wenu }, id) => wenu.exportPdf(id, { pages: "1" }), state.designId))!;
  const [page] = pdf.pages;
  const places = await scene(placesAtLetter, state.addedTextId);
  const isPhoto = near([247, 239, 226]);
  // The inner page is the rendered bitmap and hides the outer one, which is the export's record of
  // the page.
  const { bmp } = await renderPdf(app, pdf.files[0]!, (page) => isPhoto(colourAt(page, places.inside)));
  const [letter, beside] = [colourAt(bmp, places.inside), colourAt(bmp, places.beside)];
  // Beside the letter the background must show: #22382f is 34, 56, 47. Inside it the blue fill, 0,
  // 0, 255, would fail as not being the photo.
  check("a new text mask prints as drawn", page!.route === "vector" && page!.rasterised === 1 && isPhoto(letter) && near([34, 56, 47])(beside),
    `page 1 ${page!.route}, ${page!.rasterised} text-masked element(s) drawn as images; rgb(${letter.join()}) in a letter, rgb(${beside.join()}) beside it`);
  const back = await scene(async ({ selectById, byId, need, until, undo }, picture) => {
    await selectById(picture);
    need("wenu-mask .mask-release").click();
    // Noted before the undo. Otherwise a release that did nothing would look like a mask brought
    // back.
    const released = Boolean(await until(() => !byId(picture)!.clipPath, 300));
    await undo();
    return { released, restored: byId(picture)!.clipPath?.type };
  }, ids.picture);
  check("undo brings a released mask back", back.released && back.restored === "textbox", JSON.stringify(back));
}
