/*
 * Times two kinds of export and gives the cost as a ratio, so that the limits don't hang on the
 * speed of the machine. Both measurements share one studio and run one after the other; the covers
 * also need a vault, which lies in the studio's folder and is closed before the studio is.
 */
import { join } from "node:path";
import { Vault } from "@wenucraft/vault";
import { compare, type Figure } from "../../../canvas-engine/bench/parts/measure";
import { generateCovers } from "../src/exports/covers/covers";
import { exportDesignImages } from "../src/exports/images";
import { resolveDesign } from "../src/page-form/resolve-design";
import { documentOf, label, packageOf } from "../tests/designs";
import { type ExportStudio, openStudio, pageForm } from "../tests/exporting";

const ROUNDS = 7;
const COVERS = 20;
const print = { width: 5, height: 7, unit: "in" } as const;

export async function bench(): Promise<Figure[]> {
  const studio = await openStudio();
  try {
    return [await resolution(studio), await covers(studio)];
  } finally {
    await studio.close();
  }
}

/** Four times the pixels. */
async function resolution(studio: ExportStudio): Promise<Figure> {
  const doc = pageForm(documentOf("Card", [[label("Ana")]], { width: 750, height: 1050, print }));
  const write = (dpi: number) => exportDesignImages({ ...studio, doc, outDir: studio.folder, baseName: "card", format: "png", dpi });
  // Five by seven inches come to 1500 × 2100 dots at 300 dpi and 750 × 1050 at 150, so pixels
  // alone would explain a ratio of 4.
  return { name: "a PNG at 300 dpi against 150", ratio: await compare(() => write(300), () => write(150), ROUNDS), limit: 5 };
}

async function covers(studio: ExportStudio): Promise<Figure> {
  const vault = Vault.open(join(studio.folder, "library"));
  try {
    const ids = Array.from({ length: COVERS }, (_, i) => `design-${i}`);
    for (const id of ids) await vault.importPackage(packageOf(id, documentOf(id, [[label(id)]], { width: 750, height: 1050, print })));
    const draw = async (count: number) => {
      const { made } = await generateCovers({ ...studio, vault, ids: ids.slice(0, count), resolve: (id) => resolveDesign(vault, id) });
      // A call that skipped covers would look fast, so a wrong count ends the run instead of
      // giving a flattering figure.
      if (made !== count) throw new Error(`${count} covers should be drawn, not ${made}`);
    };
    // Twelve for twenty allows 0.6 of a lone cover each, which needs a fixed cost that the covers
    // of one call share.
    return { name: "twenty covers in one call against one", ratio: await compare(() => draw(COVERS), () => draw(1), ROUNDS), limit: 12 };
  } finally {
    vault.close();
  }
}
