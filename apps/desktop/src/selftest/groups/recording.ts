/** A design that moves, exported as a film: what the person is told, and what the file shows. */
import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { basename } from "node:path";
import type { VideoProgress } from "@wenucraft/bridge";
import { openDesign } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "a video template exports only as a video",
  "export menu offers video for a video design",
  "video export completes",
  "video exports as a real MP4",
  "the app says how far a recording has got, while it records",
  "and shows a bar on screen while it records, which goes when it is done",
  "video is H.264 with an AAC soundtrack",
  "video lasts the timeline",
  "the video moves",
  "page 2 plays after page 1",
  "a video holding a curved text still records",
  "the second route also writes a real MP4, for machines whose recorder cannot",
] as const;
type Run = FrameOf<typeof checks>;

export const recording: Group = {
  checks,
  async prepare(frame) {
    await openDesign(frame, "Video Invitation");
  },
  async run(frame: Run) {
    measured(frame, await exported(frame));
    await curved(frame);
  },
};

async function exported({ scene, check }: Run): Promise<string> {
  const seen = await scene(async ({ wenu, need, all, find, tidy, until, wait }) => {
    const told: VideoProgress[] = [];
    const stop = wenu.onExportProgress((progress) => void (progress && told.push(progress)));
    need("wenu-export-menu button.primary").click();
    await wait(300);
    const formats = all("wenu-export-menu [data-format]").map((button) => button.dataset["format"]);
    const sound = find<HTMLInputElement>("wenu-export-menu .with-music")?.checked;
    need("wenu-export-menu .go").click();
    const bars: { text: string; width: number }[] = [];
    const isDone = () => {
      const bar = find(".recording");
      const text = tidy(bar?.querySelector("p")?.textContent);
      if (bar && bars.at(-1)?.text !== text) bars.push({ text, width: Number.parseFloat(bar.querySelector<HTMLElement>(".bar span")!.style.width) });
      return /Saved|failed/.test(find("header .status")?.textContent ?? "");
    };
    await until(isDone, 0, 240_000);
    const gone = Boolean(await until(() => !find(".recording")));
    stop();
    return { formats, sound, told, bars, gone, status: tidy(find("header .status")?.textContent), file: find("header .reveal")?.title ?? "" };
  });
  const { formats, told, bars } = seen;
  check("a video template exports only as a video", formats.join() === "video", formats.join(" · "));
  check("export menu offers video for a video design", formats.includes("video") && seen.sound, `soundtrack ${seen.sound ? "on" : "off"}`);
  check("video export completes", seen.status.includes("Saved Video_Invitation.mp4 — 1080 × 1512, 5 s with sound"), seen.status);
  const played = told.filter(({ phase }) => phase === "recording");
  const phases = [...new Set(told.map(({ phase }) => phase))];
  check("the app says how far a recording has got, while it records",
    phases[0] === "preparing" && phases.at(-1) === "saving" && played.length > 3 && played.at(-1)!.elapsed > played[0]!.elapsed && played.every(({ total }) => total === 5),
    `${told.length} updates: ${phases.join(", ")}`);
  const counting = bars.filter(({ text }) => /recording the video — \d+ s of 5 s/i.test(text));
  check("and shows a bar on screen while it records, which goes when it is done", counting.length > 1 && counting.at(-1)!.width > counting[0]!.width && seen.gone, `${counting[0]?.text}; ${bars.length} texts, gone after: ${seen.gone}`);
  return seen.file;
}

/** By its first bytes, whatever its name says. */
const isMp4 = (bytes: Buffer) => bytes.length > 10_000 && bytes.toString("latin1", 4, 8) === "ftyp";

function measured({ check }: Run, file: string): void {
  const bytes = readFileSync(file);
  check("video exports as a real MP4", file.endsWith(".mp4") && isMp4(bytes), `${basename(file)}, ${Math.round(bytes.length / 1024)}KB`);
  const { streams, format } = JSON.parse(execFileSync("ffprobe", ["-v", "error", "-show_streams", "-show_format", "-of", "json", file], { encoding: "utf8" })) as {
    streams: { codec_type: string; codec_name: string; width?: number; height?: number }[];
    format: { duration: string };
  };
  const codec = (type: string) => streams.find(({ codec_type }) => codec_type === type)?.codec_name;
  check("video is H.264 with an AAC soundtrack", codec("video") === "h264" && codec("audio") === "aac", `${codec("video")} + ${codec("audio") ?? "no audio"}`);
  check("video lasts the timeline", Math.abs(Number(format.duration) - 5) < 0.2, `${format.duration} s for pages of 3 s + 2 s`);
  const frameAt = (second: number, scale: string, pixels: string) =>
    execFileSync("ffmpeg", ["-v", "error", "-ss", String(second), "-i", file, "-frames:v", "1", "-vf", `scale=${scale}`, "-f", "rawvideo", "-pix_fmt", pixels, "-"]);
  const frames = new Set([0.4, 1.2, 2, 2.8].map((second) => frameAt(second, "96:-2", "gray").toString("base64")));
  check("the video moves", frames.size >= 3, `${frames.size} of 4 sampled frames differ`);
  const [red, , blue] = frameAt(4.2, "1:1", "rgb24") as unknown as [number, number, number];
  check("page 2 plays after page 1", red < 90 && blue > 60 && blue > red, `the frame at 4.2 s averages red ${red}, blue ${blue}`);
}

async function curved({ scene, check, app }: Run): Promise<void> {
  const { id, document } = app.vault.createDesign({ name: "Selftest curved", width: 400, height: 300, video: true });
  const text = { type: "curvedText", id: "curved", text: "CURVED", left: 60, top: 60, radius: 200, effect: "curved", spacing: 0, fontSize: 60, fontFamily: "Arial", fill: "#cc2222", zunElementType: "text" };
  try {
    app.vault.updateDocument(id, { ...document, pages: [{ ...document.pages[0]!, background: "#ffffff", time: 1, elements: [text] }] });
    const film = await scene(({ wenu }, id) => wenu.exportVideo(id, { route: "webcodecs" }).catch((error: Error) => error.message), id);
    if (!film || typeof film === "string") return void check("a video holding a curved text still records", false, film ?? "not exported");
    const last = execFileSync("ffmpeg", ["-v", "error", "-sseof", "-0.1", "-i", film.file, "-frames:v", "1", "-vf", "scale=400:-2", "-f", "rawvideo", "-pix_fmt", "rgb24", "-"]);
    let reds = 0;
    for (let i = 0; i < last.length; i += 3) if (last[i]! > 150 && last[i + 1]! < 90) reds += 1;
    check("a video holding a curved text still records", reds > 500, `${reds} red pixels at its end`);
    check("the second route also writes a real MP4, for machines whose recorder cannot", film.route === "webcodecs" && film.format === "mp4" && isMp4(readFileSync(film.file)),
      `${film.frames} frames by ${film.route}`);
  } finally {
    app.vault.remove(id);
  }
}
