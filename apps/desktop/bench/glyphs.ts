/*
 * Times how long the glyph dialog takes to become usable for a small and a large font, and gives
 * the large one's time as a multiple of the small one's. A design with one text for each font is
 * put into the vault, the window is reloaded and the design opened; each round then selects a
 * text, opens the dialog and closes it again.
 */
import type { Figure } from "../../../canvas-engine/bench/parts/measure";
import { inPage } from "../src/page-driver/page-tools";
import { startApp } from "../tests/app";
import { documentOf, FONT_ID, fontOf, hashOf, label, packageOf } from "../tests/designs";
import { open } from "../tests/editor";

const FIRST = 0x4e00;
/**
 * The two ids must differ, or one font would replace the other in `fonts`.
 */
const OTHER = `${FONT_ID.slice(0, -1)}8`;

/** Until the first character of a font can be clicked. */
export async function bench(): Promise<Figure[]> {
  const run = await startApp();
  try {
    // Both ends count: `FIRST + 399` closes a range of 400 characters, `FIRST + 19_999` one of
    // 20,000.
    const fonts = { [FONT_ID]: fontOf(FIRST, FIRST + 399), [OTHER]: fontOf(FIRST, FIRST + 19_999) };
    const refs = Object.fromEntries(Object.entries(fonts).map(([id, bytes]) => [id, `assets/fonts/${hashOf(bytes)}.ttf`]));
    // Each text takes its font's id as its own, so `selectById` can be given the font's id.
    const texts = Object.keys(fonts).map((id) => ({ ...label(id, id), id, zunElementType: "text" }));
    const files = Object.fromEntries(Object.entries(fonts).map(([id, bytes]) => [refs[id]!, bytes]));
    await run.app.vault.importPackage(packageOf("wenu_Fonts", documentOf("Fonts", [texts], { fonts: refs }), files));
    const page = inPage(run.window);
    await run.window.reload();
    await open(page, "Fonts");
    // Timed in the page: choosing the text and closing the dialog again don't count.
    const openFor = async (id: string) => {
      const times: number[] = [];
      for (let round = 0; round < 9; round += 1) {
        times.push(await page(async ({ selectById, need, find, until, wait }, id) => {
          await selectById(id);
          const start = performance.now();
          need("wenu-text-style .glyphs").click();
          while (!find(".glyph")) await new Promise((done) => requestAnimationFrame(done));
          // A timeout set in the next frame's callback runs after that callback, so work that the
          // new glyphs cause in that frame is counted too.
          await new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
          const took = performance.now() - start;
          need("wenu-glyphs-dialog .actions button").click();
          await until(() => !find("wenu-glyphs-dialog"));
          await wait(50);
          return took;
        }, id));
      }
      // Index 4 is the middle one of nine sorted rounds.
      return times.sort((a, b) => a - b)[4]!;
    };
    // A warm-up whose result is dropped; otherwise the small font, measured first, would bear what
    // the first openings cost.
    await openFor(OTHER);
    const [few, many] = [await openFor(FONT_ID), await openFor(OTHER)];
    return [{ name: "“Glyphs…” for a font of 20,000 characters until the first can be clicked, to 400", ratio: many / few, limit: 2 }];
  } finally {
    await run.stop();
  }
}
