/** Everyday edits, each one step to undo, and several elements changed together. */
import type { model } from "@wenucraft/canvas-engine";
import { addElements, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "flip and quarter turns",
  "text case",
  "Title Case capitalises each word",
  "upper and lower still work",
  "the case check put the words back",
  "size with the ratio kept",
  "rotation turns about the centre",
  "multiple selection shows alignment",
  "align left edges",
  "distribute evenly",
  "page background colour",
  "zoom 100% and fit",
  "each of those undoes in one step",
  "distribute spacing gives equal gaps; distribute centres equal steps",
  "distribute needs three",
  "a selected text offers the top and bottom handles, so it can be squashed",
  "a picture still offers all of its handles",
  "blend modes are grouped, canvas modes only",
  "blend mode and download blend mode",
  "template rules are gone",
] as const;
type Run = FrameOf<typeof checks>;

export const edits: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await addElements(frame);
  },
  async run(frame: Run) {
    await edited(frame);
    await spread(frame);
    await handles(frame);
    await blending(frame);
  },
};

async function edited({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ select, texts, objects, press, set, find, tidy, canvas, buttons, need, wait, until, pageText, undoTo, byId, idOf }) => {
    await select();
    const start = pageText();
    const text = texts().find((other) => other.text === other.text.toUpperCase() && /[A-Z]{3}/.test(other.text))!;
    const words = text.text;
    await select(text);
    const angles = [text.angle];
    await press("Flip horizontally");
    const flipped = text.flipX;
    await press("Rotate 90° right");
    angles.push(text.angle);
    await press("lower case");
    const lower = text.text;
    await press("Title Case");
    const title = text.text;
    await press("UPPER CASE");
    const upper = text.text;

    const rect = objects().findLast(({ type }) => type === "rect")!;
    const ratio = rect.getScaledHeight() / rect.getScaledWidth();
    await select(rect);
    await set(".pair.size input", "200");
    const size = [rect.getScaledWidth(), rect.getScaledHeight(), 200 * ratio].map(Math.round);
    const centre = () => [rect.getCenterPoint().x, rect.getCenterPoint().y].map(Math.round);
    const before = centre();
    await set("wenu-transform-controls input[type=range]", "30");
    const turned = { angle: Math.round(rect.angle), before, after: centre() };

    const three = texts().filter((other) => other !== text).slice(0, 3);
    const boxes = () => three.map((object) => object.getBoundingRect());
    await select(...three);
    const heading = tidy(find("wenu-inspector .head .kind")?.textContent);
    await press("Align left edges");
    const lefts = boxes().map(({ left }) => Math.round(left));
    need("wenu-inspector .dist-space-v").click();
    await wait(300);
    const [a, b, c] = boxes().sort((one, other) => one.top - other.top);
    const gaps = [b!.top - a!.top - a!.height, c!.top - b!.top - b!.height].map(Math.round);

    await select();
    await set("wenu-page-panel .bg-field input[type=color]", "#ffeecc");
    const background = canvas().backgroundColor;
    const zoomBy = (label: string) => buttons(".pagebar").find((button) => tidy(button.textContent) === label)!.click();
    zoomBy("100%");
    await until(() => canvas().getZoom() === 1, 300);
    const zoom = Math.round(canvas().getZoom() * 100);
    zoomBy("Fit");
    const { clientWidth, clientHeight } = need(".editor wenu-canvas");
    const fits = await until(() => canvas().getWidth() <= clientWidth && canvas().getHeight() <= clientHeight, 300);
    const steps = await undoTo(start);
    const wordsBack = (byId(idOf(text)) as model.Textbox).text === words;
    return { angles, flipped, lower, title, upper, wordsBack, size, turned, heading, lefts, gaps, background, zoom, fits, steps, restored: pageText() === start };
  });

  const { angles, size, turned, lefts, gaps } = seen;
  check("flip and quarter turns", seen.flipped && (angles[0]! + 90) % 360 === angles[1], `flipped, ${angles.join("° -> ")}°`);
  check("text case", seen.lower === seen.lower.toLowerCase() && /[a-z]/.test(seen.lower), `"${seen.lower}"`);
  check("Title Case capitalises each word", /^[A-Z][a-z]*( [A-Z][a-z]*)+$/.test(seen.title), `"${seen.title}"`);
  check("upper and lower still work", seen.lower === seen.lower.toLowerCase() && seen.upper === seen.upper.toUpperCase() && seen.lower !== seen.upper, `"${seen.lower}", "${seen.upper}"`);
  check("the case check put the words back", seen.wordsBack);
  check("size with the ratio kept", size[0] === 200 && Math.abs(size[1]! - size[2]!) <= 1, `${size[0]} × ${size[1]} (expected height ${size[2]})`);
  const stays = turned.before.every((side, i) => Math.abs(side - turned.after[i]!) <= 1);
  check("rotation turns about the centre", turned.angle === 30 && stays, JSON.stringify(turned));
  check("multiple selection shows alignment", seen.heading === "3 elements", seen.heading);
  check("align left edges", new Set(lefts).size === 1, `lefts ${lefts.join(", ")}`);
  check("distribute evenly", Math.abs(gaps[0]! - gaps[1]!) <= 1, `gaps ${gaps.join(", ")}`);
  check("page background colour", seen.background === "#ffeecc", String(seen.background));
  check("zoom 100% and fit", seen.zoom === 100 && seen.fits, "100% then fit inside the canvas area");
  check("each of those undoes in one step", seen.steps === 10 && seen.restored, `${seen.steps} undo step(s) for 10 edits, page ${seen.restored ? "restored" : "NOT restored"}`);
}

async function spread({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ select, texts, need, wait, pageText, undoTo }) => {
    await select();
    const start = pageText();
    const three = texts().slice(0, 3);
    // Centred under each other they would change places.
    three.forEach((text, index) => {
      text.set({ left: [10, 300, 650][index], width: [200, 150, 90][index] });
      text.setCoords();
    });
    const boxes = () => three.map((object) => object.getBoundingRect()).sort((a, b) => a.left - b.left);
    const click = async (selector: string) => {
      need(`wenu-inspector ${selector}`).click();
      await wait(300);
    };
    await select(...three);
    await click(".dist-space-h");
    const [a, b, c] = boxes();
    const gaps = [b!.left - a!.left - a!.width, c!.left - b!.left - b!.width].map(Math.round);
    await click(".dist-centre-h");
    const centres = boxes().map(({ left, width }) => left + width / 2);
    const steps = [centres[1]! - centres[0]!, centres[2]! - centres[1]!].map(Math.round);
    const widths = boxes().map(({ width }) => Math.round(width));
    const offered = !need<HTMLButtonElement>("wenu-inspector .dist-space-h").disabled;
    await select(...three.slice(1));
    const refused = need<HTMLButtonElement>("wenu-inspector .dist-space-h").disabled;
    await undoTo(start);
    return { gaps, steps, widths, offered, refused };
  });
  const { gaps, steps, widths } = seen;
  const even = ([one, other]: number[]) => Math.abs(one! - other!) <= 1;
  check("distribute spacing gives equal gaps; distribute centres equal steps", even(gaps) && even(steps) && new Set(widths).size > 1,
    `gaps ${gaps.join(", ")}; centre steps ${steps.join(", ")}; widths ${widths.join(", ")}`);
  check("distribute needs three", seen.offered && seen.refused);
}

async function handles({ scene, check }: Run): Promise<void> {
  const offered = await scene(async ({ texts, pictures, select }) => {
    const shown: string[] = [];
    for (const element of [texts()[0]!, pictures()[0]!]) {
      await select(element);
      shown.push(["tl", "tr", "bl", "br", "ml", "mr", "mt", "mb", "mtr"].filter((handle) => element.isControlVisible(handle)).join());
    }
    return shown;
  });
  const all = (handles: string[], shown = "") => handles.every((handle) => shown.split(",").includes(handle));
  check("a selected text offers the top and bottom handles, so it can be squashed", all(["mt", "mb"], offered[0]), offered[0]);
  check("a picture still offers all of its handles", all(["tl", "tr", "bl", "br", "mt", "mb", "ml", "mr"], offered[1]), offered[1]);
}

async function blending({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ objects, select, need, set, pageText, undoTo, all }) => {
    await select();
    const start = pageText();
    const rect = objects().findLast(({ type }) => type === "rect")!;
    await select(rect);
    const sections = all("wenu-inspector wenu-section").map((section) => section.textContent);
    const list = need<HTMLSelectElement>("wenu-blend-controls .blend-mode");
    const modes = [...list.options].filter(({ hidden }) => !hidden).map(({ value }) => value);
    const ctx = document.createElement("canvas").getContext("2d")!;
    // A canvas keeps what it had when it doesn't know a mode.
    const unknown = modes.filter((mode) => {
      ctx.globalCompositeOperation = mode === "source-over" ? "copy" : "source-over";
      ctx.globalCompositeOperation = mode as GlobalCompositeOperation;
      return ctx.globalCompositeOperation !== mode;
    });
    const groups = [...list.querySelectorAll("optgroup")].map(({ label }) => label).join("|");
    await set("wenu-blend-controls .blend-mode", "multiply");
    await set("wenu-blend-controls .blend-download", "destination-out");
    const applied = [rect.globalCompositeOperation, (rect.toObject() as { globalCompositeOperationInDownload?: string }).globalCompositeOperationInDownload];
    const restored = (await undoTo(start)) === 2 && pageText() === start;
    return { groups, modes: modes.length, unknown, applied, restored, sections: sections.length, rules: sections.filter((text) => text.includes("Template rules")).length };
  });
  check("blend modes are grouped, canvas modes only", seen.groups === "Normal|Darken|Lighten|Contrast|Difference|Colour|Masking (advanced)" && seen.modes === 26 && seen.unknown.length === 0,
    `${seen.groups}; ${seen.modes} modes`);
  check("blend mode and download blend mode", seen.applied.join() === "multiply,destination-out" && seen.restored, `${seen.applied.join(", ")}, page ${seen.restored ? "restored" : "NOT restored"}`);
  check("template rules are gone", seen.sections > 3 && seen.rules === 0, `${seen.sections} groups`);
}
