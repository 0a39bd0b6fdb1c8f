import type { ElementAnimation, Look, Move, Rest, Scene } from "./element-animation";

type Start = (scene: Scene) => Partial<Look>;

const heightOf = ({ height, scaleY }: Rest) => height * scaleY;
const widthOf = ({ width, scaleX }: Rest) => width * scaleX;
const between = (least: number, most: number) => least + Math.random() * (most - least);

/** Letters begin one after another: the last one `seconds` after the first. */
const turnOf = ({ index, count }: Scene, seconds: number) => (count > 1 ? (index / (count - 1)) * seconds : 0);

const enter = (from: Start, more?: Partial<ElementAnimation>): ElementAnimation => ({
  defaultEase: "power1.out",
  moves: (scene) => [{ from: from(scene) }],
  ...more,
});

const spell = (from: Start, more?: Partial<ElementAnimation>): ElementAnimation => ({
  defaultEase: "power1.out",
  byLetters: true,
  moves: (scene) => [{ from: from(scene), delay: turnOf(scene, scene.span) }],
  ...more,
});

const MIDDLE = { anchor: ["center", "center"] } as const;
const halfSize: Start = ({ element }) => ({ scaleX: element.scaleX / 2, scaleY: element.scaleY / 2 });

/** Every animation by the name that designs store. The editor's lists offer all but "block" and "roll". */
const ANIMATIONS: Record<string, ElementAnimation> = {
  rise: enter(({ element }) => ({ top: element.top + heightOf(element), opacity: Math.max(0, element.opacity - 0.5) })),
  fade: enter(() => ({ opacity: 0 })),
  pan: enter(({ target }) => ({ left: target.left - 0.3 * target.box.width })),
  tumble: enter(({ target }) => ({ left: -target.box.width, angle: target.angle - 360 }), MIDDLE),
  breathe: enter(halfSize, MIDDLE),
  drift: enter(({ target }) => ({ left: target.left - target.box.width / 2 }), { defaultEase: "back.out" }),
  stomp: enter(({ element, page }) => {
    // A line has no height.
    const scale = Math.max(page.width / (element.width || page.width), page.height / (element.height || page.height));
    return { scaleX: scale, scaleY: scale };
  }, MIDDLE),
  baseline: enter(() => ({ scaleY: 0 }), { anchor: ["center", "bottom"] }),
  pop: enter(halfSize, { ...MIDDLE, defaultEase: "bounce.out" }),
  neon: enter(() => ({}), { moves: () => [{ from: { opacity: 0 }, repeat: 5 }] }),
  tectonic: enter(({ target }) => ({ left: target.left + target.box.width / 2 }), { defaultEase: "back.out" }),
  scrapbook: enter(() => ({}), { defaultEase: "steps", moves: stickOn }),

  typewriter: spell(() => ({ opacity: 0 })),
  ascend: spell(({ element, target }) => ({ top: target.top + heightOf(element) })),
  bounce: spell(({ element, target }) => ({ top: target.top - heightOf(element), scaleX: 0, scaleY: 0 }), { defaultEase: "bounce.out" }),
  burst: spell(() => ({ scaleX: 0, scaleY: 0 }), MIDDLE),
  shift: spell(() => ({}), {
    moves: (scene) => [{ from: { top: scene.target.top - heightOf(scene.element) }, delay: scene.span - turnOf(scene, scene.span) }],
  }),
  skate: spell(({ element }) => ({ angle: element.angle + 30, left: element.left + widthOf(element) })),
  fly: spell(
    ({ element: { left, top, angle, scaleX, scaleY, ...size } }) => {
      const [width, height] = [size.width * scaleX, size.height * scaleY];
      return {
        opacity: 0,
        left: between(left - width, left + 2 * width),
        top: between(top - height, top + height),
        angle: between(angle - 90, angle + 90),
        scaleX: scaleX / 5,
        scaleY: scaleY / 5,
      };
    },
    { defaultEase: "power2.out" },
  ),
  cycle: spell(() => ({}), {
    defaultEase: "back.out",
    moves: (scene) => {
      const { element, target, index, count, span } = scene;
      const from = { opacity: 0, left: target.left - 100, top: element.top - 200 * Math.cos((7 * index) / count) };
      return [{ from, delay: turnOf(scene, span), ease: "back.out(4)" }];
    },
  }),

  block: enter(() => ({}), {
    through: "bar",
    // Of the bar: it grows over the element's place, and shrinks off the element.
    moves: ({ span, element: { scaleX } }) => [
      { from: { scaleX: 0 }, seconds: span / 2 },
      { from: { scaleX }, to: { scaleX: 0 }, delay: span / 2, seconds: span / 2 },
    ],
  }),
  roll: spell(() => ({}), { through: "window", moves: rollIn }),
};

export const ElementAnimationFactory = {
  getElementAnimation(type: string): ElementAnimation {
    if (!Object.hasOwn(ANIMATIONS, type)) throw new Error("This element animation type is unsupported");
    return ANIMATIONS[type];
  },
};

/** Comes from the nearest corner and settles; what stands in the middle only wavers. */
function stickOn({ target, page, span, ease }: Scene): Move[] {
  const { left, top, angle, box, center } = target;
  const inOneStep = ease.includes("steps") ? "steps(1)" : ease;
  const isCentred = Math.abs(center.x - page.width / 2) <= 5 && Math.abs(center.y - page.height / 2) <= 5;
  const first: Move = isCentred
    ? {
        from: { left: left - 0.1 * box.width, top: top - 0.1 * box.height, angle: angle + 10 },
        to: { left: left + 0.1 * box.width, top: top + 0.1 * box.height, angle: angle - 10 },
        ease: inOneStep,
      }
    : {
        from: {
          left: center.x <= page.width / 2 ? -box.width : page.width,
          top: center.y <= page.height / 2 ? -box.height : page.height,
          angle: angle + 30,
        },
      };
  return [
    { ...first, seconds: span / 3 },
    { from: first.to ?? {}, delay: span / 2, seconds: span / 2, ease: inOneStep },
  ];
}

/** Each letter rolls past its place once, and stays the second time. */
function rollIn(scene: Scene): Move[] {
  const { element, target, span } = scene;
  const way = 1.5 * heightOf(element);
  const turn = turnOf(scene, span / 3);
  const from = { top: target.top - way };
  return [
    { from, to: { top: target.top + way }, delay: turn, seconds: span / 3 },
    { from, delay: turn + span / 3, seconds: span / 3 },
  ];
}
