/** Pictures and texts repeated over the page. */
import { join } from "node:path";
import type { model } from "@wenucraft/canvas-engine";
import { answering } from "../../page-driver/answers";
import { addElements, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";
import { pngOf } from "../measure/outputs";

/**
 * Follows one image through its life as a repeated pattern: it is made and adjusted, copied,
 * exported, hidden, deleted and restored, and at the end turned back into an image. The steps
 * share that object's id and its settings, so their order is fixed: the values typed in settings()
 * are the ones exported() expects in the vault. Canvas pictures and exported pixels serve as
 * evidence, since the repeats are drawn without being objects of their own.
 */
const checks = [
  "an image becomes a pattern",
  "pattern layout, spacing and angle apply",
  "pattern values are typed, with decimals and clamping",
  "every repeat knows its source",
  "repeats blend like their source",
  "duplicate keeps a pattern and its settings; the copy owns its repeats",
  "copy and paste keep a pattern and its settings",
  "a page with a pattern serialises to SVG",
  "a page with a pattern exports vector",
  "pattern settings are saved",
  "hiding a pattern hides every repeat, and showing brings them back",
  "a hidden pattern exports no repeats at all",
  "undo brings the pattern back, visible",
  "undo keeps the pattern; it can be turned back into an image",
  "text becomes a pattern and back",
  "a pattern leaves no listeners behind",
] as const;
type Run = FrameOf<typeof checks>;

/**
 * Names the pattern fields that the scenes read and that the general object type does not declare.
 */
interface PatternObject extends model.FabricObject {
  imagePatternHorizontalSpacing: number;
  imagePatternVerticalSpacing: number;
  imagePatternHorizontalOffset: number;
}

export const patterns: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await addElements(frame);
  },
  async run(frame: Run) {
    const file = join(frame.app.places.folder, "../fixtures/pattern.png");
    // The forced path answers the image picker, so no dialog waits for a person. The returned id
    // is how the later steps find the object again.
    const id = await answering(frame.app, { forcedImagePath: file }, () => frame.scene(async ({ add, idOf }) => idOf(await add("Add an image"))));
    // Counted while the image is still plain; the second count follows back(), when image and text
    // are plain again, so the two should match.
    const before = await listeners(frame);
    await settings(frame, id);
    await copies(frame, id);
    await exported(frame, id);
    await back(frame, id);
    const after = await listeners(frame);
    // The first count has to be above zero, because listeners() also gives 0 when it finds no
    // list, and 0 equal to 0 would pass without proof.
    frame.check("a pattern leaves no listeners behind", before > 0 && after === before, `canvas move listeners ${before} before, ${after} after two patterns`);
  },
};

/**
 * Reads Fabric's internal listener table, which its public types do not offer, hence the cast.
 */
const listeners = ({ scene }: Run) => scene(({ canvas }) => (canvas() as unknown as { __eventListeners: Record<string, unknown[]> }).__eventListeners["object:moving"]?.length ?? 0);

async function settings({ scene, check }: Run, id: string): Promise<void> {
  const seen = await scene(async ({ selectById, byId, need, until, buttons, set, enter, count, wait, canvas }, id) => {
    await selectById(id);
    const before = count();
    need("wenu-pattern .pattern-toggle").click();
    await until(() => byId(id)?.type === "imagePattern", 300);
    // Looked up by id once the type has changed, so the values below come from the object that is
    // now on the canvas.
    const pattern = byId(id) as PatternObject;
    const made = { type: pattern.type, same: count() === before };
    buttons("wenu-pattern .layouts").find((button) => button.textContent === "Brick ↔")!.click();
    await wait(300);
    await set(".pattern-hSpacing", "40");
    await set(".pattern-angle", "30");
    // The expected order is offset, spacing, angle: Brick gives 50, followed by the 40 and 30 just
    // set.
    const layout = [pattern.imagePatternHorizontalOffset, pattern.imagePatternHorizontalSpacing, Math.round(pattern.angle)];
    // Enters a value in the number box that shares a slider with the named field, and returns what
    // the box shows after the change, which reveals clamping.
    const type = async (field: string, value: string) => {
      const box = need(`wenu-pattern .pattern-${field}`).closest("wenu-slider")!.querySelector<HTMLInputElement>(".value")!;
      enter(box, value, "change");
      await wait(300);
      return box.value;
    };
    await type("tileSize", "20");
    await type("hSpacing", "12.5");
    const shown = await type("vSpacing", "999");
    // Tile size 20 becomes a scale of 0.2 and is read back as 20, and 12.5 keeps its decimal. The
    // 999 is cut to 200, in the object as well as in the box.
    const typed = [Math.round(pattern.scaleX * 100), pattern.imagePatternHorizontalSpacing, pattern.imagePatternVerticalSpacing, shown];

    /** What the page shows of the pattern, in each of its corners. */
    const corners = () => {
      const [width, height] = [canvas().getWidth() / 4, canvas().getHeight() / 4];
      // The factors 0 and 3 pick the outer quarters: on a canvas of 800 by 1000 the pieces are 200
      // by 250 and the last one starts at 600, 750.
      return [[0, 0], [3, 0], [0, 3], [3, 3]].map(([x, y]) => canvas().toCanvasElement(1, { left: x! * width, top: y! * height, width, height }).toDataURL());
    };
    const changed = (one: string[], other: string[]) => one.filter((value, i) => value !== other[i]).length;
    const plain = corners();
    // toCanvasElement draws afresh, so changing the flag is enough for the next pictures. It is
    // set back before blending is tried.
    pattern.visible = false;
    const without = corners();
    pattern.visible = true;
    await set("wenu-blend-controls .blend-mode", "multiply");
    const multiplied = corners();
    // Returns to the normal mode, so that the copies and exports that follow are not blended.
    await set("wenu-blend-controls .blend-mode", "source-over");
    const svg = new DOMParser().parseFromString(canvas().toSVG(), "image/svg+xml");
    const source = (pattern as unknown as model.FabricImage).getSrc();
    // DOMParser reports bad markup as a parsererror element instead of throwing, so that case
    // counts as 0 tiles. Otherwise the images with the pattern's own source are counted.
    const written = svg.querySelector("parsererror") ? 0 : [...svg.querySelectorAll("image")].filter((image) => image.getAttribute("xlink:href") === source).length;
    return { written, made, layout, typed, reaches: changed(plain, without), blends: changed(plain, multiplied) };
  }, id);
  check("an image becomes a pattern", seen.made.type === "imagePattern" && seen.made.same, `${seen.made.type}, same number of objects`);
  check("pattern layout, spacing and angle apply", seen.layout.join() === "50,40,30", `brick offset ${seen.layout[0]}%, spacing ${seen.layout[1]}%, ${seen.layout[2]}°`);
  check("pattern values are typed, with decimals and clamping", seen.typed.join() === "20,12.5,200,200", seen.typed.join(", "));
  check("every repeat knows its source", seen.reaches === 4, `hiding it changed ${seen.reaches} of the page's 4 corners`);
  check("a page with a pattern serialises to SVG", seen.written > 4, `${seen.written} tile(s) in it`);
  check("repeats blend like their source", seen.blends === 4, `changed in ${seen.blends} of 4 corners`);
}

async function copies({ scene, check }: Run, id: string): Promise<void> {
  const seen = await scene(async ({ selectById, byId, objects, idOf, count, until, shortcut, undo, canvas }, id) => {
    // Joins the settings into one text, so the original and a copy compare in one step: here
    // "imagePattern,12.5,200,50,30,20".
    const settings = (object: model.FabricObject) => {
      const { type, imagePatternHorizontalSpacing, imagePatternVerticalSpacing, imagePatternHorizontalOffset, angle, scaleX } = object as PatternObject;
      return [type, imagePatternHorizontalSpacing, imagePatternVerticalSpacing, imagePatternHorizontalOffset, Math.round(angle), Math.round(scaleX * 100)].join();
    };
    const wanted = settings(byId(id)!);
    const corner = () => canvas().toCanvasElement(1, { left: 0, top: 0, width: canvas().getWidth() / 4, height: canvas().getHeight() / 4 }).toDataURL();
    // Makes one copy with the given shortcuts, examines it and undoes it, so the second call
    // starts from the same page as the first.
    const another = async (...codes: string[]) => {
      await selectById(id);
      const before = count();
      // Emptied first, so the wait after KeyC ends on this copy and not on one made earlier.
      globalThis.zunCopyObject = null;
      for (const code of codes) {
        shortcut(code);
        await until(() => (code === "KeyC" ? globalThis.zunCopyObject : count() > before), 300);
      }
      const top = objects().at(-1)!;
      // Without the first one, the page's corner still shows repeats of the copy.
      byId(id)!.visible = false;
      // With the original hidden, the corner can change only through the copy's repeats. If hiding
      // the copy then alters the picture, the repeats are its own.
      const shown = corner();
      top.visible = false;
      const found = { added: count() - before, same: settings(top) === wanted, own: idOf(top) !== id && corner() !== shown };
      // The next call and the exports later on need the page without the copy and with the
      // original showing.
      await undo();
      return found;
    };
    return { wanted, duplicate: await another("KeyD"), pasted: await another("KeyC", "KeyV") };
  }, id);
  const isRight = ({ added, same, own }: typeof seen.pasted) => added === 1 && same && own;
  check("duplicate keeps a pattern and its settings; the copy owns its repeats", isRight(seen.duplicate), JSON.stringify(seen.duplicate));
  check("copy and paste keep a pattern and its settings", isRight(seen.pasted), JSON.stringify(seen.pasted));
}

/**
 * Takes four exported pictures of the same page: with the pattern shown, hidden, deleted, and
 * restored by two undos. Their differences tell whether the repeats follow their source.
 */
async function exported(frame: Run, id: string): Promise<void> {
  const { scene, check, app, state } = frame;
  const shown = await pngOf(frame);
  const pdf = (await scene(({ wenu }, design) => wenu.exportPdf(design, { pages: "1" }), state.designId))!;
  check("a page with a pattern exports vector", pdf.pages[0]!.route === "vector", `page 1: ${pdf.pages[0]!.route} ${pdf.pages[0]!.reason ?? ""}`);
  const stored = app.vault.get(state.designId)!.document.pages[0]!.elements.find((element) => element.id === id);
  // A missing element or field gives undefined or NaN in the joined text, so the comparison fails
  // without throwing.
  const kept = [stored?.type, stored?.["imagePatternHorizontalSpacing"], stored?.["imagePatternVerticalSpacing"], Math.round(Number(stored?.scaleX) * 100), Math.round(Number(stored?.["angle"]))];
  check("pattern settings are saved", kept.join() === "imagePattern,12.5,200,20,30", kept.join(", "));

  const press = (act: "hide" | "delete") => scene(async ({ selectById, shortcut, pressKey, wait }, id, act) => {
    await selectById(id);
    if (act === "hide") shortcut("KeyH", { shift: true });
    else pressKey("Delete");
    await wait(500);
  }, id, act);
  await press("hide");
  const hidden = await pngOf(frame);
  await press("delete");
  const deleted = await pngOf(frame);
  // Counts colour values more than 10 apart: 200 against 209 is taken as equal, 200 against 211 is
  // not.
  const differing = (one: typeof shown, other: typeof shown) => one.bytes.filter((value, i) => Math.abs(value - other.bytes[i]!) > 10).length;
  const [apart, left] = [differing(shown, hidden), differing(hidden, deleted)];
  // Hiding has to change more than 3000 values, which shows that the pattern was in the export at
  // first, and deleting it afterwards has to change none.
  check("a hidden pattern exports no repeats at all", apart > 3000 && left === 0, `visible vs hidden: ${apart} values differ; hidden vs deleted: ${left}`);
  const visible = await scene(async ({ undo, byId }, id) => {
    // The first undo takes back the deletion and returns the pattern still hidden; the second
    // takes back the hiding. Hence "false,true".
    await undo();
    const hidden = byId(id)?.visible;
    await undo();
    return [hidden, byId(id)?.visible];
  }, id);
  check("undo brings the pattern back, visible", visible.join() === "false,true", visible.join(" → "));
  const again = await pngOf(frame);
  check("hiding a pattern hides every repeat, and showing brings them back", apart > 3000 && differing(shown, again) === 0, `${apart} values differ while hidden, ${differing(shown, again)} after`);
}

async function back({ scene, check, state }: Run, id: string): Promise<void> {
  const seen = await scene(async ({ selectById, byId, need, until, objects }, id, text) => {
    // Counted before the toggles: exactly one pattern means that the copies are gone and the
    // original has survived the undos.
    const patterns = objects().filter(({ type }) => type === "imagePattern").length;
    const toggle = async (id: string, wanted: string) => {
      await selectById(id);
      need("wenu-pattern .pattern-toggle").click();
      await until(() => byId(id)?.type === wanted, 300);
      return byId(id)?.type;
    };
    // The calls run in the order written. The text has to finish as a plain textbox, because the
    // listener count after this step expects no pattern to remain.
    return { patterns, image: await toggle(id, "image"), texts: [await toggle(text, "textboxPattern"), await toggle(text, "textbox")] };
  }, id, state.addedTextId);
  check("undo keeps the pattern; it can be turned back into an image", seen.patterns === 1 && seen.image === "image", `${seen.patterns} pattern after undo, then an ${seen.image}`);
  check("text becomes a pattern and back", seen.texts.join() === "textboxPattern,textbox", seen.texts.join(" → "));
}
