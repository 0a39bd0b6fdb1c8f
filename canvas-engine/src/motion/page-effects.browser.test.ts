import { expect, it } from "vitest";
import type { Look, Rest, Scene } from "./element-animation";
import { ElementAnimationFactory } from "./animations";
import { getEasingConfig } from "./element-animation";
import { type AnimationItem, EffectFactory, type TimedElement, type TimedPage } from "./page-effects";

const page = { width: 1000, height: 1000 };
const photo = { zunElementType: "image", zunMineType: "image/png" };
const clip = { zunElementType: "image", zunMineType: "video/mp4" };
const text = { zunElementType: "text" };
const shape = { zunElementType: "shape" };
const timed = (startTime: number, duration: number, more = {}) => ({ zunAnimationOption: { startTime, duration, ...more } });

const at = (look: Partial<Rest>): Rest => ({
  left: 100, top: 200, angle: 0, scaleX: 1, scaleY: 1, opacity: 1, width: 300, height: 50, box: { width: 300, height: 50 }, center: { x: 250, y: 225 }, ...look,
});
const sceneOf = (element: Rest, more: Partial<Scene> = {}): Scene => ({ element, target: element, index: 0, count: 1, page, span: 0.5, ease: "power1.out", ...more });

const play = (effect: string, elements: TimedElement[], more: Partial<TimedPage> = {}) => EffectFactory.getEffect(effect).getItemsAnimationsWithEffect(elements, { ...page, ...more });
const times = (items: AnimationItem[]) => items.map(({ startTime, endTime }) => [startTime, endTime]);
const startOf = ({ animation, element }: AnimationItem): Partial<Look> => animation.moves(sceneOf(at({ top: element.top ?? 200 })))[0].from;

it.each<[string, TimedElement[], Partial<TimedPage>, number[][]]>([
  ["one after another", [photo, text, shape], { start: 6 }, [[6, 6.5], [6.5, 7], [7, 7.5]]],
  ["after one with a timing of its own", [photo, { ...text, ...timed(2, 1) }, shape], { start: 6 }, [[6, 6.5], [8, 9], [9, 9.5]]],
  ["beside one that has entered by then", [photo, { ...text, ...timed(0, 0.2) }, shape], { start: 6 }, [[6, 6.5], [6, 6.2], [6.5, 7]]],
  ["and a clip takes its time without moving", [photo, clip, photo], {}, [[0, 0.5], [1, 1.5]]],
  ["but what is masked, still or following takes none", [{ ...photo, clipPath: {} }, { ...text, ...timed(4, 1), zunAnimationType: "none" }, { ...text, zunFlowObjectId: "a" }, shape], {}, [[0, 0.5]]],
  ["as does a text that follows “__None__”", [{ ...text, zunFlowObjectId: "__None__" }, shape], {}, [[0, 0.5], [0.5, 1]]],
  ["in time to be seen before the page ends", Array.from({ length: 4 }, () => shape), { start: 3, seconds: 1 }, [[3, 3.5], [3.5, 4], [3.5, 4], [3.5, 4]]],
  ["the sooner if they come by their letters", [shape, { ...text, zunAnimationType: "typewriter" }, { ...text, zunAnimationType: "rise" }], { start: 3, seconds: 1 }, [[3, 3.5], [3, 3.5], [3.5, 4]]],
  ["whatever a broken timing says", [{ ...shape, ...timed(3, 0) }, shape], {}, [[0, 0.5], [0.5, 1]]],
])("elements enter %s", (_, elements, more, expected) => {
  expect(times(play("effect1", elements, more))).toEqual(expected);
});

it.each<[string, TimedElement[], object[]]>([
  ["effect1", [photo, { ...text, top: 300 }, { ...text, top: 100, zunAnimationType: "none" }], [{ opacity: 0 }, { top: 200 }]],
  ["effect1", [{ ...text, top: 100 }, { ...text, top: 100 }, shape], [{ top: 0 }, { top: -50 }, { opacity: 0 }]],
  ["effect2", [photo, text, { ...shape, isPhoto: true }], [{ top: 1050 }, { top: -50 }, { top: 1050 }]],
  ["effect3", [{ ...text, zunFlowObjectId: "a" }, text, text], [{ left: 1300 }, { left: -300 }]],
  ["effect4", [{ ...photo, top: 500 }, { ...photo, top: 501 }], [{ top: -50 }, { top: 1050 }]],
])("%s lets %j come from %j", (effect, elements, expected) => {
  expect(play(effect, elements).map(startOf)).toEqual(expected);
});

it("an element's own animation brings its easing, unless its timing has another", () => {
  const rising = { ...photo, zunAnimationType: "drift" };
  const items = play("effect2", [rising, { ...rising, ...timed(0, 1, { easing: "none", splitText: true }) }, { ...rising, ...timed(0, 1, { easing: "" }) }, { ...text, ...timed(0, 1, { easing: "none" }) }]);
  expect(items.map(({ ease, splitText }) => [ease, splitText])).toEqual([["back.out", false], ["none", true], ["power1.out", false], ["bounce.out", false]]);
});

it("what it doesn't know it refuses", () => {
  expect(() => EffectFactory.getEffect("")).toThrow("This effect type is unsupported");
  for (const type of ["Rise", "none", "toString"]) expect(() => ElementAnimationFactory.getElementAnimation(type)).toThrow("This element animation type is unsupported");
});

it.each([
  ["back.out", "back.out(9)"],
  ["back.out(9)", "back.out(9)"],
  ["back.out(4)", "back.out(4)(9)"],
  ["elastic.out", "elastic.out(1, 0.3)"],
  ["slow", "slow(0.5, 0.7, false)"],
  ["steps", "steps(3)"],
  ["steps(1)", "steps(1)"],
  ["power1.out", "power1.out"],
  ["", ""],
])("the easing %j is whole as %j", (name, whole) => {
  expect(getEasingConfig(name)).toBe(whole);
});

it("animations measure what they move", () => {
  const moves = (type: string, scene: Scene) => ElementAnimationFactory.getElementAnimation(type).moves(scene);
  const faint = sceneOf(at({ opacity: 0.4 }));
  expect(moves("rise", faint)[0].from).toEqual({ top: 250, opacity: 0 });
  expect(moves("stomp", sceneOf(at({ width: 100, height: 100, scaleX: 3 }), { page: { width: 1000, height: 500 } }))[0].from).toEqual({ scaleX: 10, scaleY: 10 });
  expect(moves("stomp", sceneOf(at({ width: 100, height: 0 })))[0].from, "a line").toEqual({ scaleX: 10, scaleY: 10 });
  const cycled = [0, 1, 2, 3].map((index) => moves("cycle", sceneOf(at({ top: 100 }), { index, count: 4 }))[0].from.top!.toFixed(2));
  expect(cycled).toEqual(["-100.00", "135.65", "287.29", "-2.42"]);
  expect(moves("shift", sceneOf(at({}), { index: 3, count: 4 }))[0].delay).toBe(0);

  const centred = sceneOf(at({ center: { x: 505, y: 495 } }), { ease: "steps(3)" });
  expect(moves("scrapbook", centred).map(({ ease }) => ease)).toEqual(["steps(1)", "steps(1)"]);
  const below = sceneOf(at({ center: { x: 500, y: 900 } }), { ease: "steps(3)" });
  expect(moves("scrapbook", below)).toMatchObject([{ from: { left: -300, top: 1000, angle: 30 } }, { ease: "steps(1)" }]);
});
