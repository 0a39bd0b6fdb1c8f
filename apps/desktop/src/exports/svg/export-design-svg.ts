import { mkdir, writeFile } from "node:fs/promises";
import { dirname } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import { type DesignPage, isManagedFont, legalInXml, printInches, readInstalledFont, walkTexts } from "@wenucraft/design-format";
import type { SvgSize, SvgUse } from "../../renderer/svg/to-svg";
import { replaceFile } from "../../files/replace-file";
import { svgFiles } from "../export-files";
import type { Exporters } from "../exporters";
import { fontFaces } from "../font-faces";
import { parsePageRange } from "../page-range";
import { type RenderWindow, windowSizeFor, withRenderWindow } from "../render-window";
import { LibraryFiles, type StoredFile } from "./library-files";
import { withOwnFontNames } from "./own-font-names";
import { once, placePictures } from "./place-pictures";

/** Writes each chosen page as a file of its own that needs nothing else; those written before a page fails stay. */
export const exportDesignSvg: Exporters["exportDesignSvg"] = async ({ doc, outFile, vaultRoot, options, outlineFonts, use = "file", ...job }) => {
  const selected = parsePageRange(options.pages, doc.pages.length);
  const files = svgFiles(outFile, selected);
  const fonts = new Map(Object.entries(doc.fontUrls ?? {}));
  const outlined = new Map(outlineFonts.flatMap((family) => (fonts.has(family) ? [[family, fonts.get(family)!]] : [])));
  const library = new LibraryFiles(vaultRoot);
  const embed = once(async (family) => {
    const file = await library.read(fonts.get(family)!);
    return file && { family, face: legalInXml(fontFaces({ [family]: dataUrl(file) })), installed: readInstalledFont(file.bytes) };
  });
  await mkdir(dirname(outFile), { recursive: true });

  const pages = await withRenderWindow(job, windowSizeFor(doc), async (render) => {
    const pages = [];
    const place = once(async (address) => {
      const picture = await library.readPicture(address, render, true);
      return picture && { address: dataUrl(picture), turn: picture.turn };
    });
    for (const [position, index] of selected.entries()) {
      const drawn = await drawPage(render, doc, index, outlined, use);
      // A design keeps the fonts that it had before, and other pages have theirs. Only the app's own names stand there as they are.
      const used = [...fonts.keys()].filter((family) => !outlined.has(family) && (drawn.includes(family) || !isManagedFont(family)));
      const embedded = (await Promise.all(used.map(embed))).filter((font) => font !== null);
      const svg = withFaces(await placePictures(withOwnFontNames(drawn, embedded), place), embedded.map(({ face }) => face).join(""));
      await replaceFile(files[position]!, (unfinished) => writeFile(unfinished, svg));
      pages.push({ page: index + 1, bytes: Buffer.byteLength(svg), unresolved: lostPictures(doc.pages[index]!, library) });
    }
    return pages;
  });
  return { files, pages, outlinedFonts: [...outlined.keys()] };
};

async function drawPage(render: RenderWindow, doc: PageDesign, index: number, outlined: Map<string, string>, use: SvgUse): Promise<string> {
  await render.load();
  const drawn = render.draw(doc, index);
  const read = outlined.size > 0 && render.meanwhile("prepareOutlines", [Object.fromEntries(outlined)], { ms: 30_000, label: "read fonts" });
  // Asked for at once: between two calls, the window would first paint the page that nobody sees.
  const written = render.call("toSVG", [sizeOf(doc), 0, outlined.size > 0, true, use]);
  written.catch(() => {});
  await Promise.all([drawn, read]);
  return written.catch((reason: Error) => {
    throw new Error(`page ${index + 1} could not be written as SVG: ${reason.message}`);
  });
}

/** As it prints; a design for the screen has its own units. */
function sizeOf(doc: PageDesign): SvgSize | undefined {
  const inches = printInches(doc);
  return inches ? { width: `${inches.width}in`, height: `${inches.height}in` } : undefined;
}

const dataUrl = ({ type, bytes }: StoredFile) => `data:${type};base64,${bytes.toString("base64")}`;

function withFaces(svg: string, faces: string): string {
  return faces ? svg.replace("<defs>", () => `<defs><style>${faces}</style>`) : svg;
}

/** Pictures that the file does without. Where an address would stand in the page's form, that of a lost one is a stored reference. */
function lostPictures(page: DesignPage, library: LibraryFiles): number {
  const isLost = (source: string) => source.startsWith("assets/") || (source.startsWith("wenu://") && !library.holds(source));
  let count = 0;
  walkTexts(page, (_, key, value) => {
    if ((key === "src" || key === "source") && isLost(value)) count++;
  });
  return count;
}
