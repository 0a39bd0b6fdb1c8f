import type { DesignPage } from "@wenucraft/design-format";
import { afterEach, beforeAll, describe, expect, it, vi } from "vitest";
import { watchSurfaces } from "../lib/testing";
import type { ElementRecord } from "../model";
import { registerHooks } from "../page/install";
import { CanvasMedia } from "./canvas-media";
import type { Clip } from "./clips";
import { play } from "./play";

beforeAll(registerHooks);

let media: CanvasMedia;
afterEach(() => media.close());

const SIDE = 100;
const box = (left: number, fill: string, more: Partial<ElementRecord> = {}): ElementRecord => ({
  type: "rect", id: fill, left, top: 40, width: 20, height: 20, strokeWidth: 0, fill, zunElementType: "shape", ...more,
});
const still = { zunAnimationType: "none" };
const page = (elements: ElementRecord[], more: Partial<DesignPage> = {}): DesignPage => ({ page_num: 1, elements, background: "#ffffff", effect: "effect1", time: 2, ...more });
const timed = (type: string, startTime = 0, duration = 1, more = {}) => ({ zunAnimationType: type, zunAnimationOption: { startTime, duration, easing: "none", ...more } });

const open = async (pages: DesignPage[], options = {}) => (media = await CanvasMedia.open(document.createElement("canvas"), { pages, canvas_width: SIDE, canvas_height: SIDE }, options));

const colorAt = (x: number, y = 50) => {
  const [r, g, b] = media.stage.getContext().getImageData(x, y, 1, 1).data;
  return `#${[r, g, b].map((value) => value.toString(16).padStart(2, "0")).join("")}`;
};
const seen = (second: number, ...xs: number[]) => {
  media.draw(second);
  return xs.map((x) => colorAt(x));
};

describe("a film shows what its pages show", () => {
  it("each in its time; the last one stays, and what is on all pages lies over the others' colours", async () => {
    await open([
      page([box(0, "#ff0000", still), box(20, "#00ff00", { ...still, zunShowOnAllPages: true }), box(40, "#0000ff", { ...still, visible: false })]),
      page([box(0, "#ffff00", still)], { background: null, time: 1 }),
      page([box(60, "#00ffff")], { background: "#222222", effect: undefined }),
    ]);
    expect(media.seconds).toBe(5);
    expect(seen(0, 10, 30, 50)).toEqual(["#ff0000", "#00ff00", "#ffffff"]);
    expect(seen(1.999, 10)).toEqual(["#ff0000"]);
    expect(seen(2, 10, 30, 50)).toEqual(["#ffff00", "#00ff00", "#ffffff"]);
    expect(seen(3, 10, 30, 70)).toEqual(["#222222", "#00ff00", "#00ffff"]);
    expect(seen(Infinity, 10, 30, 70)).toEqual(["#222222", "#00ff00", "#00ffff"]);
    expect(seen(0, 10, 70)).toEqual(["#ff0000", "#ffffff"]);
  });

  it.each([
    ["a page's colour", page([], { background: "#3f1d3b" })],
    ["a shape that covers the page", page([box(0, "#3f1d3b", { ...still, top: 0, width: SIDE, height: SIDE })])],
  ])("%s reaches to the last pixel, whatever the film's size", async (_name, shown) => {
    await open([shown], { size: { width: 67, height: 91 } });
    media.draw(0);
    expect([colorAt(0, 0), colorAt(66, 90)]).toEqual(["#3f1d3b", "#3f1d3b"]);
  });

  it("the paper shows where something cuts out, also from within a group, and through a pale page", async () => {
    const hole = (left: number, more = {}) => box(left, "#000000", { ...still, globalCompositeOperation: "destination-out", ...more });
    // Since its member casts a shadow, the group has no bitmap that the hole could stay in.
    const member = hole(-10, { top: -10, shadow: { color: "#ff0000", blur: 0, offsetX: 0, offsetY: 9 } });
    const group = { ...box(40, "", still), type: "group", zunElementType: "group", objects: [member] };
    await open([page([hole(0)], { background: "#00ff00" }), page([group], { background: "#00ff00" }), page([], { background: "rgba(0, 0, 255, 0.2)" })]);
    expect([seen(0, 10, 50), seen(2, 10, 50), seen(4, 10)]).toEqual([["#ffffff", "#00ff00"], ["#00ff00", "#ffffff"], ["#ccccff"]]);
  });

  it("what blends is seen on a page without a colour, too", async () => {
    await open([page([box(0, "#00ff00", { ...still, globalCompositeOperation: "screen" })], { background: null })]);
    expect(seen(0, 10, 50)).toEqual(["#00ff00", "#ffffff"]);
  });

  it("elements without an id, and two with the same one, move as well", async () => {
    await open([page([box(0, "#ff0000", { id: undefined }), box(20, "#00ff00", { id: "a" }), box(40, "#0000ff", { id: "a" })])]);
    expect(seen(0.6, 10, 30, 50).map((color) => color !== "#ffffff")).toEqual([true, true, false]);
    expect(seen(1.6, 10, 30, 50)).toEqual(["#ff0000", "#00ff00", "#0000ff"]);
  });

  it.each<[string, object]>([
    ["a line with a lost coordinate", { type: "textPath", text: "Tea", path: { type: "path", path: [["M", null, 0], ["L", 50, 0]] } }],
    ["a font that is none", { type: "textbox", text: "Tea", fontFamily: { name: "Arial" } }],
    ["a dash pattern that is none", { stroke: "#000000", strokeWidth: 2, strokeDashArray: "dashed" }],
  ])("%s keeps no film from playing", async (_, damage) => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    await open([page([box(0, "#ff0000", { ...damage, ...timed("typewriter") }), box(40, "#0000ff", still)])]);
    expect([0, 0.5, 1.9].map((second) => seen(second, 50)[0])).toEqual(["#0000ff", "#0000ff", "#0000ff"]);
  });

  it("a mask takes all its pictures along, and they go back to their places", async () => {
    const mask = (more = {}) => box(40, "#ffffff", { id: "mask", ...more });
    const picture = (fill: string, top: number) => box(30, fill, { ...still, top, width: 40, height: 10, clipPath: { ...mask(), absolutePositioned: true } });
    const pages = (more = {}) => [page([]), page([mask(more), picture("#ff0000", 40), picture("#0000ff", 50)])];
    await open(pages(timed("rise", 0.5)));
    expect(seen(2.4, 50)).toEqual(["#ffffff"]);
    media.draw(3);
    // Half the way up, and so half there.
    expect([colorAt(50, 52), colorAt(50, 62), colorAt(50, 45), colorAt(35, 55)]).toEqual(["#ff3f3f", "#3f3fff", "#ffffff", "#ffffff"]);
    media.draw(3.9);
    expect([colorAt(50, 45), colorAt(50, 55), colorAt(35, 45)]).toEqual(["#ff0000", "#0000ff", "#ffffff"]);
    for (const more of [still, { visible: false }]) {
      await media.close();
      await open(pages(more));
      media.draw(2);
      expect([colorAt(50, 45), colorAt(50, 55)]).toEqual(["#ff0000", "#0000ff"]);
    }
  });

  it("a grouped photo stays in its shape while the group enters", async () => {
    const photo = box(-10, "#ff0000", { top: -10, clipPath: { ...box(40, "#0000ff"), absolutePositioned: true } });
    await open([page([{ ...box(40, "", timed("tumble")), type: "group", zunElementType: "group", objects: [box(-10, "#0000ff", { top: -10 }), photo] }])]);
    media.draw(0.5);
    const colours = new Uint32Array(media.stage.getContext().getImageData(0, 0, SIDE, SIDE).data.buffer);
    expect(colours.filter((colour) => colour === 0xff0000ff).length).toBeGreaterThan(100);
    expect(colours.filter((colour) => colour === 0xffff0000)).toHaveLength(0);
  });

  it.each<[string, ElementRecord[]]>([
    ["a photo and the shape that it fills", [box(40, "#0000ff", timed("fade")), box(40, "#ff0000", { clipPath: { ...box(40, "#0000ff"), absolutePositioned: true } })]],
    ["a card and its shadow", [box(40, "#ff0000", { ...timed("fade"), shadow: { color: "#000000", blur: 0, offsetX: 5, offsetY: 0 } })]],
    ["a card and its further outlines", [box(40, "#ff0000", { ...timed("fade"), zunStyles: { strokeLayers: [{ color: "#000000", width: 20 }] } })]],
    ["the tiles of a pattern and their shadows", [{ ...box(0, "#ff0000", timed("fade")), type: "textboxPattern", text: "", backgroundColor: "#ff0000", shadow: { color: "#000000", blur: 0, offsetX: 5, offsetY: 0 } }]],
    ["a group of a card, its shadow and what lies on it", [{ ...box(40, "", timed("fade")), type: "group", zunElementType: "group", objects: [box(-10, "#0000ff", { top: -10, shadow: { color: "#000000", blur: 0, offsetX: 5, offsetY: 0 } }), box(-10, "#ff0000", { top: -10 })] }]],
  ])("%s fade in as one picture", async (_name, elements) => {
    await open([page(elements)]);
    expect([0.5, 1.5, 0.5].flatMap((second) => seen(second, 50))).toEqual(["#ff7e7e", "#ff0000", "#ff7e7e"]);
  });

  it("texts that follow another come with it", async () => {
    const text = (left: number, more: Partial<ElementRecord>) => ({ ...box(left, "#000000"), type: "textbox", text: "█", fontSize: 20, fontFamily: "monospace", zunElementType: "text", ...more });
    await open([page([text(0, { id: "a", ...timed("fade", 1, 0.5) }), text(30, { id: "b", zunFlowObjectId: "a" }), text(60, { id: "c", zunFlowObjectId: "b" }), text(80, { id: "d", zunFlowObjectId: "gone" })])]);
    expect(seen(0.9, 5, 35, 65, 85)).toEqual(["#ffffff", "#ffffff", "#ffffff", "#000000"]);
    expect(seen(1.6, 5, 35, 65)).toEqual(["#000000", "#000000", "#000000"]);
  });
});

describe("animations", () => {
  it.each(["rise", "fade", "pan", "tumble", "breathe", "drift", "stomp", "baseline", "pop", "neon", "tectonic", "scrapbook", "typewriter", "ascend", "bounce", "burst", "shift", "skate", "fly", "cycle", "block", "roll"])(
    "%s moves, and ends where the page has it",
    async (type) => {
      const text = { type: "textbox", id: "a", left: 10, top: 20, width: 80, fontSize: 20, fontFamily: "monospace", text: "ab cd\nef", fill: "#000000", zunElementType: "text" };
      const pictureAt = (second: number) => {
        media.draw(second);
        return media.stage.getElement().toDataURL();
      };
      await open([page([{ ...text, ...still }], { time: 9 })]);
      const end = pictureAt(8);
      await media.close();
      await open([page([{ ...text, ...timed(type, 0.5) }], { time: 9 })]);
      const pictures = [0.4, 0.7, 0.9, 1.2, 1.45].map(pictureAt);
      expect(new Set(pictures).size).toBeGreaterThan(2);
      expect(pictures.slice(0, 2)).not.toContain(end);
      expect(pictureAt(8)).toBe(end);
      expect(pictureAt(0.4)).toBe(pictures[0]);
      expect(pictureAt(Infinity)).toBe(end);
    },
  );

  it("an element's own letters move one by one only if its timing says so", async () => {
    const words = { type: "textbox", id: "a", left: 0, top: 40, width: 90, fontSize: 20, fontFamily: "monospace", text: "█ █", fill: "#000000", zunElementType: "text" };
    const heights = async (type: string, splitText: boolean) => {
      await open([page([{ ...words, ...timed(type, 0, 1, { splitText }) }])]);
      media.draw(0.5);
      const [first, last] = [5, 30].map((x) => colorAt(x));
      await media.close();
      return first === last;
    };
    expect([await heights("typewriter", false), await heights("fade", false)]).toEqual([false, true]);
    await open([page([])]);
  });

  it("letters that grow stay in the middle of their outlines", async () => {
    const text = { type: "textbox", id: "a", left: 20, top: 60, width: 60, fontSize: 40, fontFamily: "monospace", text: "█", fill: "#ffff00", stroke: "#ff0000", strokeWidth: 8, paintFirst: "stroke", zunElementType: "text" };
    await open([page([{ ...text, zunStyles: { strokeLayers: [{ color: "#0000ff", width: 24 }] }, ...timed("bounce") }])]);
    media.draw(0.5);
    const row = Array.from({ length: SIDE }, (_, x) => colorAt(x));
    const middles = ["#ffff00", "#ff0000", "#0000ff"].map((color) => (row.indexOf(color) + row.lastIndexOf(color)) / 2);
    expect(row).toContain("#ffff00");
    expect(Math.max(...middles) - Math.min(...middles)).toBeLessThanOrEqual(1);
  });

  it("letters that enter one by one stand on the whole ground of their text", async () => {
    const text = { type: "textbox", id: "a", left: 0, top: 40, width: 90, fontSize: 20, fontFamily: "monospace", text: "abc", backgroundColor: "#ffff00", zunElementType: "text" };
    await open([page([{ ...text, ...timed("typewriter", 0.5) }])]);
    expect([seen(0.4, 80), seen(0.6, 80), seen(3, 80)]).toEqual([["#ffffff"], ["#ffff00"], ["#ffff00"]]);
  });
});

describe("clips and animated pictures", () => {
  const clip = { type: "image", id: "clip", left: 0, top: 0, width: 100, height: 100, strokeWidth: 0, src: "", videoSrc: "clip.mp4", zunMineType: "video/mp4", zunElementType: "image" };

  const frames = (width: number) => `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="20"><path d="M0 0h20v20h-20z" fill="red"/><path d="M20 0h20v20h-20z" fill="lime"/></svg>`)}`;
  const gif = { ...clip, id: "gif", width: 20, height: 20, src: frames(20), spriteSrc: frames(40), videoSrc: undefined, zunMineType: "image/gif", zunFrameTime: 100 };

  /** A clip that gets redder by the second. */
  function counting() {
    const source = document.createElement("canvas");
    Object.assign(source, { width: 100, height: 100 });
    const shown: (number | "stop")[] = [];
    const clip: Clip = {
      source,
      showAt(seconds) {
        shown.push(seconds);
        const ctx = source.getContext("2d")!;
        ctx.fillStyle = `rgb(${Math.round(seconds * 100)}, 0, 0)`;
        ctx.fillRect(0, 0, 100, 100);
      },
      stop: () => void shown.push("stop"),
    };
    return { clip, shown };
  }

  it("play from their page's start, each by itself, adjustments included", async () => {
    const clips = [counting(), counting()];
    const opened = [...clips];
    const inverted = { ...clip, filters: [{ type: "Invert", invert: true }] };
    await open([page([clip]), page([inverted])], { openClip: async () => opened.shift()!.clip });
    for (const [second, expected] of [[0, "#000000"], [1, "#640000"], [2, "#ffffff"], [3, "#9bffff"], [3.5, "#69ffff"]] as const) {
      await media.bringClipsTo(second);
      expect(seen(second, 50)).toEqual([expected]);
    }
    expect(clips.map(({ shown }) => shown)).toEqual([[0, 1, "stop"], [0, 1, 1.5]]);
  });

  it("play inside a group too, and don't begin again in the end", async () => {
    const members = [{ ...clip, left: -50, top: -50 }, { ...gif, left: 30, top: -10 }];
    const group = { type: "group", id: "group", left: 0, top: 0, width: 100, height: 100, strokeWidth: 0, zunElementType: "group", objects: members };
    await open([page([]), page([group])], { openClip: async () => counting().clip });
    for (const [second, expected] of [[2, ["#000000", "#ff0000"]], [2.3, ["#1e0000", "#00ff00"]]] as const) {
      await media.bringClipsTo(second);
      expect(seen(second, 10, 90)).toEqual(expected);
    }
    media.rest();
    expect(colorAt(90)).toBe("#00ff00");
  });

  it("are there again after a graphics driver has restarted, though nothing plays", async () => {
    const restart = watchSurfaces();
    await open([page([{ ...gif, ...still }])]);
    media.draw(0.1);
    expect(colorAt(10, 10)).toBe("#00ff00");
    restart();
    await vi.waitFor(() => expect(colorAt(10, 10)).toBe("#00ff00"));
    vi.restoreAllMocks();
  });
});

describe("playing", () => {
  const silence = () => Object.assign(new Audio(), { play: vi.fn(() => Promise.resolve()), pause: vi.fn() });

  it("ends once, with the last page in view and the music off", async () => {
    await open([page([box(0, "#ff0000")], { time: 0.1 }), page([box(0, "#00ff00")], { time: 0.1 })]);
    const music = silence();
    const done = vi.fn();
    play(media, music, done);
    await vi.waitFor(() => expect(done).toHaveBeenCalled());
    expect([colorAt(10), music.play.mock.calls.length, music.pause.mock.calls.length]).toEqual(["#00ff00", 1, 1]);
    await new Promise((goOn) => setTimeout(goOn, 100));
    expect(done).toHaveBeenCalledTimes(1);
  });

  it("begins with the music, and waits half a second for it at most", async () => {
    await open([page([box(0, "#ff0000")], { time: 5 })]);
    const frames = async () => {
      for (let i = 0; i < 3; i += 1) await new Promise(requestAnimationFrame);
      return draw.mock.calls.length > 0;
    };
    const draw = vi.spyOn(media, "draw");
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    try {
      const start = (begun: Promise<void>) => play(media, Object.assign(silence(), { play: () => begun }), () => {});
      let sound = () => {};
      const end = start(new Promise((begun) => (sound = begun)));
      expect(await frames()).toBe(false);
      sound();
      expect(await frames()).toBe(true);
      end();
      draw.mockClear();
      const endSilent = start(new Promise(() => {}));
      expect(await frames()).toBe(false);
      vi.advanceTimersByTime(500);
      expect(await frames()).toBe(true);
      endSilent();
    } finally {
      vi.useRealTimers();
      draw.mockRestore();
    }
  });

  it("cut short, it falls silent and calls nobody", async () => {
    await open([page([box(0, "#ff0000")], { time: 0.1 })]);
    const music = silence();
    const done = vi.fn();
    play(media, music, done)();
    expect(music.pause).toHaveBeenCalled();
    await new Promise((goOn) => setTimeout(goOn, 200));
    expect(done).not.toHaveBeenCalled();
  });
});
