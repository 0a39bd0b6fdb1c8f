/** Fills a new library with example designs, as a new developer and the app's own checks start from. */
import { WENU_FORMAT_VERSION, type DesignDocument, type ElementRecord } from "@wenucraft/design-format";
import { writePackage, type PackageContents } from "@wenucraft/package-io";
import { Vault } from "@wenucraft/vault";
import { drawCovers } from "./covers";
import { DESIGNS, pagesOf, type SeedDesign } from "./designs";
import { Files } from "./files";
import { fontById } from "./fonts";
import { type Box, readArt } from "./art";

/**
 * The order counts: designs first, because the loose pictures are added under the wedding's id,
 * and covers last, once everything is in. The vault is closed even when a step fails; the error
 * still reaches the caller.
 */
export async function seed(folder: string): Promise<void> {
  const vault = Vault.open(folder);
  try {
    // The list shows the latest first.
    for (const design of [...DESIGNS].reverse()) {
      // Awaited one at a time, since the order of import decides the order of the list. Tags are
      // not part of the package, so they are set afterwards, under the id that the import returns.
      const { id } = await vault.importPackage(writePackage(packageOf(design)));
      vault.setTags(id, design.tags);
    }
    await addUploads(vault);
    vault.pruneAssetLinks();
    await drawCovers(vault);
  } finally {
    vault.close();
  }
}

/**
 * Building the pages fills `files` and loads the fonts, so it has to happen before the fonts are
 * looked up. The package takes the very map that pages, music and fonts have written to.
 */
export function packageOf(design: SeedDesign): PackageContents {
  const files = new Files();
  const document: DesignDocument = {
    name: design.name,
    width: design.width,
    height: design.height,
    unit: "px",
    dpi: 300,
    ...(design.bleed && { bleed: true, bleed_value: design.bleed }),
    pages: pagesOf(design, files),
    fonts: {},
    ...(design.print && { print: design.print }),
    ...(design.video && { video: true }),
    ...(design.music && { music: design.music(files) as unknown as DesignDocument["music"] }),
  };
  // The lookup succeeds only for fonts loaded through `font`, which making a text with `text`
  // requires. A font family written by hand into a record would fail here.
  for (const id of fontsOf(document.pages.flatMap((page) => page.elements))) {
    const { ref, bytes } = fontById(id)!;
    files.assets.set(ref, bytes);
    document.fonts![id] = ref;
  }
  // One moment for both dates. They differ from run to run, unlike the element ids.
  const now = new Date().toISOString();
  return {
    manifest: {
      format: "wenu",
      formatVersion: WENU_FORMAT_VERSION,
      id: design.id,
      name: design.name,
      width: design.width,
      height: design.height,
      unit: "px",
      dpi: 300,
      pageCount: document.pages.length,
      createdAt: now,
      modifiedAt: now,
      generator: "Wenucraft examples",
      origin: { source: design.fromShop ? "orvane" : "local" },
    },
    document,
    ...(design.fromShop && { license: { resale: "forbidden", notes: "Personal use, not for resale." } }),
    assets: files.assets,
    thumbnails: new Map(),
  } as PackageContents;
}

/**
 * Elements without a font add nothing, and the set keeps each font once. Only the elements
 * themselves are looked at, not a text inside a `clipPath`.
 */
const fontsOf = (elements: ElementRecord[]) => new Set(elements.flatMap((record) => record.fontFamily ?? []));

/** Pictures of the person’s own; most are in no design yet. */
async function addUploads(vault: Vault): Promise<void> {
  // Ranges and boxes work as in the cuttings, each against the drawing named first.
  const loose: [art: string, name: string, from: number, to: number, box: Box][] = [
    ["wedding", "sprig.svg", 133, 144, [612, 776, 750, 886]],
    ["lemon", "lemon-slice.svg", 3, 3, [230, 130, 490, 390]],
    ["lemon", "lemon-leaf.svg", 7, 7, [206, 42, 356, 154]],
    ["baby", "moon.svg", 81, 81, [234, 142, 522, 486]],
    ["market", "apple-sticker.svg", 13, 16, [170, 490, 370, 724]],
    ["fig", "fig-whole.svg", 32, 32, [360, 152, 636, 498]],
  ];
  for (const [art, name, from, to, box] of loose) {
    await vault.addAsset("wenu_seed_wedding", readArt(art).cut(from, to, box), { ext: "svg", source: "upload", name });
  }
}
