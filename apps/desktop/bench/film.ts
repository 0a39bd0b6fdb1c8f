/*
 * Compares recording a seeded example film with making a plain one of the same size, length, clip
 * and music. Both are made in the same render window. The real film is recorded once before the
 * comparison, because its answer gives the width, height and frame count that the plain one has to
 * match; the plain film's code is then bundled and evaluated in that page.
 */
import { execFileSync } from "node:child_process";
import { join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import { Vault } from "@wenucraft/vault";
import { build as bundle } from "esbuild";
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
      await render.window.evaluate(await scriptOf("apps/desktop/bench/parts/plain-film.ts", "plain"));
      const [{ elements, time = 0 }] = doc.pages as [PageDesign["pages"][0]];
      // The page's `time` at 30 frames for each unit: 4 gives 120 frames, and a page without a
      // time gives 0.
      const clip = { url: elements.find(({ videoSrc }) => videoSrc)!["videoSrc"], frames: 30 * time };
      const plain = () => render.window.evaluate(`plain.makePlainFilm(${JSON.stringify({ width, height, frames, clip, music: doc.music!.url })})`);
      return [{ name: "the example film, to one picture that moves for as long, with the same clip and music", ratio: await compare(film, plain, ROUNDS), limit: 1.2 }];
    });
  } finally {
    await studio.close();
  }
}

function exampleFilm(library: string): PageDesign {
  // This script and the plain film's source are both found from the working folder, so the bench
  // has to start where `scripts` and `apps` lie. The call blocks until seeding has ended, so the
  // vault is opened on a filled library.
  execFileSync(process.execPath, [join(process.cwd(), "scripts/seed.mjs"), library], { stdio: "ignore" });
  const vault = Vault.open(library);
  try {
    // Looks through at most a hundred designs; without a match, reading `id` throws, and the vault
    // is still closed.
    return resolveDesign(vault, vault.list({ limit: 100 }).find(({ name }) => name.startsWith("Video Invitation"))!.id)!;
  } finally {
    vault.close();
  }
}

/** Makes what the file exports known to a page, by that name. */
async function scriptOf(file: string, name: string): Promise<string> {
  const { outputFiles } = await bundle({ entryPoints: [file], bundle: true, platform: "browser", format: "iife", globalName: name, write: false, logLevel: "error" });
  // Ending on `undefined` keeps the bundle's last value from becoming the result of the
  // evaluation.
  return `${outputFiles[0]!.text}; undefined`;
}
