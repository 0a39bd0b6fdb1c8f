/*
 * Lays out a few small packages in a temporary folder and checks which notices a bundle of them
 * yields. A made-up bundle lists its input files, packagesIn turns these into package folders, and
 * noticesOf joins their notices into one text. The steps share the folder, so their order counts:
 * a missing notice has to throw before it is written.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { expect, test } from "vitest";
import { noticesOf, packagesIn } from "./notices.mjs";

test("whatever is in a bundle brings its licence notice into a packaged copy, or there is none", () => {
  const folder = mkdtempSync(join(tmpdir(), "wenu-notices-"));
  const write = (path: string, text: string) => {
    mkdirSync(dirname(join(folder, path)), { recursive: true });
    writeFileSync(join(folder, path), text);
  };
  try {
    write("node_modules/drawing/package.json", '{ "name": "drawing", "version": "1.2.0" }');
    write("node_modules/drawing/LICENSE.md", "Copyright Ana");
    write("node_modules/drawing/node_modules/@ben/maths/package.json", '{ "name": "@ben/maths", "version": "3.0.0" }');
    write("notices/icons.txt", "Copyright Cleo");
    write("node/LICENSE", "Copyright Dana");
    const bundle = (...files: string[]) => ({ outputs: { "main.js": { inputs: Object.fromEntries(files.map((file) => [file, {}])) } } });
    const notices = (...files: string[]) => noticesOf(packagesIn(bundle(...files), join(folder, "app")), join(folder, "notices"), join(folder, "node/LICENSE"));

    // Cut to “../node_modules/drawing”, without “css:”, which resolved from “app” is the folder
    // written above.
    const drawing = "css:../node_modules/drawing/look.css";
    const maths = "../node_modules/drawing/node_modules/@ben/maths/sum.js";
    expect(notices("src/main.ts", drawing)).toMatch(/drawing 1\.2\.0\n=+\n\nCopyright Ana\n[^]*Copyright Cleo\n[^]*Node\.js v[\d.]+\n=+\n\nCopyright Dana/);
    expect(() => notices(drawing, maths)).toThrow("@ben/maths brings no licence notice");
    write("notices/maths.txt", "Copyright Ben");
    expect(notices(drawing, maths)).toContain("Copyright Ben");
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
});
