import { execFileSync } from "node:child_process";
import { join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import { Vault } from "@wenucraft/vault";
import { compare, type Figure } from "../../../canvas-engine/bench/parts/measure";
import { resolveDesign } from "../src/page-form/resolve-design";
import { withRenderWindow } from "../src/exports/render-window";
import { openStudio } from "../tests/exporting";

const ROUNDS = 5;

export async function bench(): Promise<Figure[]> {
  const studio = await openStudio();
  try {
    const doc = exampleFilm(studio.folder);
    return await withRenderWindow(studio, { width: 800, height: 800 }, async (render) => {
      await render.load();
      const film = () => render.call("recordDesignVideo", [doc, {}]);
      const { width, height, frames } = await film();
      const plain = () => render.window.evaluate(`(${encodeMovingPicture})(${width}, ${height}, ${frames})`);
      return [{ name: `drawing and encoding the example film, to encoding ${frames} frames of one moving picture`, ratio: await compare(film, plain, ROUNDS), limit: 1.2 }];
    });
  } finally {
    await studio.close();
  }
}

function exampleFilm(library: string): PageDesign {
  execFileSync(process.execPath, [join(process.cwd(), "scripts/seed.mjs"), library], { stdio: "ignore" });
  const vault = Vault.open(library);
  try {
    return resolveDesign(vault, vault.list({ limit: 100 }).find(({ name }) => name.startsWith("Video Invitation"))!.id)!;
  } finally {
    vault.close();
  }
}

/** With the browser's own encoder and nothing else. Sent to the page as text. */
async function encodeMovingPicture(width: number, height: number, frames: number): Promise<void> {
  const surface = () => Object.assign(document.createElement("canvas"), { width, height });
  const [picture, film] = [surface(), surface()];
  const [paint, ctx] = [picture, film].map((canvas) => canvas.getContext("2d")!) as [CanvasRenderingContext2D, CanvasRenderingContext2D];
  for (let i = 0; i < 300; i += 1) {
    paint.fillStyle = `hsl(${(i * 47) % 360}, 60%, 55%)`;
    paint.fillRect((i * 137) % width, (i * 211) % height, 120, 90);
  }
  const encoder = new VideoEncoder({ output: () => {}, error: console.error });
  encoder.configure({ codec: "avc1.640028", width, height, bitrate: 8_000_000, framerate: 30 });
  for (let i = 0; i < frames; i += 1) {
    ctx.drawImage(picture, i, i);
    const frame = new VideoFrame(film, { timestamp: (i * 1e6) / 30 });
    encoder.encode(frame, { keyFrame: i % 60 === 0 });
    frame.close();
    while (encoder.encodeQueueSize > 4) await new Promise((done) => encoder.addEventListener("dequeue", done, { once: true }));
  }
  await encoder.flush();
  encoder.close();
}
