/** The looks of a text, and the groups of the inspector that hold them. */
import { join } from "node:path";
import type { model } from "@wenucraft/canvas-engine";
import { answering } from "../../page-driver/answers";
import { addElements, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "text and effects sections shown",
  "bold applies",
  "outline applies, stored as zunStyles",
  "shadow applies",
  "gradient applies and reverts to the old colour",
  "a colour takes a typed hex, and a stroke colour its own opacity",
  "property groups collapse and remember it",
  "a collapsed group says what is on inside",
  "collapse all / expand all",
  "saved orvane effects show as set",
  "effects persist to the vault",
  "stroke pattern, kept through a width change",
  "a picture stroke is pinned to its own size, and a picture fill is left alone",
] as const;
type Run = FrameOf<typeof checks>;

export const looks: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await addElements(frame);
  },
  async run(frame: Run) {
    await effects(frame);
    await folding(frame);
    await saved(frame);
    await paintedWithAPicture(frame);
  },
};

async function effects({ scene, check, state }: Run): Promise<void> {
  const seen = await scene(async ({ selectById, byId, all, tidy, press, need, wait, set }, id) => {
    await selectById(id);
    const text = byId(id) as model.Textbox;
    const titles = all("wenu-inspector h3").map((title) => tidy(title.textContent));
    const toggle = async (name: string) => {
      need(`wenu-effects .fx-${name}`).click();
      await wait(300);
    };
    await press("Bold");
    const weight = text.fontWeight;
    await toggle("stroke");
    const stroke = { checked: text.zunStyles?.strokeChecked, colour: text.stroke, width: text.strokeWidth, behind: text.paintFirst };
    await set("wenu-effects .alpha-value", "50");
    const alpha = text.zunStyles?.strokeOpacity;
    await toggle("shadow");
    const shadow = Boolean(text.shadow) && text.zunStyles?.shadowChecked === true;
    await set(".fill-colour .hex", "12ab34");
    const fill = text.fill;
    await toggle("gradient");
    const gradient = typeof text.fill === "object" && text.fill !== null && "colorStops" in text.fill;
    await toggle("gradient");
    return { titles, weight, stroke, alpha, shadow, fill, gradient, back: text.fill };
  }, state.addedTextId);
  const { titles, stroke } = seen;
  check("text and effects sections shown", titles.includes("Text Style") && titles.includes("Stroke & effects"), titles.join(" · "));
  check("bold applies", seen.weight === "bold", `fontWeight = ${seen.weight}`);
  check("outline applies, stored as zunStyles", stroke.checked && stroke.colour && stroke.width > 0 && stroke.behind === "stroke", `${stroke.width}px ${String(stroke.colour)}, behind the fill`);
  check("shadow applies", seen.shadow);
  check("gradient applies and reverts to the old colour", seen.gradient && seen.back === seen.fill);
  check("a colour takes a typed hex, and a stroke colour its own opacity", seen.fill === "#12ab34" && seen.alpha === 0.5, JSON.stringify({ hex: seen.fill, alpha: seen.alpha }));
}

async function folding({ scene, check, capture }: Run): Promise<void> {
  const seen = await scene(async ({ need, all, canvas, select, wait, tidy }) => {
    const header = () => need("wenu-inspector [data-section=effects]");
    const isOpen = () => header().ariaExpanded === "true" && !(header().nextElementSibling as HTMLElement).hidden;
    const text = canvas().getActiveObject()!;
    const opened = isOpen();
    header().click();
    await wait(250);
    const closed = !isOpen();
    const summary = tidy(header().querySelector(".summary")?.textContent);
    await select();
    await select(text);
    const stayed = !isOpen();
    const stored = (JSON.parse(localStorage.getItem("wenu.inspector.collapsed") ?? "{}") as Record<string, boolean>)["effects"];
    const bodies = async () => {
      need("wenu-inspector .fold").click();
      await wait(250);
      return all("wenu-inspector wenu-section .body").map(({ hidden }) => hidden);
    };
    const first = await bodies();
    // The first press closes all where any is open.
    const [folded, unfolded] = [first, await bodies()];
    return { opened, closed, summary, stayed, stored, folded: folded.every(Boolean), unfolded: unfolded.every((hidden) => !hidden), groups: folded.length };
  });
  check("property groups collapse and remember it", seen.opened && seen.closed && seen.stayed && seen.stored, JSON.stringify({ opened: seen.opened, closed: seen.closed, stayed: seen.stayed, stored: seen.stored }));
  check("a collapsed group says what is on inside", seen.summary === "Stroke · Shadow", `"${seen.summary}"`);
  check("collapse all / expand all", seen.groups > 3 && seen.folded && seen.unfolded, `${seen.groups} groups`);
  await capture("app-sections.png");
}

async function saved(frame: Run): Promise<void> {
  const { scene, check, app, state, win } = frame;
  await scene(({ save, byId }, id) => {
    (byId(id) as model.Textbox).setSelectionStyles({ fontStyle: "italic" }, 0, 1);
    return save();
  }, state.addedTextId);
  const stored = app.vault.get(state.designId)!.document.pages[0]!.elements.find(({ id }) => id === state.addedTextId);
  const styles = stored?.zunStyles as { strokeChecked?: boolean; shadowChecked?: boolean } | undefined;
  const letters = JSON.stringify(stored?.styles ?? {});
  check("effects persist to the vault", styles?.strokeChecked && styles.shadowChecked && stored?.shadow && letters.includes('"fontStyle":"italic"'), `${JSON.stringify(styles)}, letters ${letters}`);
  await win.reload();
  await openExample(frame);
  const shown = await scene(async ({ selectById, texts, select, need, idOf }, id) => {
    const read = () => ["stroke", "shadow"].map((effect) => need<HTMLInputElement>(`wenu-effects .fx-${effect}`).checked);
    await selectById(id);
    const styled = read();
    await select(texts().find((text) => idOf(text) !== id)!);
    return [...styled, ...read()];
  }, state.addedTextId);
  check("saved orvane effects show as set", shown.join() === "true,true,false,false", "outline and shadow on where saved so, off elsewhere");
}

async function paintedWithAPicture({ scene, check, app }: Run): Promise<void> {
  const file = join(app.places.folder, "../fixtures/pattern.png");
  const seen = await answering(app, { forcedImagePath: file }, () => scene(async ({ add, need, find, until, set, canvas, classes, pageText, undoTo }) => {
    const text = (await add("Add a text box")) as model.Textbox;
    const start = pageText();
    const { Pattern } = classes();
    need("wenu-effects .fx-stroke").click();
    (await until(() => find("wenu-effects .stroke-pattern")))!.click();
    (await until(() => find("wenu-pick-image .from-computer")))!.click();
    const isPainted = () => text.stroke instanceof Pattern;
    const painted = [Boolean(await until(isPainted))];
    await set("wenu-effects .group wenu-slider .value", "6");
    painted.push(isPainted() && text.strokeWidth === 6);

    /** The sizes that a picture is given while the text is drawn at three times its size. */
    const sizes = (look: Partial<model.Textbox>) => {
      text.set({ ...look, scaleX: 3, scaleY: 3, dirty: true });
      const given: number[] = [];
      const { setTransform } = CanvasPattern.prototype;
      CanvasPattern.prototype.setTransform = function (matrix) {
        given.push(Math.round((matrix?.a ?? 1) * 100) / 100);
        setTransform.call(this, matrix);
      };
      try {
        canvas().renderAll();
      } finally {
        CanvasPattern.prototype.setTransform = setTransform;
      }
      return given;
    };
    const picture = text.stroke;
    return { painted, asStroke: sizes({}), asFill: sizes({ stroke: "#111111", fill: picture }), steps: await undoTo(start), restored: pageText() === start };
  }));
  check("stroke pattern, kept through a width change", seen.painted.every(Boolean) && seen.steps === 3 && seen.restored,
    `${seen.painted.join(" → ")}, ${seen.steps} undo step(s), page ${seen.restored ? "restored" : "NOT restored"}`);
  check("a picture stroke is pinned to its own size, and a picture fill is left alone", seen.asStroke.includes(0.33) && seen.asFill.length === 0,
    `on a text at 3× its size the stroke's picture was given ${JSON.stringify(seen.asStroke)}, the fill's ${JSON.stringify(seen.asFill)}`);
}
