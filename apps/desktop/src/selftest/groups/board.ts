/** The board under a real mouse: what a press takes hold of, what moves, and what the menu is for. */
import type { ContextMenuCommand } from "@wenucraft/bridge";
import type { model } from "@wenucraft/canvas-engine";
import type { ElementRecord } from "@wenucraft/design-format";
import { answering } from "../../page-driver/answers";
import { openOwnDesign } from "../example-design";
import { inTime } from "../../page-driver/in-time";
import type { FrameOf, Group } from "../group";
import { mouse, placeOf, type Point } from "../../page-driver/mouse";

const checks = [
  "ctrl and the wheel zoom the board; a plain wheel does not",
  "clicking beside the page lets go of the selection; clicking a panel does not",
  "space turns the board into a hand, drag moves it, and the selection is kept",
  "a right-click chooses what is under the pointer, not what was chosen before",
  "and the action runs on that object, not the earlier one",
  "a click does not move the element it chooses, even with a pixel of wobble",
  "a real drag still moves it, and the same click moves it without the threshold",
  "choosing a text leaves its box alone — a wide box is somebody's intention",
  "the menu offers to fit the box only when it is wider than its words",
  "and it stops offering once the box already fits, or while typing",
  "asked to fit, the box comes in to its words and the words do not move",
  "and nothing is cropped — no re-wrap, same height, descenders inside",
  "it stays editable, refuses mid-edit, and survives turning and scaling",
  "clicking the empty part of a text chooses what is underneath",
] as const;
type Run = FrameOf<typeof checks>;

const text = (id: string, own: ElementRecord) => ({ id, zunElementType: "text", fontFamily: "Arial", perPixelTargetFind: false, ...own, type: "textbox" });
const block = (id: string, left: number, fill: string) => ({ type: "rect", id, zunElementType: "shape", left, top: 30, width: 100, height: 80, strokeWidth: 0, fill });
const ELEMENTS: ElementRecord[] = [
  block("first", 40, "#3399cc"),
  block("second", 260, "#cc3333"),
  text("wide", { type: "textbox", text: "Typography gjpqy\nsecond line", left: 40, top: 140, width: 620, fontSize: 40, textAlign: "center", fill: "#222222" }),
  text("underneath", { type: "textbox", text: "UNDERNEATH THE OTHER ONE", left: 40, top: 300, width: 600, fontSize: 40, fill: "#1155cc" }),
  text("short", { type: "textbox", text: "HI", left: 40, top: 290, width: 600, fontSize: 60, fill: "#cc2222" }),
];

export const board: Group = {
  checks,
  async prepare(frame) {
    await openOwnDesign(frame, { name: "Selftest board", width: 700, height: 500 }, { background: "#ffffff", elements: ELEMENTS });
  },
  async run(frame: Run) {
    await zooming(frame);
    await lettingGo(frame);
    await hand(frame);
    await menu(frame);
    await steadyClicks(frame);
    await fitting(frame);
    await throughText(frame);
  },
};

const selected = ({ scene }: Run) => scene(({ canvas, idOf }) => canvas().getActiveObjects().map(idOf).join());

async function zooming(frame: Run): Promise<void> {
  const { scene, check, win } = frame;
  const middle = await placeOf(frame, "wide");
  const read = () => scene(async ({ wait, tidy, find, canvas }) => {
    await wait(300);
    return { zoom: tidy(find(".pagebar .zoom .count")?.textContent), width: Math.round(canvas().upperCanvasEl.getBoundingClientRect().width) };
  });
  const readings = [await read()];
  for (const [deltaY, held] of [[-240, false], [-240, true], [600, true]] as const) {
    await win.input.wheel({ ...middle, deltaY, modifiers: held ? ["control"] : [] });
    readings.push(await read());
  }
  const [start, plain, closer, further] = readings;
  const isRight = plain!.zoom === start!.zoom && closer!.zoom !== start!.zoom && closer!.width > start!.width && further!.width < closer!.width;
  check("ctrl and the wheel zoom the board; a plain wheel does not", isRight, readings.map(({ zoom }) => zoom).join(" → "));
  await scene(({ buttons, tidy, wait }) => {
    buttons(".pagebar .zoom").find((button) => tidy(button.textContent) === "Fit")!.click();
    return wait(300);
  });
}

async function lettingGo(frame: Run): Promise<void> {
  const { scene, check } = frame;
  const kept: string[] = [];
  for (const part of ["wenu-inspector", "wenu-canvas .stage"]) {
    // A chosen shape may open its panel, which moves the board.
    const place = await scene(async ({ selectById, need }, part) => {
      await selectById("first");
      const { left, top } = need(part).getBoundingClientRect();
      return { x: left + 6, y: top + 6 };
    }, part);
    await mouse(frame, [place]);
    kept.push(await selected(frame));
  }
  check("clicking beside the page lets go of the selection; clicking a panel does not", kept[0] === "first" && kept[1] === "", JSON.stringify({ panel: kept[0], beside: kept[1] }));
}

async function hand(frame: Run): Promise<void> {
  const { scene, check } = frame;
  await scene(async ({ buttons, selectById, need, wait, until }) => {
    await selectById("first");
    for (let i = 0; i < 6; i += 1) buttons(".pagebar .zoom").find(({ title }) => title === "Zoom in")!.click();
    const stage = need("wenu-canvas .stage");
    await until(() => stage.scrollWidth > stage.clientWidth + 40, 300);
    stage.scrollTo(40, 40);
    document.dispatchEvent(new KeyboardEvent("keydown", { code: "Space", key: " ", bubbles: true, cancelable: true }));
    await wait(150);
  });
  const read = () => scene(({ need }) => {
    const stage = need("wenu-canvas .stage");
    return { hand: stage.classList.contains("hand"), at: [Math.round(stage.scrollLeft), Math.round(stage.scrollTop)] };
  });
  const held = await read();
  const middle = await scene(({ need }) => {
    const { left, top, width, height } = need("wenu-canvas .stage").getBoundingClientRect();
    return { x: left + width / 2, y: top + height / 2 };
  });
  await mouse(frame, [middle, { x: middle.x - 30, y: middle.y - 25 }]);
  const moved = await read();
  await scene(async ({ wait }) => {
    document.dispatchEvent(new KeyboardEvent("keyup", { code: "Space", key: " ", bubbles: true }));
    await wait(150);
  });
  const released = await read();
  const typing = await scene(async ({ find, pressKey, wait, need }) => {
    pressKey("Space", { key: " " }, find("wenu-inspector input")!);
    await wait(150);
    return need("wenu-canvas .stage").classList.contains("hand");
  });
  const by = [moved.at[0]! - held.at[0]!, moved.at[1]! - held.at[1]!];
  const keptSelection = (await selected(frame)) === "first";
  check("space turns the board into a hand, drag moves it, and the selection is kept",
    held.hand && by.join() === "30,25" && !released.hand && !typing && keptSelection, JSON.stringify({ hand: held.hand, by, released: !released.hand, keptSelection, typingSafe: !typing }));
  await scene(({ buttons, tidy, wait }) => {
    buttons(".pagebar .zoom").find((button) => tidy(button.textContent) === "Fit")!.click();
    return wait(300);
  });
}

/** Right-clicks at a point; the menus answer with the commands in turn. */
async function rightClick(frame: Run, at: Point, answer: ContextMenuCommand | null) {
  const { app } = frame;
  return answering(app, { forcedContextChoice: [answer], contextMenuStates: [] }, async () => {
    await mouse(frame, [at], "right");
    await inTime(() => app.seams.contextMenuStates.length > 0);
    await frame.scene(({ wait }) => wait(300));
    return app.seams.contextMenuStates[0];
  });
}

async function menu(frame: Run): Promise<void> {
  const { scene, check } = frame;
  const second = await placeOf(frame, "second");
  await scene(({ selectById }) => selectById("first"));
  const asked = await rightClick(frame, second, null);
  const chosen = await selected(frame);
  check("a right-click chooses what is under the pointer, not what was chosen before", chosen === "second" && asked?.hasSelection,
    `chosen first → right-clicked the other → now ${chosen}; the menu was told hasSelection=${asked?.hasSelection}`);

  await scene(({ selectById }) => selectById("first"));
  const before = await scene(({ count }) => count());
  await rightClick(frame, second, "duplicate");
  const copy = await scene(async ({ until, count, objects, undo }, before) => {
    await until(() => count() > before);
    const found = { added: count() - before, fill: objects().at(-1)!.fill };
    await undo();
    return found;
  }, before);
  check("and the action runs on that object, not the earlier one", copy.added === 1 && copy.fill === "#cc3333", `${copy.added} object(s) added, filled ${String(copy.fill)}`);
}

async function steadyClicks(frame: Run): Promise<void> {
  const { scene, check } = frame;
  const place = () => scene(({ byId }) => [byId("second")!.left, byId("second")!.top].map((side) => Math.round(side * 100) / 100));
  const wobble = async () => {
    const at = await placeOf(frame, "second");
    await mouse(frame, [at, { x: at.x + 2, y: at.y + 1 }]);
    return place();
  };
  const start = await place();
  const after = await wobble();
  check("a click does not move the element it chooses, even with a pixel of wobble", String(after) === String(start) && (await selected(frame)) === "second",
    `${JSON.stringify(start)} → ${JSON.stringify(after)}`);

  const at = await placeOf(frame, "second");
  await mouse(frame, [at, { x: at.x + 20, y: at.y + 15 }, { x: at.x + 40, y: at.y + 30 }]);
  const dragged = await place();
  // The object model's own step knows no threshold.
  await scene(({ canvas }) => void Object.assign(canvas(), { guarded: canvas()._transformObject, _transformObject: Object.getPrototypeOf(canvas())._transformObject }));
  const unguarded = await wobble();
  await scene(({ canvas }) => void Object.assign(canvas(), { _transformObject: (canvas() as unknown as { guarded: unknown }).guarded }));
  check("a real drag still moves it, and the same click moves it without the threshold", String(dragged) !== String(start) && String(unguarded) !== String(dragged),
    `dragged to ${JSON.stringify(dragged)}; unguarded, the wobble alone moved it to ${JSON.stringify(unguarded)}`);
}

async function fitting(frame: Run): Promise<void> {
  const { scene, check } = frame;
  const read = () => scene(({ byId, canvas }) => {
    const text = byId("wide") as model.Textbox;
    const { x, y } = text.getCenterPoint();
    const widest = Math.max(...text.textLines.map((_, index) => text.getLineWidth(index)));
    const drawn = text.toCanvasElement({ enableRetinaScaling: false });
    const { data } = drawn.getContext("2d")!.getImageData(0, 0, drawn.width, drawn.height);
    const isInk = (column: number, row: number) => data[(row * drawn.width + column) * 4 + 3]! > 8;
    const columns = Array.from({ length: drawn.width }, (_, i) => i);
    const rows = Array.from({ length: drawn.height }, (_, i) => i);
    const cropped = columns.some((i) => isInk(i, 0) || isInk(i, drawn.height - 1)) || rows.some((i) => isInk(0, i) || isInk(drawn.width - 1, i));
    return {
      width: Math.round(text.width), widest: Math.round(widest), height: Math.round(text.height), lines: text.textLines.length,
      centre: [x, y].map(Math.round), cropped, active: canvas().getActiveObject() === text,
    };
  });
  const before = await read();
  const onLetters = await placeOf(frame, "wide", 0, -16);
  await mouse(frame, [onLetters]);
  const chosen = await read();
  check("choosing a text leaves its box alone — a wide box is somebody's intention", chosen.active && chosen.width === before.width && chosen.lines === before.lines,
    `${before.width}px before, ${chosen.width}px after choosing it`);

  const offered = await rightClick(frame, onLetters, null);
  const unasked = await read();
  const asked = await fit(frame, onLetters, before.width);
  const fitted = await read();
  const again = await rightClick(frame, onLetters, null);
  const widened = await scene(({ byId }) => {
    const text = byId("wide") as model.Textbox;
    text.set({ width: text.width + 240 });
    text.enterEditing();
    return text.width;
  });
  const typing = await rightClick(frame, onLetters, "text:fit");
  const typed = await scene(({ byId }) => {
    const text = byId("wide") as model.Textbox;
    const found = { editable: text.isEditing, width: text.width };
    text.exitEditing();
    text.rotate(30);
    text.set({ scaleX: 1.4 });
    text.setCoords();
    return found;
  });
  // The same letters, turned with the text.
  await fit(frame, await placeOf(frame, "wide", 8, -13.9), widened);
  const turned = await scene(({ byId }) => {
    const { width, angle, scaleX } = byId("wide")!;
    return { width: Math.round(width), angle: Math.round(angle), scaleX };
  });
  check("the menu offers to fit the box only when it is wider than its words", offered?.canFitText && asked?.canFitText && unasked.width === before.width,
    `offered: ${offered?.canFitText}, still ${unasked.width}px until asked`);
  check("and it stops offering once the box already fits, or while typing", again?.canFitText === false && typing?.canFitText === false,
    `once it fits: ${again?.canFitText}; while typing: ${typing?.canFitText}`);
  const isFitted = fitted.width < before.width / 2 + 20 && fitted.width >= before.widest && fitted.width <= before.widest + 3;
  check("asked to fit, the box comes in to its words and the words do not move", isFitted && String(fitted.centre) === String(before.centre),
    `${before.width}px box around ${before.widest}px of letters → ${fitted.width}px; centre ${before.centre} → ${fitted.centre}`);
  check("and nothing is cropped — no re-wrap, same height, descenders inside", fitted.lines === before.lines && fitted.height === before.height && !fitted.cropped,
    `${fitted.lines} line(s) either way, height ${fitted.height}`);
  check("it stays editable, refuses mid-edit, and survives turning and scaling",
    typed.editable && typed.width === widened && turned.angle === 30 && turned.scaleX === 1.4 && Math.abs(turned.width - fitted.width) <= 1,
    `asked while typing, the box stayed ${Math.round(typed.width)}px wide; turned ${turned.angle}°, scaled ${turned.scaleX}×, it came in to ${turned.width}px`);
}

/** Asks the menu to fit the text's box, and waits until it is narrower than `width`. */
async function fit(frame: Run, at: Point, width: number) {
  const asked = await rightClick(frame, at, "text:fit");
  await frame.scene(({ until, byId }, width) => until(() => byId("wide")!.width < width - 1), width);
  return asked;
}

async function throughText(frame: Run): Promise<void> {
  const { scene, check } = frame;
  const picks: string[] = [];
  for (const [dx, dy] of [[60, 0], [-280, 0]] as const) {
    await scene(({ select }) => select());
    await mouse(frame, [await placeOf(frame, "short", dx, dy)]);
    picks.push(await selected(frame));
  }
  check("clicking the empty part of a text chooses what is underneath", picks.join() === "underneath,short", JSON.stringify({ emptyArea: picks[0], onItsLetters: picks[1] }));
}
