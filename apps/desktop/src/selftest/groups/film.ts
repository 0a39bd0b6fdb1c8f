/** A design that moves: opened, changed, and exported as what stands still. */
import { readFileSync } from "node:fs";
import { openDesign } from "../example-design";
import type { FrameOf, Group } from "../group";
import { type Bitmap, type Colour, colourAt, near } from "../measure/bitmap";
import { decode, renderPdf } from "../measure/outputs";

const checks = [
  "import keeps video elements",
  "import keeps page effects and timing",
  "import keeps the soundtrack",
  "video design opens with a live video",
  "undo keeps the video element",
  "PNG export shows the video frame",
  "PDF export embeds the video frame",
] as const;
type Run = FrameOf<typeof checks>;

export const film: Group = {
  checks,
  async prepare(frame) {
    await openDesign(frame, "Video Invitation");
  },
  async run(frame: Run) {
    await stored(frame);
    await live(frame);
    await stills(frame);
  },
};

async function stored({ scene, check, state }: Run): Promise<void> {
  const { pages, music } = await scene(({ wenu }, id) => wenu.loadDesign(id), state.designId);
  const clips = pages[0]!.elements.flatMap(({ videoSrc }) => videoSrc ?? []);
  check("import keeps video elements", clips.length === 1 && /^wenu:\/\/vault\/assets\/.*\.mp4$/.test(clips[0]!), clips.join() || "dropped");
  const timing = pages.map(({ effect, time }) => `${effect} ${time}s`).join(", ");
  check("import keeps page effects and timing", timing === "effect1 3s, effect2 2s", timing);
  check("import keeps the soundtrack", /^wenu:\/\/vault\/assets\/.*\.m4a$/.test(String(music?.url)), String(music?.url ?? "dropped"));
}

async function live({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ objects, until, select, set, undo }) => {
    const video = () => objects().find(({ videoSrc }) => videoSrc);
    const clip = () => {
      const found = video();
      const element = (found as { getElement?: () => HTMLVideoElement } | undefined)?.getElement?.();
      return { tag: element?.tagName, ready: element?.readyState ?? -1, width: element?.videoWidth ?? 0, src: found?.videoSrc };
    };
    await until(() => clip().ready >= 2);
    const opened = clip();
    await select(video()!);
    await set("input.opacity", "0.4");
    await undo();
    await until(() => clip().ready >= 2);
    return { opened, after: clip() };
  });
  const plays = ({ tag, ready, width, src }: typeof seen.opened) => tag === "VIDEO" && ready >= 2 && width > 0 && src?.endsWith(".mp4");
  check("video design opens with a live video", plays(seen.opened), JSON.stringify(seen.opened));
  check("undo keeps the video element", plays(seen.after), JSON.stringify(seen.after));
}

async function stills({ scene, check, state, app }: Run): Promise<void> {
  const png = (await scene(({ wenu }, id) => wenu.exportImage(id, { format: "png", dpi: 150, pages: "1" }), state.designId))!;
  const { width, height, bytes } = await decode(app, readFileSync(png.files[0]!));
  const at = (x: number, y: number) => {
    const pixel = (Math.round((y * height) / 1050) * width + Math.round((x * width) / 750)) * 4;
    return [2, 1, 0].map((channel) => bytes[pixel + channel]!) as Colour;
  };
  const [clip, page] = [at(375, 555), at(20, 1030)];
  const apart = clip.reduce((sum, channel, i) => sum + Math.abs(channel - page[i]!), 0);
  check("PNG export shows the video frame", apart > 40, `video area rgb(${clip.join()}) vs page rgb(${page.join()})`);

  const pdf = (await scene(({ wenu }, id) => wenu.exportPdf(id, { pages: "1" }), state.designId))!;
  const images = (readFileSync(pdf.files[0]!, "latin1").match(/\/Subtype\s*\/Image/g) ?? []).length;
  const inClip = (page: Bitmap) => colourAt(page, { x: 375 / 750, y: 555 / 1050 });
  const shown = inClip((await renderPdf(app, pdf.files[0]!, (page) => near(clip)(inClip(page)))).bmp);
  check("PDF export embeds the video frame", pdf.pages[0]!.route === "vector" && images > 0 && near(clip)(shown), `page 1 ${pdf.pages[0]!.route}, ${images} image(s), video area rgb(${shown.join()})`);
}
