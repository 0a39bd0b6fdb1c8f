import type { DesignDocument, ElementRecord } from "@wenucraft/design-format";
import { sha256HexSync, writePackage, type DesignTerms, type PackageManifest } from "@wenucraft/package-io";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { Vault } from "../src";

export function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "wenu-vault-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

/** A library in a folder of its own, closed and deleted when the test ends. */
export function openLibrary(root = temporaryFolder()): Vault {
  const vault = Vault.open(root);
  onTestFinished(() => vault.close());
  return vault;
}

export function reopen(vault: Vault): Vault {
  vault.close();
  return openLibrary(vault.root);
}

export const file = (content: string, folder: string, ext: string): { ref: string; bytes: Buffer; hash: string } => {
  const bytes = Buffer.from(content);
  const hash = sha256HexSync(bytes);
  return { ref: `assets/${folder}/${hash}.${ext}`, bytes, hash };
};
export const picture = (content: string) => file(content, "images", "png");
export const font = (content: string) => file(content, "fonts", "ttf");

export interface PackageParts {
  id?: string;
  name?: string;
  elements?: ElementRecord[];
  fonts?: Record<string, string>;
  files?: { ref: string; bytes: Uint8Array }[];
  manifest?: Partial<PackageManifest>;
  document?: Partial<DesignDocument>;
  license?: DesignTerms;
}

/** A package's bytes; its pictures are elements of its one page unless other elements are given. */
export function packageOf({ id = "wenu_one", name = "One", files = [], fonts, license, ...parts }: PackageParts = {}): Buffer {
  const elements = parts.elements ?? files.map(({ ref }) => ({ type: "image", src: ref }));
  const size = { width: 100, height: 200, unit: "px", dpi: 300 };
  return writePackage({
    manifest: { format: "wenu", formatVersion: 1, id, name, ...size, pageCount: 1, createdAt: "2020-01-01T00:00:00.000Z", modifiedAt: "2020-01-02T00:00:00.000Z", generator: "test", ...parts.manifest },
    document: { name, ...size, pages: [{ page_num: 1, elements, background: null }], ...(fonts && { fonts }), ...parts.document },
    license,
    assets: new Map(files.map(({ ref, bytes }) => [ref, bytes])),
    thumbnails: new Map(),
  });
}
