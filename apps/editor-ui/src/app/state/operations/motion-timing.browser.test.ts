import { afterEach, expect, it } from "vitest";
import { openDesign, shape, words } from "../testing";

let open: Awaited<ReturnType<typeof openDesign>>;
afterEach(() => open.close());

const draw = async (...elements: ReturnType<typeof shape>[]) => (open = await openDesign([{ elements, effect: "effect1", time: 3 }]));

it("a timing is kept as it can be played, and goes without a trace", async () => {
  const { bridge, object } = await draw(shape("a"));
  bridge.selectLayer("a");
  bridge.setTiming({ startTime: -1, duration: 0, easing: "", splitText: true });
  const kept = { startTime: 0, duration: 0.1, easing: "power1.out", splitText: true };
  expect([object("a").zunAnimationOption, bridge.selection()!.motion.timing]).toEqual([kept, kept]);
  bridge.setTiming(null);
  bridge.setAnimation("none");
  bridge.setAnimation(null);
  expect(JSON.stringify(object("a"))).not.toMatch(/zunAnimation(Option|Type)/);
  await bridge.undo();
  expect(object("a").zunAnimationType).toBe("none");
});

it("the page's effect times the selected element as if it had no timing of its own", async () => {
  const { bridge } = await draw(shape("a"), shape("b"), shape("c"));
  const timingOf = (id: string, effect: string | null = "effect1") => {
    bridge.selectLayer(id);
    return bridge.automaticTiming(effect, 3);
  };
  expect(timingOf("c")).toEqual({ startTime: 1, duration: 0.5, easing: "bounce.out", splitText: false });
  bridge.selectLayer("a");
  bridge.setTiming({ startTime: 1.5, duration: 0.6, easing: "none", splitText: false });
  expect([timingOf("a")!.startTime, timingOf("c")!.startTime]).toEqual([0, 2.5]);
  expect([timingOf("a", null), timingOf("a", "effect9")]).toEqual([null, null]);
});

it("nothing that comes with another element, stays still or is one of several has a time", async () => {
  const { bridge, canvas } = await draw(
    shape("masked", { clipPath: { type: "rect", id: "mask", width: 10, height: 10 } }), shape("still", { zunAnimationType: "none" }), words("copy", "a", { zunFlowObjectId: "leader" }),
  );
  for (const { id } of canvas.getObjects()) {
    bridge.selectLayer(id!);
    expect(bridge.automaticTiming("effect1", 3), id).toBeNull();
  }
  bridge.selectAll();
  expect(bridge.automaticTiming("effect1", 3)).toBeNull();
});

it("a photo in a shape is timed where it is clicked: both come together", async () => {
  const { bridge, object } = await draw(shape("circle"), shape("photo", { zunElementType: "image", clipPath: { type: "rect", id: "circle", width: 10, height: 10 } }));
  const timing = { startTime: 1.5, duration: 0.8, easing: "none", splitText: false };
  bridge.selectLayer("photo");
  expect(bridge.automaticTiming("effect1", 3)).toMatchObject({ startTime: 0, duration: 0.5 });
  bridge.setAnimation("pop");
  bridge.setTiming(timing);
  expect(object("circle")).toMatchObject({ zunAnimationType: "pop", zunAnimationOption: timing });
  expect(bridge.selection()!.motion).toEqual({ type: "pop", textAnimations: false, timing });
});
