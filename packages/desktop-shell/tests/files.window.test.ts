/*
 * Checks that a page can use files behind an application's own scheme as if they were its own:
 * draw them and read them back, set text in them, fetch them whole or in part. The handler answers
 * from a map that is filled with pictures, a font, a film and random bytes before one visible and
 * one hidden window are opened. The tests send scripts as text into these shared windows and
 * compare what comes back. Several replace the body, so no test may count on what another left
 * there.
 */
import { execFileSync } from "node:child_process";
import { randomFillSync } from "node:crypto";
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { SchemeHandler, ShellWindow } from "../src";
import { type TestShell, testShell } from "./shell";

/**
 * Keyed by path with the leading slash. It is looked up at each request, so the shell can start
 * with its handler before the map is filled.
 */
const files = new Map<string, { type: string; bytes: Uint8Array }>();
/**
 * Range headers in the order they came, never emptied between tests. A player may add its own, so
 * look for one entry rather than compare the whole list.
 */
const ranges: string[] = [];

/** As a file server answers that lets players seek. */
const serve: SchemeHandler = ({ url, headers: { range } }) => {
  const file = files.get(new URL(url).pathname);
  if (!file) return { status: 404, headers: {} };
  const { type, bytes } = file;
  const headers = { "content-type": type, "accept-ranges": "bytes", "access-control-allow-origin": "*" };
  // An open end as in bytes=5- matches with an empty "to" and runs to the last byte. A suffix such
  // as bytes=-5 does not match and gets the whole file.
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range ?? "") ?? [];
  // Still text at this point, so a range from "0" counts as a range; the number 0 would be taken
  // for none.
  if (!from) return { status: 200, headers: { ...headers, "content-length": String(bytes.length) }, body: bytes };
  ranges.push(range!);
  const [start, end] = [Number(from), to ? Number(to) : bytes.length - 1];
  // A range includes its end and subarray leaves it out: bytes=5-7 gives a length of 3 and
  // subarray(5, 8).
  return { status: 206, headers: { ...headers, "content-range": `bytes ${start}-${end}/${bytes.length}`, "content-length": String(end - start + 1) }, body: bytes.subarray(start, end + 1) };
};

let run: TestShell;
const windows: Record<string, ShellWindow> = {};
beforeAll(async () => {
  // The shell comes first because its own encoder makes the picture below.
  run = await testShell({ schemes: { app: serve } });
  // Opaque red on the left, half transparent blue on the right. The pixel read back later lies in
  // the left half, so it must be red.
  const png = await run.shell.images.encodePng({ width: 2, height: 1, rgba: Uint8Array.of(255, 0, 0, 255, 0, 0, 255, 128) });
  files.set("/red.png", { type: "image/png", bytes: png });
  // Drawn as an image, an SVG runs no script; the message to the parent would betray one that runs
  // as a document.
  files.set("/picture.svg", { type: "image/svg+xml", bytes: Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><script>parent.postMessage("ran", "*")</script><rect width="9" height="9" fill="red"/></svg>`) });
  const font = createRequire(import.meta.url).resolve("@fontsource/great-vibes/files/great-vibes-latin-400-normal.woff2");
  files.set("/font.woff2", { type: "font/woff2", bytes: readFileSync(font) });
  const film = join(run.folder, "film.webm");
  // Two seconds of red, then two of blue: second 1 falls in the red part and second 3 in the blue.
  // The ffmpeg program has to be installed.
  execFileSync("ffmpeg", ["-v", "error", "-f", "lavfi", "-i", "color=red:s=64x64:d=2[a];color=blue:s=64x64:d=2[b];[a][b]concat", "-c:v", "libvpx", film]);
  files.set("/film.webm", { type: "video/webm", bytes: readFileSync(film) });
  // Random bytes, so that a lost, repeated or misplaced slice does not look like its neighbour.
  files.set("/large.bin", { type: "application/octet-stream", bytes: randomFillSync(new Uint8Array(10_000_000)) });
  windows["visible"] = await run.open("<body>");
  windows["hidden"] = await run.open("<body>", { visible: false });
});
afterAll(() => run.end());

/** Draws what `load` answers and reads a pixel back, which a foreign picture would forbid. */
const pixel = (load: string) => `(async () => {
  const source = await (${load})();
  const brush = Object.assign(document.createElement("canvas"), { width: 9, height: 9 }).getContext("2d");
  brush.drawImage(source, 0, 0, 9, 9);
  return [...brush.getImageData(1, 4, 1, 1).data].map((part) => (part > 127 ? 1 : 0)).join("");
})()`;
const image = (set: string) => `async () => { const image = new Image(); ${set}; await image.decode(); return image; }`;
/**
 * Seeking waits for the first loaded frame. The small canvas starts transparent, so an alpha of 0
 * means that nothing was drawn yet and the loop tries again.
 */
const film = (time: number) => `() => new Promise((done) => {
  const film = document.createElement("video");
  // On a busy computer a place is reached before its picture can be drawn.
  film.onseeked = async () => {
    const brush = new OffscreenCanvas(1, 1).getContext("2d");
    while (!brush.getImageData(0, 0, 1, 1).data[3]) {
      await new Promise((soon) => setTimeout(soon, 20));
      brush.drawImage(film, 0, 0, 1, 1);
    }
    done(film);
  };
  film.src = "app://files/film.webm";
  film.onloadeddata = () => (film.currentTime = ${time});
})`;

// Each digit is one channel of red, green, blue and alpha, 1 if above 127: opaque red reads 1001
// and opaque blue 0011. The coarse limit leaves room for the colours that the film's compression
// shifts. A canvas tainted by a foreign picture would throw instead.
test.each(["visible", "hidden"])("a canvas may be read after an application's own files were drawn on it (%s)", async (name) => {
  const window = windows[name]!;
  expect(await window.evaluate(pixel(image(`image.src = "app://files/red.png"`)))).toBe("1001");
  // The query makes this another address than the one before, for the same file. It goes through
  // the attribute instead of the property, and in the mode that asks for cross-origin permission.
  expect(await window.evaluate(pixel(image(`image.crossOrigin = "anonymous"; image.setAttribute("src", "app://files/red.png?v=1")`)))).toBe("1001");
  expect(await window.evaluate(pixel(image(`image.src = "app://files/picture.svg"`)))).toBe("1001");
  expect(await window.evaluate(pixel(film(1)))).toBe("1001");
  expect(await window.evaluate(pixel(film(3)))).toBe("0011");

  // The first width is measured before the font is there, so it is that of monospace. Then the
  // same file comes in twice, through FontFace and through a style sheet. Reading a pixel at the
  // end throws if text in these fonts has tainted the canvas.
  const widths = await window.evaluate<number[]>(`(async () => {
    const brush = document.createElement("canvas").getContext("2d");
    const width = (font) => ((brush.font = "40px " + font), brush.fillText("Wenu", 0, 40), Math.round(brush.measureText("Wenu").width));
    const before = width("Vibes, monospace");
    document.fonts.add(await new FontFace("Vibes", "url(app://files/font.woff2)").load());
    document.body.innerHTML = "<style>@font-face { font-family: Styled; src: url('app://files/font.woff2') }</style>";
    await document.fonts.load("40px Styled");
    const after = [before, width("Vibes"), width("Styled")];
    brush.getImageData(0, 0, 1, 1);
    return after;
  })()`);
  expect(widths[1]).toBe(widths[2]);
  // Without this, two fonts that both failed to load would pass as equal.
  expect(widths[1]).not.toBe(widths[0]);
});

test("an address reads back as it was written", async () => {
  // Property, attribute, inline style, SVG reference and serialized markup are each read. The
  // markup names the scheme three times, once per element, and no http address shows through.
  expect(await windows["visible"]!.evaluate(`(() => {
    document.body.innerHTML = "<img src='app://files/red.png'><i style='background: url(app://files/red.png)'></i><svg><image href='app://files/red.png'/></svg>";
    const [image, styled, drawn] = document.body.querySelectorAll("img, i, image");
    return [image.src, image.getAttribute("src"), styled.getAttribute('style'), drawn.href.baseVal, document.body.innerHTML.match(/app:/g).length, document.body.innerHTML.includes("http")];
  })()`)).toEqual(["app://files/red.png", "app://files/red.png", "background: url(app://files/red.png)", "app://files/red.png", 3, false]);
});

test("a large file is fetched whole though it is read in slices", async () => {
  // The weight runs from 1 to 97 with the position, so bytes in the wrong order change the sum
  // too. The remainder keeps it far below the limit of exact integers. The function is also pasted
  // into the page as text, so it may use nothing from outside itself.
  const sum = (bytes: Uint8Array) => bytes.reduce((sum, byte, index) => (sum + byte * ((index % 97) + 1)) % 1_000_003, 0);
  const inPage = await windows["visible"]!.evaluate(`fetch("app://files/large.bin").then((answer) => answer.arrayBuffer()).then((buffer) => (${sum})(new Uint8Array(buffer)))`);
  expect(inPage).toBe(sum(files.get("/large.bin")!.bytes));
  const part = await windows["visible"]!.evaluate(`fetch("app://files/large.bin", { headers: { range: "bytes=5-7" } }).then(async (answer) => [answer.status, answer.url, new Uint8Array(await answer.arrayBuffer())])`);
  expect(part).toEqual([206, "app://files/large.bin", files.get("/large.bin")!.bytes.slice(5, 8)]);
  // Shows that the range reached the handler, and that the three bytes were not cut from a whole
  // answer.
  expect(ranges).toContain("bytes=5-7");
});

test("a stored file opened as a document runs no script", async () => {
  // The first call of done settles the promise: a script that ran would answer "ran" within the
  // 300 milliseconds after loading, before "shown" does.
  const ran = await windows["visible"]!.evaluate(`new Promise((done) => {
    addEventListener("message", ({ data }) => done(data));
    document.body.append(Object.assign(document.createElement("iframe"), { src: "app://files/picture.svg", onload: () => setTimeout(done, 300, "shown") }));
  })`);
  expect(ran).toBe("shown");
});

test("a picture is decoded to the pixels that were encoded", async () => {
  const { images } = run.shell;
  // Two opaque pixels, one fully transparent and one half transparent, so alpha has to survive as
  // well as colour.
  const rgba = Uint8Array.of(200, 100, 50, 255, 1, 2, 3, 255, 0, 0, 0, 0, 255, 0, 0, 128);
  expect(await images.decode(await images.encodePng({ width: 2, height: 2, rgba }))).toEqual({ width: 2, height: 2, rgba });
  expect(await images.decode(Buffer.from("no picture"))).toBeNull();
  // Right first bytes alone are not enough. Latin1 keeps \x89 as one byte, where UTF-8 would write
  // two.
  expect(await images.decode(Buffer.from("\x89PNG and then nothing", "latin1"))).toBeNull();
});
