/** How a design moves: its elements' own animations, its pages' effects, its music, and the preview. */
import { join } from "node:path";
import { answering } from "../../page-driver/answers";
import { openDesign } from "../example-design";
import type { FrameOf, Group } from "../group";

/**
 * Changes the motion of a video design through the editor's panels and checks what the panels, the
 * preview and the stored design say. A print design is looked at first for contrast, then still
 * opens the video design that the later steps work on. The steps build on each other: elements
 * leaves a "rise" text with a custom start, pages leaves a new effect, time and soundtrack, and
 * kept saves all of this and reads it back. Running one alone or in another order would break the
 * values expected later.
 */
const checks = [
  "a print design offers no motion",
  "motion shows the element animation",
  "motion changes and clears it",
  "automatic timing is shown, custom starts from it",
  "custom start time applies",
  "page panel shows effect and duration",
  "page effect, duration and music can be changed",
  "preview plays the timeline",
  "preview leaves the editor canvas alone",
  "motion persists",
  "custom timing can be handed back to the effect",
] as const;
type Run = FrameOf<typeof checks>;

export const motion: Group = {
  checks,
  async prepare(frame) {
    await openDesign(frame, "customer copy");
  },
  async run(frame: Run) {
    await still(frame);
    await elements(frame);
    await pages(frame);
    await preview(frame);
    await kept(frame);
  },
};

async function still(frame: Run): Promise<void> {
  const { scene, check } = frame;
  // Used for both designs, so they are judged alike. It answers two things in order: whether the
  // page panel has an effect list, and whether a selected text has motion settings.
  const offered = () => scene(async ({ select, texts, find }) => {
    await select();
    const page = Boolean(find("wenu-page-panel .page-effect"));
    await select(texts()[0]!);
    return [page, Boolean(find("wenu-motion"))];
  });
  const printed = await offered();
  await scene(async ({ need, until, find }) => {
    need("header .back").click();
    await until(() => find("wenu-library"));
  });
  // From here on the group works on this design, not on the one opened in prepare.
  await openDesign(frame, "Video Invitation");
  const moving = await offered();
  check("a print design offers no motion", printed.join() === "false,false" && moving.join() === "true,true", JSON.stringify({ printed, moving }));
}

async function elements({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ texts, select, need, set, find, tidy, wait }) => {
    // This is the live object on the canvas, so its fields can be read again after each change in
    // the panel.
    const text = texts().find(({ zunAnimationType }) => zunAnimationType === "rise")!;
    await select(text);
    const list = need<HTMLSelectElement>("wenu-inspector select.animation");
    const shown = [list.value, [...list.options].some(({ value }) => value === "typewriter")];
    await set("select.animation", "typewriter");
    const changed = text.zunAnimationType;
    await set("select.animation", "");
    const cleared = !text.zunAnimationType;
    // Back to "rise" because kept looks for the text by that animation, both on the canvas and in
    // the stored design.
    await set("select.animation", "rise");
    // Turns "Starts at 0.5 s and lasts 1 s" into [0.5, 1]. It is read before the click on custom
    // timing. If the sentence is not found, told is undefined and the check fails.
    const told = /Starts at ([\d.]+) s and lasts ([\d.]+) s/.exec(tidy(find("wenu-motion")?.textContent))?.slice(1).map(Number);
    need("wenu-inspector .custom-timing").click();
    await wait(300);
    // A copy, so the start time typed next cannot alter the values compared with the automatic
    // ones.
    const custom = { ...text.zunAnimationOption };
    await set(".timing-start", "1.2");
    return { shown, changed, cleared, told, custom, start: text.zunAnimationOption?.startTime };
  });
  const { shown, told, custom } = seen;
  check("motion shows the element animation", shown.join() === "rise,true", `"${shown[0]}", text animations offered`);
  check("motion changes and clears it", seen.changed === "typewriter" && seen.cleared, "typewriter, then back to the page effect");
  // The panel's figures may be rounded: 0.75 shown as 0.8 is 0.05 off and passes. A missing custom
  // number gives NaN, which fails the comparison.
  const starts = told && Math.abs(told[0]! - custom.startTime!) < 0.06 && Math.abs(told[1]! - custom.duration!) < 0.06 && custom.easing;
  check("automatic timing is shown, custom starts from it", starts, `auto ${told?.join(" s + ")} s → custom ${custom.startTime} s + ${custom.duration} s, ${custom.easing}`);
  // Strict equality, so a start time kept as the text "1.2" would not pass.
  check("custom start time applies", seen.start === 1.2, `${seen.start} s`);
}

async function pages({ scene, check, app, capture }: Run): Promise<void> {
  const music = join(app.places.folder, "../fixtures/video/music.m4a");
  const seen = await answering(app, { forcedAudioPath: music }, () => scene(async ({ select, need, set, find, until, tidy }) => {
    await select();
    // Read before anything is changed, to catch the values the design came with.
    const shown = [need<HTMLSelectElement>("wenu-page-panel .page-effect").value, need<HTMLInputElement>("wenu-page-panel .page-time").value];
    await set(".page-time", "4");
    await set(".page-effect", "effect3");
    need("wenu-page-panel .remove-music").click();
    // The add button's appearance is the sign that the soundtrack is gone, and the remove button's
    // that it is back.
    const removed = Boolean(await until(() => find("wenu-page-panel .add-music"), 200));
    need("wenu-page-panel .add-music").click();
    const added = Boolean(await until(() => find("wenu-page-panel .remove-music"), 200));
    const panel = tidy(need("wenu-page-panel").textContent);
    // Takes the sentence up to its first full stop. Without a match the empty string keeps the
    // includes in the check from throwing.
    return { shown, removed, added, name: panel.includes("music"), says: /The video is [^.]*\./.exec(panel)?.[0] ?? "" };
  }));
  check("page panel shows effect and duration", seen.shown.join() === "effect1,3", `${seen.shown.join(", ")} s`);
  // The first page was just set to 4 s and the other adds 2 s, so the panel must say 6 s.
  check("page effect, duration and music can be changed", seen.removed && seen.added && seen.name && seen.says.includes("6 s: 4 s + 2 s"), `${seen.says} soundtrack removed and re-added`);
  await capture("app-page-panel.png");
}

async function preview({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ need, find, until, tidy, pageText, wait }) => {
    const before = pageText();
    need("wenu-page-panel .preview").click();
    const button = () => find<HTMLButtonElement>("wenu-preview .play");
    // While the button does not exist the expression is undefined, not false, so this waits until
    // it is both there and enabled.
    await until(() => button()?.disabled === false, 300, 30_000);
    const says = tidy(find("wenu-preview .status")?.textContent);
    button()!.click();
    const film = need<HTMLCanvasElement>("wenu-preview canvas");
    // A set keeps equal pictures once, so its size counts different frames. A film that never
    // moved would give 1.
    const frames = new Set<string>();
    const isDone = () => tidy(button()?.textContent).includes("Replay");
    // Looks at the canvas about every 350 ms until the button says Replay, and gives up after a
    // minute so a stuck preview cannot hang the run.
    for (const end = Date.now() + 60_000; !isDone() && Date.now() < end; await wait(350)) frames.add(film.toDataURL());
    // Asked again, because the loop also ends when its time is up.
    const finished = isDone();
    need("wenu-preview .close").click();
    await until(() => !find("wenu-preview"), 200);
    return { says, frames: frames.size, finished, closed: !find("wenu-preview"), same: pageText() === before };
  });
  check("preview plays the timeline", seen.frames >= 3 && seen.finished, `${seen.says}; ${seen.frames} different frames while playing, ${seen.finished ? "then it finishes" : "NOT finished"}`);
  check("preview leaves the editor canvas alone", seen.closed && seen.same);
}

async function kept({ scene, check, app, state }: Run): Promise<void> {
  // The vault is read next, so the edits have to be saved first.
  await scene(({ save }) => save());
  const { pages, music } = app.vault.get(state.designId)!.document;
  const text = pages[0]!.elements.find(({ zunAnimationType }) => zunAnimationType === "rise");
  const { effect, time } = pages[0]!;
  const timing = text?.zunAnimationOption as { startTime: number } | undefined;
  // String turns a missing url into "undefined", which fails the test instead of throwing.
  check("motion persists", effect === "effect3" && time === 4 && timing?.startTime === 1.2 && /^music/.test(music?.name ?? "") && String(music?.url).startsWith("assets/"),
    `${effect}, ${time} s, "${text?.zunAnimationType}" from ${timing?.startTime} s, soundtrack "${music?.name}"`);
  const back = await scene(async ({ texts, select, need, until, tidy, set, save }) => {
    const moving = texts().find(({ zunAnimationType }) => zunAnimationType === "rise")!;
    await select(moving);
    need("wenu-inspector .custom-timing").click();
    // The same button that made the timing custom now undoes it. Both signs must agree: the option
    // is gone from the text, and the panel gives the automatic times again.
    const isBack = Boolean(await until(() => !moving.zunAnimationOption && tidy(need("wenu-motion").textContent).includes("Starts at"), 200));
    // As long as it was: the film of this design is measured, too.
    await select();
    await set(".page-time", "3");
    await save();
    return isBack;
  });
  check("custom timing can be handed back to the effect", back);
}
