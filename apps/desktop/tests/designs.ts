import { createHash } from "node:crypto";
import type { DesignDocument, ElementRecord } from "@wenucraft/design-format";
import { writePackage, type DesignTerms, type PackageManifest } from "@wenucraft/package-io";

/** The smallest picture there is: one pixel. */
export const PIXEL = Buffer.from("iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==", "base64");

/** A drawing of nine levels that each repeat the one before: no browser comes to its end. */
export const ENDLESS = Buffer.from(`<svg>${Array.from({ length: 9 }, (_, level) => `<g id="g${level}">${`<use href="#g${level - 1}"/>`.repeat(12)}</g>`).join("")}</svg>`);

export const FONT_ID = "zunFont0123456789abcdef01234567";

export const hashOf = (bytes: Uint8Array) => createHash("sha256").update(bytes).digest("hex");

/** A picture that differs from every other of these. */
export const picture = (number: number) => Buffer.concat([PIXEL, Buffer.from(`#${number}`)]);

export const pictureRef = (bytes: Uint8Array) => `assets/images/${hashOf(bytes)}.png`;

export const image = (src: string): ElementRecord => ({ type: "image", id: hashOf(Buffer.from(src)).slice(0, 24), left: 10, top: 10, width: 1, height: 1, scaleX: 40, scaleY: 40, src });

export const label = (text: string, fontFamily = "Arial"): ElementRecord => ({ type: "textbox", id: hashOf(Buffer.from(text)).slice(0, 24), text, fontFamily, left: 20, top: 60, width: 200, fontSize: 24, fill: "#222222", styles: {} });

export const shape = (id: string, left: number): ElementRecord => ({ type: "rect", id, left, top: 300, width: 100, height: 100, fill: "#cc3300", zunElementType: "shape" });

export function documentOf(name: string, pages: ElementRecord[][], more: Partial<DesignDocument> = {}): DesignDocument {
  return {
    name, width: 500, height: 700, unit: "px", dpi: 300,
    pages: pages.map((elements, index) => ({ page_num: index + 1, elements, background: "#ffffff" })),
    fonts: {},
    ...more,
  };
}

/** The bytes of a `.wenu` file with this document and these files in it. */
export function packageOf(id: string, document: DesignDocument, files: Record<string, Uint8Array> = {}, license?: DesignTerms, origin: PackageManifest["origin"] = { source: "local" }): Buffer {
  const { name, width, height, unit, dpi, pages } = document;
  const manifest: PackageManifest = {
    format: "wenu", formatVersion: 1, id, name, width, height, unit, dpi, pageCount: pages.length,
    createdAt: "2024-05-01T10:00:00.000Z", modifiedAt: "2024-05-01T10:00:00.000Z", generator: "Wenucraft", origin,
  };
  return writePackage({ manifest, document, license, assets: new Map(Object.entries(files)), thumbnails: new Map() });
}

/** A font file that maps all characters from one code to another, and holds nothing else. */
export function fontOf(first: number, last: number): Buffer {
  const bytes = Buffer.alloc(28 + 12 + 28);
  bytes.writeUInt32BE(0x00010000, 0);
  bytes.writeUInt16BE(1, 4);
  bytes.write("cmap", 12, "latin1");
  bytes.writeUInt32BE(28, 20);
  bytes.writeUInt32BE(40, 24);
  // One table of whole codes, in one group.
  [0, 1, 3, 10].forEach((value, i) => bytes.writeUInt16BE(value, 28 + 2 * i));
  bytes.writeUInt32BE(12, 36);
  bytes.writeUInt16BE(12, 40);
  [28, 0, 1, first, last, 1].forEach((value, i) => bytes.writeUInt32BE(value, 44 + 4 * i));
  return bytes;
}
