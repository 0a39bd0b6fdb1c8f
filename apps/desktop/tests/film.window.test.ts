import { execFileSync, spawn } from "node:child_process";
import { readFileSync } from "node:fs";
import { cpus } from "node:os";
import { join } from "node:path";
import type { VideoExportResult, VideoProgress } from "@wenucraft/bridge";
import type { DesignDocument, ElementRecord } from "@wenucraft/design-format";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { resolveDesign } from "../src/page-form/resolve-design";
import { type RunningApp, startApp } from "./app";
import { documentOf, hashOf, label, packageOf } from "./designs";
import { openNew } from "./editor";

let run: RunningApp;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

const music = `data:audio/mp4;base64,${readFileSync(new URL("../fixtures/video/music.m4a", import.meta.url)).toString("base64")}`;

const text = (words: string) => ({ ...label(words), zunElementType: "text" });

test("a design plays with its music, again and again; closed midway it falls silent and leaves the board as it was", async () => {
  const { page } = await openNew(run, "Film", [[text("Ana")], [text("Ben")]], { video: true, music: { url: music } });
  const seen = await page(async ({ need, find, until, enter, canvas, wait }) => {
    const board = () => canvas().getElement().toDataURL() + JSON.stringify(canvas());
    const before = board();
    const tracks = new Set<HTMLMediaElement>();
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      tracks.add(this);
      return play.call(this);
    };
    const choose = (select: string, value: string) => {
      const field = need<HTMLSelectElement>(select);
      field.value = value;
      field.dispatchEvent(new Event("change", { bubbles: true }));
    };
    choose(".page-effect", "effect2");
    enter(need<HTMLInputElement>(".page-time"), "1", "change");
    need(".preview").click();
    const status = () => find("wenu-preview .status")?.textContent ?? "";
    await until(() => / s · /.test(status()));
    const ready = status();
    const pictures = async () => {
      const seen = new Set<string>();
      need("wenu-preview .play").click();
      await until(() => status() === "Playing…");
      await until(() => {
        seen.add(need<HTMLCanvasElement>("wenu-preview .lower-canvas").toDataURL());
        return need("wenu-preview .play").textContent!.includes("Replay");
      });
      return { count: seen.size, last: need<HTMLCanvasElement>("wenu-preview .lower-canvas").toDataURL() };
    };
    const shown = [await pictures(), await pictures()];
    const done = status();
    need("wenu-preview .play").click();
    await wait(200);
    const sounds = [...tracks].map(({ paused }) => paused);
    need("wenu-preview .close").click();
    await until(() => !find("wenu-preview"));
    return { ready, shown, done, sounds, silent: [...tracks].every(({ paused }) => paused), same: board() === before };
  });
  expect(seen).toMatchObject({ ready: "4 s · 2 pages · with music", done: "4 s", sounds: [false], silent: true, same: true });
  for (const { count, last } of seen.shown) {
    expect(count).toBeGreaterThan(2);
    expect(last).toBe(seen.shown[0]!.last);
  }
});

const fixture = (name: string) => readFileSync(new URL(`../fixtures/video/${name}`, import.meta.url));
const SIDE = 360;
const clipOf = (videoSrc: string, more: Partial<ElementRecord> = {}): ElementRecord =>
  ({ type: "image", id: "clip", left: 0, top: 0, width: SIDE, height: SIDE, strokeWidth: 0, src: "", videoSrc, zunMineType: "video/mp4", zunElementType: "image", ...more });

/** Asks for a design's pages as pictures. */
const pageJob = (id: string) => ({ shell: run.app.shell, doc: resolveDesign(run.app.vault, id)!, rendererHtml: run.app.places.RENDERER_HTML, outDir: run.folder, baseName: id });

/** Everything that a film once showed otherwise than its pages do. */
function trickyFilm() {
  const [clip, track] = [fixture("clip.mp4"), fixture("music.m4a")];
  const refs = { clip: `assets/images/${hashOf(clip)}.mp4`, track: `assets/images/${hashOf(track)}.m4a` };
  const box = (id: string, more: Partial<ElementRecord>): ElementRecord => ({ type: "rect", id, left: 20, top: 20, width: 60, height: 60, strokeWidth: 0, fill: "#204080", zunElementType: "shape", ...more });
  const video = clipOf(refs.clip, { left: 240, top: 240, scaleX: 1 / 3, scaleY: 1 / 3 });
  const frame = { ...box("frame", { left: 100, width: 80 }), type: "ellipse", rx: 40, ry: 30 };
  const photo = box("photo", { left: 90, top: 10, width: 100, height: 80, fill: "#e07030", clipPath: { ...frame, absolutePositioned: true } });
  const leader = { ...text("Ana"), id: "leader", top: 150 };
  const copy = { ...text("Ana"), id: "copy", top: 154, fill: "#c0a060", zunFlowObjectId: "leader" };
  const pages = [
    [video, box("a", {}), frame, photo],
    [box("hidden", { visible: false }), copy, leader],
    [video, { ...text("Ben"), zunAnimationType: "typewriter", zunAnimationOption: { startTime: 0, duration: 0.3, easing: "none", splitText: true } }],
  ];
  const document = documentOf("Tricky", pages, { width: SIDE, height: SIDE, video: true, music: { url: refs.track, start_time: 1 } } as Partial<DesignDocument>);
  document.pages.forEach((page, index) => Object.assign(page, { effect: `effect${index + 1}`, time: 2, background: index === 1 ? null : "#f0e8d8" }));
  return packageOf("wenu_tricky", document, { [refs.clip]: clip, [refs.track]: track });
}

test("a track that somebody listens to falls silent once the film is watched, which has music, too", async () => {
  await run.app.vault.importPackage(trickyFilm());
  const { page } = await openNew(run, "Party", [[text("Ana")]], { video: true });
  expect(await page(async ({ showTool, need, find, until }) => {
    await showTool("Music", () => find("wenu-audio-panel .list .play"));
    const listen = need("wenu-audio-panel .list .play");
    listen.click();
    await until(() => listen.title === "Stop");
    need(".preview").click();
    await until(() => find("wenu-preview"));
    return listen.title;
  })).toBe("Listen");
});

test("a film is whole while the computer is busy, and shows what its pages show", async () => {
  await run.app.vault.importPackage(trickyFilm());
  run.app.seams.forcedExportDir = run.folder;
  const told: (VideoProgress | null)[] = [];
  const send = vi.spyOn(run.window, "send").mockImplementation((_, progress) => void told.push(progress as VideoProgress | null));
  const busy = cpus().map(() => spawn(process.execPath, ["-e", "for (;;);"]));
  let film: VideoExportResult;
  try {
    film = await run.page<VideoExportResult>(`wenu.exportVideo("wenu_tricky", {})`);
  } finally {
    for (const program of busy) program.kill();
    send.mockRestore();
  }
  expect(film).toMatchObject({ file: join(run.folder, "Tricky.mp4"), format: "mp4", route: "webcodecs", width: 1080, height: 1080, seconds: 6, frames: 180, audio: true });

  const phases = told.map((progress) => progress?.phase ?? null);
  expect([...new Set(phases)]).toEqual(["preparing", "recording", "encoding", "saving", null]);
  const recorded = told.flatMap((progress) => (progress?.phase === "recording" ? [progress.elapsed] : []));
  expect(recorded.length).toBeGreaterThanOrEqual(12);
  expect(recorded).toEqual(recorded.toSorted((a, b) => a - b));

  const { streams } = JSON.parse(execFileSync("ffprobe", ["-v", "error", "-count_frames", "-show_streams", "-of", "json", film.file], { encoding: "utf8" }));
  expect(streams).toMatchObject([{ codec_name: "h264", nb_read_frames: "180", avg_frame_rate: "30/1", color_range: "tv", color_space: "bt709" }, { codec_name: "aac", sample_rate: "44100" }]);
  // The track has five seconds left from where it is to start.
  expect(streams.map(({ duration }: { duration: string }) => Math.round(Number(duration)))).toEqual([6, 5]);

  const { files } = await run.app.exporters.exportDesignImages({ ...pageJob("wenu_tricky"), format: "jpeg", scale: 3 });
  const pixels = (file: string, ...seek: string[]) => execFileSync("ffmpeg", ["-v", "error", ...seek, "-i", file, "-frames:v", "1", "-vf", "scale=90:90", "-f", "rawvideo", "-pix_fmt", "gray", "-"]);
  // The clips play on in the lower right corner.
  const isClip = (index: number) => index % 90 >= 58 && index >= 58 * 90;
  files.forEach((file, page) => {
    const [shown, drawn] = [pixels(film.file, "-ss", String(2 * page + 1.9)), pixels(file)];
    const off = drawn.filter((value, index) => !isClip(index) && Math.abs(value - shown[index]!) > 24).length;
    expect(off, `page ${page + 1}`).toBeLessThan(10);
  });
  const corner = (second: number) => Buffer.from(pixels(film.file, "-ss", String(second)).filter((_, index) => isClip(index))).toString("hex");
  expect([corner(0.1) === corner(1.5), corner(4.1) === corner(5.5)]).toEqual([false, false]);
});

test("of a phone's clip, whose times are never exact, each frame comes once, and the last one stays until its page ends", async () => {
  const [file, frames] = [join(run.folder, "phone.mp4"), 90];
  // Each frame shows its number, a bit in each of eight bars.
  const numbers = "format=gray,geq=lum='255*mod(floor(N/pow(2,floor(X/45))),2)'";
  const times = "settb=1/90000,setpts='(N/30+0.004*sin(1.7*N))/TB'";
  execFileSync("ffmpeg", ["-v", "error", "-f", "lavfi", "-i", `color=black:s=${SIDE}x${SIDE}:r=30`, "-frames:v", String(frames), "-vf", `${numbers},format=yuv420p,${times}`, "-fps_mode", "passthrough", "-enc_time_base", "1/90000", file]);
  const clip = readFileSync(file);
  const ref = `assets/images/${hashOf(clip)}.mp4`;
  const document = documentOf("Phone", [[clipOf(ref, { zunCurrentTime: 0.1 })]], { width: SIDE, height: SIDE, video: true });
  await run.app.vault.importPackage(packageOf("wenu_phone", document, { [ref]: clip }));
  run.app.seams.forcedExportDir = run.folder;
  const film = await run.page<VideoExportResult>(`wenu.exportVideo("wenu_phone", {})`);
  const bars = execFileSync("ffmpeg", ["-v", "error", "-i", film.file, "-vf", "scale=8:1:flags=area", "-f", "rawvideo", "-pix_fmt", "gray", "-"]);
  const shown = Array.from({ length: 90 }, (_, frame) => bars.subarray(8 * frame, 8 * frame + 8).reduce((sum, bar, bit) => sum + (bar > 127 ? 2 ** bit : 0), 0));
  expect(shown).toEqual(shown.map((_, index) => Math.min(shown[0]! + index, frames - 1)));
});

test("a clip and music that break off keep no film from being made", async () => {
  const [clip, track] = ["clip.mp4", "music.m4a"].map((name) => {
    const bytes = Buffer.from(fixture(name));
    const data = bytes.indexOf("mdat");
    const end = bytes.indexOf("moov") > data ? bytes.indexOf("moov") - 4 : bytes.length;
    return bytes.fill("broken", Math.round((data + end) / 2), end);
  }) as [Buffer, Buffer];
  const refs = { clip: `assets/images/${hashOf(clip)}.mp4`, track: `assets/images/${hashOf(track)}.m4a` };
  const document = documentOf("Broken", [[clipOf(refs.clip)]], { width: SIDE, height: SIDE, video: true, music: { url: refs.track } } as Partial<DesignDocument>);
  await run.app.vault.importPackage(packageOf("wenu_broken", document, { [refs.clip]: clip, [refs.track]: track }));
  run.app.seams.forcedExportDir = run.folder;
  const film = await run.page<VideoExportResult>(`wenu.exportVideo("wenu_broken", {})`);
  expect(film).toMatchObject({ format: "mp4", frames: 90, audio: true });

  // The clip doesn't say how its colours are to be read, and many players don't ask the film, either: yet they are the page's.
  const pixels = (file: string, colours = "") =>
    execFileSync("ffmpeg", ["-v", "error", "-i", file, "-frames:v", "1", "-vf", `scale=90:90:flags=bicubic+accurate_rnd+full_chroma_int${colours}`, "-f", "rawvideo", "-pix_fmt", "rgb24", "-"]);
  const { files } = await run.app.exporters.exportDesignImages({ ...pageJob("wenu_broken"), format: "png", scale: 1 });
  const [shown, drawn] = [pixels(film.file, ":in_range=tv:in_color_matrix=bt709"), pixels(files[0]!)];
  const off = drawn.reduce((sum, value, index) => sum + Math.abs(value - shown[index]!), 0) / drawn.length;
  expect(off).toBeLessThan(2);
});

test.each<[string, string[], { audio: boolean; lostMusic: boolean }]>([
  ["MP3 inside a WAV file", ["-c:a libmp3lame -f wav"], { audio: true, lostMusic: false }],
  ["an Ogg file of two tracks", ["-t 0.6 -c:a libvorbis -f ogg", "-c:a libvorbis -f ogg"], { audio: true, lostMusic: false }],
  ["a file that nothing here reads", ["-c:a pcm_s16be -f aiff"], { audio: false, lostMusic: true }],
])("music in %s is in the film from where it is to start, or its absence is told", async (_, parts, expected) => {
  // Silent for a second, then loud.
  const sound = ["-v", "error", "-f", "lavfi", "-i", "sine=440:r=44100:d=3,volume=0:enable='lt(t,1)'"];
  const track = Buffer.concat(parts.map((options) => execFileSync("ffmpeg", [...sound, ...options.split(" "), "-"])));
  const ref = `assets/images/${hashOf(track)}.wav`;
  const music = { url: ref, start_time: 1.5 };
  await run.app.vault.importPackage(packageOf("wenu_odd", documentOf("Odd", [[text("Ana")]], { video: true, music } as Partial<DesignDocument>), { [ref]: track }));
  run.app.seams.forcedExportDir = run.folder;
  const film = await run.page<VideoExportResult>(`wenu.exportVideo("wenu_odd", {})`);
  expect(film).toMatchObject(expected);
  if (!expected.audio) return;
  const heard = execFileSync("ffmpeg", ["-v", "error", "-i", film.file, "-t", "1", "-ac", "1", "-f", "s16le", "-"]);
  expect(Math.max(...new Int16Array(heard.buffer, heard.byteOffset, 20_000).slice(-2000))).toBeGreaterThan(1000);
});

test("a film whose soundtrack was switched off is silent", async () => {
  const { page } = await openNew(run, "Silent", [[text("Ana")]], { video: true, music: { url: music } });
  run.app.seams.forcedExportDir = run.folder;
  await run.click("wenu-export-menu button.primary");
  await run.click("wenu-export-menu .with-music");
  await run.click("wenu-export-menu .go");
  const status = () => page(({ find }) => find("header .status")?.textContent?.trim());
  await vi.waitFor(async () => expect(await status()).toMatch(/^Saved/), 120_000);
  expect(await status()).toMatch(/ 3 s$/);
});

test("a film is made anew if a graphics driver restarts meanwhile: nothing in it is black", async () => {
  const document = documentOf("Woken", [[text("Ana")]], { video: true });
  document.pages[0]!.time = 10;
  await run.app.vault.importPackage(packageOf("wenu_woken", document));
  run.app.seams.forcedExportDir = run.folder;
  let hasRestarted = false;
  const send = vi.spyOn(run.window, "send").mockImplementation((_, progress) => {
    if (hasRestarted || (progress as VideoProgress | null)?.phase !== "recording") return;
    hasRestarted = true;
    const processes = execFileSync("ps", ["-eo", "pid=,args="], { encoding: "utf8", maxBuffer: 1e8 }).split("\n");
    process.kill(parseInt(processes.find((line) => line.includes("--type=gpu-process") && line.includes(`wenucraft-${process.pid}-`) && line.includes("/hidden"))!), "SIGKILL");
  });
  const { file } = await run.page<VideoExportResult>(`wenu.exportVideo("wenu_woken", {})`);
  send.mockRestore();
  const shades = execFileSync("ffmpeg", ["-v", "error", "-i", file, "-vf", "scale=1:1:flags=area", "-f", "rawvideo", "-pix_fmt", "gray", "-"]);
  expect([hasRestarted, shades.length]).toEqual([true, 300]);
  expect(Math.min(...shades)).toBeGreaterThan(200);
});

test("a film of more than five minutes is refused before anybody chooses a file", async () => {
  const pages = Array.from({ length: 101 }, () => [label("Ana")]);
  await run.app.vault.importPackage(packageOf("wenu_long", documentOf("Long", pages, { video: true })));
  expect(await run.page(`wenu.exportVideo("wenu_long", {}).catch(({ message }) => message)`)).toContain("a 303s timeline is longer than the 5 minute limit");
});
