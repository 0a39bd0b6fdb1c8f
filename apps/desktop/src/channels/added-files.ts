import { readFile, stat } from "node:fs/promises";
import { basename, extname } from "node:path";
import { repeatsTooMuch } from "@wenucraft/design-format";
import type { App } from "../app";
import { askWhatToOpen } from "../dialogs/open-dialog";
import { expectDrawings, hangingDrawings } from "../files/drawing-trial";
import { standAloneDrawing } from "../files/stand-alone-drawing";
import { assetUrl } from "../page-form/asset-url";
import { asBytes, asText, type Handlers } from "./handlers";
import { AUDIO_MIME_BY_EXT, CLIP_EXT, PICTURE_EXT } from "./media-types";

const MiB = 1048576;
const MAX_IMAGE_BYTES = 32 * MiB;
const MAX_AUDIO_BYTES = 50 * MiB;
const MAX_VIDEO_BYTES = 500 * MiB;
const MAX_SHAPE_BYTES = 2 * MiB;
/** For a shape, what `<use>` elements repeat is copied: a few more take the page a minute. */
const MAX_SHAPE_PARTS = 100_000;
/** What comes as bytes, dropped or drawn: GIFs too, unlike an image from a dialog. */
const ADDABLE_BYTES = ["svg", "png", "jpg", "jpeg", "webp", "gif"];

interface FileQuestion {
  title: string;
  button: string;
  filter: string;
  extensions: string[];
  limit: number;
  /** The sentence for a file over the limit. */
  tooLarge: (file: string, megabytes: number) => string;
}

const PICTURE: FileQuestion = {
  title: "Add image",
  button: "Add",
  filter: "Images",
  extensions: Object.keys(PICTURE_EXT),
  limit: MAX_IMAGE_BYTES,
  tooLarge: (file, size) => `${file} is ${size.toFixed(1)}MB — the limit is 32MB`,
};
const VIDEO: FileQuestion = {
  title: "Add a video clip",
  button: "Add",
  filter: "Video and GIF",
  extensions: Object.keys(CLIP_EXT),
  limit: MAX_VIDEO_BYTES,
  tooLarge: (file, size) => `${file} is ${size.toFixed(0)}MB — the limit is 500MB`,
};
const SHAPE: FileQuestion = {
  title: "Add a shape from an SVG file",
  button: "Add",
  filter: "SVG",
  extensions: ["svg"],
  limit: MAX_SHAPE_BYTES,
  tooLarge: (file) => `${file} is over 2MB — too complex to edit as a shape; add it as an image instead`,
};
const AUDIO: FileQuestion = {
  title: "Choose a soundtrack",
  button: "Use",
  filter: "Audio",
  extensions: ["mp3", "m4a", "aac", "wav", "ogg"],
  limit: MAX_AUDIO_BYTES,
  tooLarge: (file, size) => `${file} is ${size.toFixed(1)}MB — the limit is 50MB`,
};

/** Files that a person brings into a design, and bytes that the page has made. */
export const addedFileChannels = (app: App) => ({
  "image:add": async (id) => {
    const file = await chooseFile(app, PICTURE, app.seams.forcedImagePath);
    if (!file) return null;
    const name = basename(file);
    const added = await store(app, id, await readFile(file), { ext: extensionOf(file), source: "upload", name });
    return { ...added, name, mime: PICTURE_EXT[extensionOf(file)] ?? "application/octet-stream" };
  },

  "video:add": async (id) => {
    const file = await chooseFile(app, VIDEO, app.seams.forcedVideoPath);
    if (!file) return null;
    const ext = extensionOf(file);
    const name = basename(file);
    const { ref, url, shared } = await store(app, id, await readFile(file), { ext, source: "upload", name });
    return { ref, url, shared, name, mime: ext === "gif" ? "image/gif" : ext === "webm" ? "video/webm" : "video/mp4" };
  },

  "shape:add": async (id) => {
    const file = await chooseFile(app, SHAPE, app.seams.forcedShapePath);
    if (!file) return null;
    const svg = await readFile(file);
    if (repeatsTooMuch(svg, MAX_SHAPE_PARTS)) throw new Error(`${basename(file)} is too complex to edit as a shape; add it as an image instead`);
    const { url, shared } = await store(app, id, svg, { ext: "svg", source: "upload", name: basename(file) });
    return { url, shared, name: titleOf(file) };
  },

  "audio:add": async (id) => {
    const file = await chooseFile(app, AUDIO, app.seams.forcedAudioPath);
    if (!file) return null;
    const ext = extensionOf(file);
    const mime = AUDIO_MIME_BY_EXT[ext];
    if (!mime) throw new Error(`${ext} is not a supported audio format`);
    const name = titleOf(file);
    const { url, shared, bytes } = await store(app, id, await readFile(file), { ext, source: "upload", name });
    return { url, shared, name, mime, bytes };
  },

  "asset:add-bytes": async (id, data, extension, name) => {
    const ext = asText(extension).toLowerCase();
    if (!ADDABLE_BYTES.includes(ext)) throw new Error(`unsupported type ${ext}`);
    const bytes = asBytes(data);
    if (bytes.length > MAX_IMAGE_BYTES) throw new Error("too large");
    const title = typeof name === "string" ? name.trim() : "";
    const { ref, url, shared } = await store(app, id, bytes, { ext, source: "upload", name: title || undefined });
    return { ref, url, shared };
  },

  "drawings:expect": () => expectDrawings(app.shell),

  "sprite:store": async (id, data, name) => {
    const png = asBytes(data);
    if (png.length === 0) throw new Error("empty sprite sheet");
    const { ref, url, bytes } = await store(app, id, png, { ext: "png", source: "sprite", name: asText(name) || "sprite" });
    return { ref, url, bytes };
  },

  "clipboard:image": async () => {
    const picture = await app.shell.clipboard.readImage();
    if (!picture || picture.png.length === 0) return null;
    return { bytes: picture.png, ext: "png", width: picture.width, height: picture.height };
  },

  "clipboard:drop-image": () => app.shell.clipboard.dropImage(),
}) satisfies Partial<Handlers>;

/** The size is tested before the file is read: an oversized one never reaches memory. */
async function chooseFile(app: App, question: FileQuestion, forced: string | null): Promise<string | null> {
  const { title, button, filter, extensions, limit, tooLarge } = question;
  const file = forced ?? (await askWhatToOpen(app, { title, button, filters: [{ name: filter, extensions }] }))?.[0];
  if (!file) return null;
  const { size } = await stat(file);
  if (size > limit) throw new Error(tooLarge(basename(file), size / MiB));
  return file;
}

async function store(app: App, id: unknown, given: Uint8Array, options: { ext: string; source: "upload" | "sprite"; name?: string }) {
  const { ext, name = "the picture" } = options;
  const data = ext === "svg" ? standAloneDrawing(given) : given;
  const hanging = await hangingDrawings(app.shell, new Map([[`added.${ext}`, data]]));
  if (hanging.length > 0) throw new Error(`could not load ${name}`);
  const { ref, shared, bytes } = await app.vault.addAsset(asText(id), data, options);
  const url = ref && assetUrl(app.vault, ref);
  if (!url) throw new Error("The library could not store that file.");
  return { ref, url, shared, bytes };
}

const extensionOf = (file: string) => extname(file).slice(1).toLowerCase();
const titleOf = (file: string) => basename(file, extname(file));
