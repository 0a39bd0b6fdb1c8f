/** What the library keeps: pictures that designs use, and animated ones with their frames. */
import { rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { ElementRecord } from "@wenucraft/design-format";
import { answering } from "../../page-driver/answers";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "a picture put on a page and taken off again can be deleted afterwards",
  "a picture a design still uses is kept, and the designs are named",
  "deleting a picture that is in use names the design first",
  "forcing it through works, and the design says so when it opens",
  "taking them out removes the element, on the saved design, for good",
  "an animated GIF is placed with a sprite sheet beside it",
  "the sheet holds every frame, side by side, at the GIF's own speed",
  "the sprite sheet stays out of the picture library",
  "the GIF check took its picture off the page again",
] as const;
type Run = FrameOf<typeof checks>;

export const storedFiles: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    await unused(frame);
    await inUse(frame);
    await animated(frame);
  },
};

const PIXEL = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==";

async function unused({ scene, check, state }: Run): Promise<void> {
  const seen = await scene(async ({ wenu }, id, base64) => {
    const { ref } = await wenu.addAssetBytes(id, Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0)), "png");
    const hash = /([0-9a-f]{64})/.exec(ref)![1]!;
    const listed = async () => (await wenu.listPictures()).some((row) => row.hash === hash);
    const appeared = await listed();
    await wenu.saveDesign(id, await wenu.loadDesign(id));
    const { removed, usedBy } = await wenu.removePicture(hash);
    const used = (await wenu.listPictures()).find(({ designs }) => designs.length > 0)!;
    const refused = await wenu.removePicture(used.hash);
    const kept = (await wenu.listPictures()).some((row) => row.hash === used.hash);
    return { unused: { appeared, removed, usedBy: usedBy.length, gone: !(await listed()) }, refused, kept };
  }, state.designId, PIXEL);
  const { appeared, removed, usedBy, gone } = seen.unused;
  check("a picture put on a page and taken off again can be deleted afterwards", appeared && removed && usedBy === 0 && gone, JSON.stringify(seen.unused));
  check("a picture a design still uses is kept, and the designs are named", !seen.refused.removed && seen.refused.usedBy.length > 0 && seen.kept, `refused, used by: ${seen.refused.usedBy.map(({ name }) => name).join(", ")}`);
}

async function inUse({ scene, check, app }: Run): Promise<void> {
  const { id, document } = app.vault.createDesign({ name: "Deleted picture", width: 600, height: 600 });
  try {
    const { ref } = await app.vault.addAsset(id, Buffer.from(PIXEL, "base64"), { ext: "png" });
    const picture: ElementRecord = { type: "image", id: "doomed", src: ref, left: 20, top: 20, width: 1, height: 1, scaleX: 80, scaleY: 80 };
    app.vault.updateDocument(id, { ...document, pages: [{ ...document.pages[0]!, elements: [picture] }] });
    const seen = await scene(async ({ wenu }, id, hash) => {
      const { usedBy } = await wenu.removePicture(hash);
      const { removed } = await wenu.removePicture(hash, { force: true });
      const lost = (await wenu.loadDesign(id)).missingAssets?.length ?? 0;
      const { dropped } = await wenu.dropMissingAssets(id);
      const after = await wenu.loadDesign(id);
      return { named: usedBy.map(({ name }) => name), removed, lost, dropped, left: after.pages[0]!.elements.length, quiet: !after.missingAssets?.length };
    }, id, /([0-9a-f]{64})/.exec(ref)![1]!);
    check("deleting a picture that is in use names the design first", seen.named.join() === "Deleted picture", `named: ${JSON.stringify(seen.named)}`);
    check("forcing it through works, and the design says so when it opens", seen.removed && seen.lost === 1, `files it could not find: ${seen.lost}`);
    check("taking them out removes the element, on the saved design, for good", seen.dropped === 1 && seen.left === 0 && seen.quiet, `dropped ${seen.dropped}, ${seen.left} element(s) left`);
  } finally {
    app.vault.remove(id);
  }
}

/** Red, green and blue, each for a twentieth of a second. */
function gif(): Buffer {
  const frame = (colour: number) => {
    // Codes of three bits: clear, sixteen pixels with a clear before the codes grow, end.
    const codes = [4, ...Array.from({ length: 16 }, (_, i) => (i > 0 && i % 2 === 0 ? [4, colour] : [colour])).flat(), 5];
    const bits = codes.map((code) => [code & 1, (code >> 1) & 1, (code >> 2) & 1]).flat();
    const data = Array.from({ length: Math.ceil(bits.length / 8) }, (_, i) => bits.slice(i * 8, i * 8 + 8).reduce((byte, bit, at) => byte | (bit << at), 0));
    return [0x21, 0xf9, 4, 4, 5, 0, 0, 0, 0x2c, 0, 0, 0, 0, 4, 0, 4, 0, 0, 2, data.length, ...data, 0];
  };
  return Buffer.from([
    ...Buffer.from("GIF89a"), 4, 0, 4, 0, 0x91, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0,
    0x21, 0xff, 11, ...Buffer.from("NETSCAPE2.0"), 3, 1, 0, 0, 0, ...[0, 1, 2].flatMap(frame), 0x3b,
  ]);
}

async function animated({ scene, check, app }: Run): Promise<void> {
  const file = join(tmpdir(), `wenu-selftest-${process.pid}.gif`);
  writeFileSync(file, gif());
  try {
    const seen = await answering(app, { forcedVideoPath: file }, () => scene(async ({ showTool, find, need, count, until, objects, wenu, undo }) => {
      await showTool("GIFs", () => find("wenu-video-panel .add-clip"));
      const before = count();
      need("wenu-video-panel .add-clip").click();
      await until(() => count() > before);
      const { type, zunMineType, spriteSrc, zunFrameTime } = objects().at(-1)!;
      const sheet = new Image();
      sheet.crossOrigin = "anonymous";
      sheet.src = spriteSrc ?? "";
      await sheet.decode().catch(() => undefined);
      const surface = Object.assign(document.createElement("canvas"), { width: sheet.naturalWidth, height: sheet.naturalHeight });
      const ctx = surface.getContext("2d")!;
      if (sheet.naturalWidth) ctx.drawImage(sheet, 0, 0);
      const colours = [1, 5, 9].map((x) => [...ctx.getImageData(x, 1, 1, 1).data.slice(0, 3)].join());
      const pictures = await wenu.listPictures();
      await undo();
      return { left: count() - before, type, mime: zunMineType, sprite: spriteSrc?.slice(0, 28), speed: zunFrameTime, size: [sheet.naturalWidth, sheet.naturalHeight], colours, total: pictures.length, sprites: pictures.filter(({ name }) => name?.includes("sprite")).length };
    }));
    check("an animated GIF is placed with a sprite sheet beside it", seen.mime === "image/gif" && seen.sprite?.startsWith("wenu:"), JSON.stringify({ type: seen.type, mime: seen.mime, sprite: seen.sprite }));
    check("the sheet holds every frame, side by side, at the GIF's own speed", seen.speed === 50 && seen.size.join() === "12,4" && seen.colours.join(" ") === "255,0,0 0,255,0 0,0,255", `${seen.size.join("×")}, frames ${seen.colours.join(" ")}, ${seen.speed} ms each`);
    check("the sprite sheet stays out of the picture library", seen.total > 0 && seen.sprites === 0, JSON.stringify({ total: seen.total, sprites: seen.sprites }));
    check("the GIF check took its picture off the page again", seen.left === 0, `${seen.left} object(s) left over`);
  } finally {
    rmSync(file, { force: true });
  }
}
