import { writeFile } from "node:fs/promises";
import { dirname } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import { type App, sendToPage } from "../app";
import { chooseExportFile } from "../dialogs/export-file";
import { fileNameFrom } from "../dialogs/file-names";
import { exportFiles, parsePageRange, svgFiles, targetOf } from "../exports";
import { closeAhead } from "../exports/render-window";
import { filmSeconds } from "../exports/video/export-design-video";
import { replaceFile } from "../files/replace-file";
import { resolveDesign } from "../page-form/resolve-design";
import { asBytes, asRecord, asText, type Handlers } from "./handlers";

const MAX_OBJECT_BYTES = 400 * 1048576;

/** Each request refuses what it can before the person is asked for a file. */
export const exportChannels = (app: App) => {
  const shared = (doc: PageDesign) => ({ shell: app.shell, doc, rendererHtml: app.places.RENDERER_HTML, vaultRoot: app.vault.root });

  return {
    "export:pdf": async (id, options) => {
      const { pages, bleed, cropMarks, paper, multiple, background } = asRecord(options);
      const doc = openDesign(app, id);
      parsePageRange(textOr(pages), doc.pages.length);
      const outFile = await chooseExportFile(app, doc, "pdf", "PDF document");
      if (!outFile) return null;
      const result = await app.exporters.exportDesignPdf({
        ...shared(doc),
        outFile,
        options: {
          pages: textOr(pages),
          bleed: bleed === true,
          cropMarks: cropMarks === true,
          paper: textOr(paper) ?? null,
          multiple: multiple === true,
          background: background !== false,
        },
      });
      return { ...result, outDir: dirname(outFile) };
    },

    "export:image": async (id, options) => {
      const { format, dpi, scale, fullSize, transparent, pages } = asRecord(options);
      const doc = openDesign(app, id);
      const jpeg = format === "jpeg";
      const extension = jpeg ? "jpg" : "png";
      const target = await chooseExportFile(app, doc, extension, jpeg ? "JPEG image" : "PNG image", (file) => pictureFiles(file, extension, doc, textOr(pages)));
      if (!target) return null;
      const result = await app.exporters.exportDesignImages({
        ...shared(doc),
        ...targetOf(target),
        format: jpeg ? "jpeg" : "png",
        dpi: numberOr(dpi),
        scale: numberOr(scale),
        fullSize: fullSize === true,
        transparent: transparent === true,
        pages: textOr(pages),
      });
      return { ...result, outDir: dirname(target) };
    },

    "export:svg": async (id, options) => {
      const pages = textOr(asRecord(options)["pages"]);
      const doc = openDesign(app, id);
      parsePageRange(pages, doc.pages.length);
      const outFile = await chooseExportFile(app, doc, "svg", "SVG image", (file) => svgFiles(file, parsePageRange(pages, doc.pages.length)));
      if (!outFile) return null;
      // Also those that the design lacks and finds in the library.
      const outlineFonts = app.vault.protectedFonts({ fonts: doc.fontUrls }).map(({ family }) => family);
      const result = await app.exporters.exportDesignSvg({ ...shared(doc), outFile, options: { pages }, outlineFonts });
      return { ...result, outDir: dirname(outFile) };
    },

    "export:video": async (id, options) => {
      const { audio, route } = asRecord(options);
      const doc = openDesign(app, id);
      filmSeconds(doc);
      // A system that can't record MP4 writes WebM beside it.
      const target = await chooseExportFile(app, doc, "mp4", "MP4 video", (file) => ["mp4", "webm"].flatMap((extension) => exportFiles(targetOf(file), extension)));
      if (!target) return null;
      try {
        const result = await app.exporters.exportDesignVideo({
          ...shared(doc),
          ...targetOf(target),
          audio: audio !== false,
          route: textOr(route),
          onProgress: (progress) => sendToPage(app, "export:progress", progress),
        });
        return { ...result, outDir: dirname(target) };
      } finally {
        sendToPage(app, "export:progress", null);
      }
    },

    "export:cricut": async (id, options) => {
      const { mode, pages } = asRecord(options);
      const doc = openDesign(app, id);
      const cut = mode === "cut";
      const target = await chooseExportFile(app, doc, cut ? "svg" : "png", cut ? "Cricut cut file" : "Print then Cut image", (file) =>
        cut ? svgFiles(file, parsePageRange(textOr(pages), doc.pages.length)) : pictureFiles(file, "png", doc, textOr(pages)));
      if (!target) return null;
      return app.exporters.exportForCricut({
        ...shared(doc), ...targetOf(target), mode: cut ? "cut" : "print", pages: textOr(pages),
      });
    },

    "export:object": async (id, options) => {
      const { bytes, format: wanted, name } = asRecord(options);
      const format = wanted === "jpg" ? "jpg" : "png";
      const picture = asBytes(bytes);
      if (picture.length === 0) throw new Error("nothing to write");
      if (picture.length > MAX_OBJECT_BYTES) throw new Error("that export is too large");
      const design = app.vault.row(asText(id));
      if (!design) throw new Error(`design ${asText(id)} not found`);
      const element = (asText(name) || "element").replace(/\.(png|jpe?g|webp|gif|svg|mp4|webm|mov)$/i, "");
      const label = fileNameFrom(element, 60, "element");
      const file = await chooseExportFile(app, { name: `${design.name} - ${label}` }, format, format.toUpperCase());
      // The picture is drawn already.
      void closeAhead(app.shell);
      if (!file) return null;
      await replaceFile(file, (unfinished) => writeFile(unfinished, picture));
      return { file, outDir: dirname(file), bytes: picture.length, format };
    },
  } satisfies Partial<Handlers>;
};

function openDesign(app: App, id: unknown): PageDesign {
  // The file is to show what the person sees.
  const doc = resolveDesign(app.vault, asText(id), app.cameIn.shownFormer(asText(id)));
  if (!doc) throw new Error(`design ${asText(id)} not found`);
  return doc;
}

/** A picture of one of several pages names its page; a single chosen page as SVG doesn't. */
const pictureFiles = (file: string, extension: string, doc: PageDesign, pages: string | undefined) =>
  exportFiles(targetOf(file), extension, doc.pages.length > 1 ? parsePageRange(pages, doc.pages.length) : undefined);

const textOr = (value: unknown) => (typeof value === "string" ? value : undefined);
const numberOr = (value: unknown) => (typeof value === "number" && value !== 0 ? value : undefined);
