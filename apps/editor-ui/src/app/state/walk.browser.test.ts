/// <reference types="vite/client" />
import { CanvasHelper, model, type PageContent, withMembers } from "@wenucraft/canvas-engine";
import { expect, test } from "vitest";
import { isText } from "./editing/texts";
import { canBeMasked, canMask } from "./operations/pictures/masks";
import { difference, openDesign, picture, randomFrom, shape, words } from "./testing";

/** Another walk: VITE_SEED=7 npm test -- state/walk */
const given = import.meta.env["VITE_SEED"] as string | undefined;
/** Between them they walk into every fault that was found in this way. */
const SEEDS = [2, 4, 20, 66];
const STEPS = 30;

const SIZE = { width: 400, height: 300 };
const elements = [
  picture("photo"),
  shape("shape", { left: 120, top: 30, angle: 20 }),
  words("headline", "HEAD", { left: 180, top: 120, width: 120, fontSize: 40 }),
  words("line", "Words", { left: 40, top: 200, width: 90 }),
  picture("other photo", { left: 280, top: 200 }),
];

/** Faults lie where two operations meet that are right by themselves. */
test.each(given ? [Number(given)] : SEEDS)("whatever was done to a page, it is what its record says: seed %i", async (seed) => {
  const { bridge, canvas, store, draw, close } = await openDesign([{ elements, background: "#ffffff" }, {}], {}, SIZE);
  const random = randomFrom(seed);
  const any = <T>(list: T[]): T | undefined => list[Math.floor(random() * list.length)];
  const record = () => canvas.toJSON() as PageContent;
  const flips = () => record().objects.map(({ id, flipX, flipY }) => [id, flipX, flipY]);
  let first = JSON.stringify(record());
  const walked: string[] = [];
  const where = () => `seed ${seed}, step ${walked.length}: ${walked.join(", ")}`;

  function choose(objects: model.FabricObject[]): void {
    const before = flips();
    bridge.clearSelection();
    expect(flips(), `recorded when selected, ${where()}`).toEqual(before);
    if (objects.length > 0) canvas.setActiveObject(objects.length === 1 ? objects[0]! : new model.ActiveSelection(objects, { canvas }));
  }
  const one = (isWanted: (object: model.FabricObject) => boolean = () => true) => {
    const found = any(canvas.getObjects().filter(isWanted));
    choose(found ? [found] : []);
  };
  const several = () => choose(canvas.getObjects().filter(() => random() < 0.6));
  /** What is selected still, or anything else. */
  const chosen = () => void any([() => {}, one, several])!();

  async function turnTo(page: number): Promise<void> {
    store.replaceCurrentPage(bridge.serialisePage()!);
    store.goToPage(page);
    await draw();
    first = JSON.stringify(record());
  }

  const operations: Record<string, () => unknown> = {
    group: () => (several(), bridge.group()),
    "take apart": () => (one(({ type }) => type === "group"), bridge.ungroup()),
    mask: () => (one(canMask), bridge.maskImage(bridge.selection()?.id ?? "", any(canvas.getObjects().filter(canBeMasked))?.id ?? "")),
    repeat: () => (one(isText), bridge.setFollow({ leaderId: any(bridge.selection()?.follow?.leaders ?? [])?.id })),
    arch: () => (one(isText), bridge.setCurved(random() < 0.7)),
    "set on a line": () => (one(isText), bridge.setTextPath(random() < 0.7)),
    mirror: () => (chosen(), bridge.flip(random() < 0.5 ? "x" : "y")),
    duplicate: () => (chosen(), bridge.duplicate()),
    move: () => (chosen(), bridge.nudge(random() < 0.5 ? -30 : 20, random() < 0.5 ? -20 : 30)),
    turn: () => (chosen(), bridge.rotateBy(random() < 0.5 ? 30 : 90)),
    "turn the page": () => turnTo(1).then(() => turnTo(0)),
  };

  while (walked.length < STEPS) {
    walked.push(any(Object.keys(operations))!);
    await operations[walked.at(-1)!]!();

    const reopened = new model.StaticCanvas(undefined, { ...SIZE, enableRetinaScaling: false });
    await CanvasHelper.loadFromJSONWithVideos(reopened, record());
    expect(difference(canvas.toCanvasElement(), reopened.toCanvasElement()), `opened again, ${where()}`).toBeLessThan(64);
    await reopened.dispose();

    const all = withMembers(canvas.getObjects());
    expect(new Set(all.map(({ id }) => id)).size, `ids, ${where()}`).toBe(all.length);
    for (const { clipPath } of all) {
      const mask = clipPath && all.find(({ id }) => id === clipPath.id);
      if (mask) expect(apart(clipPath, mask), `cut where its mask stands, ${where()}`).toBeLessThan(0.01);
    }
  }

  while (bridge.canUndo()) await bridge.undo();
  expect(JSON.stringify(record()), `undone, ${where()}`).toBe(first);
  await close();
});

function apart(...objects: model.BaseFabricObject[]): number {
  const [first, second] = objects.map((object) => [...object.calcTransformMatrix(), object.width, object.height]);
  return Math.max(...first!.map((value, at) => Math.abs(value - second![at]!)));
}
