import { expect, test } from "vitest";
import { ExportBlockedError, exportPackage } from "./export-package";
import type { PackageContents } from "./package";
import { readPackage } from "./read-package";

const shared = "a".repeat(64);
const secret = "b".repeat(64);

const stored = (): PackageContents => ({
  manifest: { format: "wenu", formatVersion: 1, id: "wenu_a", name: "A", width: 1, height: 1, unit: "px", dpi: 300, pageCount: 1, createdAt: "then", modifiedAt: "then", generator: "Wenucraft", origin: { source: "orvane" } },
  document: {
    name: "A",
    width: 1,
    height: 1,
    unit: "px",
    dpi: 300,
    pages: [{ page_num: 1, elements: [], background: null }],
    fonts: { kept: `assets/fonts/${shared}.ttf`, twin: `assets/fonts/${shared}.ttf`, shop: `assets/fonts/${secret}.ttf` },
  },
  license: { resale: "forbidden", author: "Mia", fontRedistribution: { kept: "allowed", shop: "allowed" } },
  // The shop's font was first stored under another extension.
  assets: new Map([[`assets/fonts/${shared}.ttf`, Buffer.from("shared")], [`assets/fonts/${secret}.otf`, Buffer.from("secret")]]),
  thumbnails: new Map(),
});

test("fonts that must not travel stay at home, and the terms say so", () => {
  const pkg = stored();
  const { bytes, report } = exportPackage(pkg, { omitFonts: ["twin", "shop", "stranger"], author: "Ben", notes: "For you" });
  expect(pkg).toEqual(stored());

  const read = readPackage(bytes);
  expect([...read.assets.keys()]).toEqual([`assets/fonts/${shared}.ttf`]);
  expect(read.document.fonts).toEqual({ kept: `assets/fonts/${shared}.ttf` });
  expect(read.license).toEqual({
    resale: "forbidden",
    author: "Ben",
    notes: "For you",
    fontRedistribution: { kept: "unknown", twin: "forbidden", shop: "forbidden" },
  });
  expect(read.manifest).toMatchObject({ createdAt: "then", generator: "Wenucraft export", origin: { source: "orvane" } });
  expect(report).toEqual({
    bytes: bytes.length,
    assets: 1,
    fonts: 1,
    fontWarnings: [{ font: "kept", right: "unknown" }],
    fontsOmitted: ["twin", "shop"],
    missing: [],
    selfContained: true,
  });
});

test("a strict export refuses a font that is forbidden", () => {
  const fontRights = { kept: "forbidden", twin: "allowed" } as const;
  expect(() => exportPackage(stored(), { fontRights, strict: true })).toThrow(new ExportBlockedError("1 font(s) are marked non-redistributable: kept"));
  expect(exportPackage(stored(), { fontRights }).report.fontWarnings).toEqual([
    { font: "kept", right: "forbidden" },
    { font: "shop", right: "unknown" },
  ]);
});
