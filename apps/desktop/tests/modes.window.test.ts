import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { Vault } from "@wenucraft/vault";
import { PNG } from "pngjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { startApp } from "./app";
import { documentOf, label, packageOf } from "./designs";

let folder: string;
let told: string[];
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "wenu-modes-"));
  told = [];
  vi.spyOn(console, "log").mockImplementation((line: string) => void told.push(line));
  vi.spyOn(process.stdout, "write").mockReturnValue(true);
});
afterEach(() => {
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

test("one command makes a sheet of stickers from a folder of pictures", async () => {
  const library = join(folder, "library");
  const pictures = join(folder, "stickers");
  mkdirSync(pictures);
  // The last one comes in at half the page, and is as wide as the others all the same.
  for (const [name, width, height] of [["a.png", 40, 20], ["b.PNG", 20, 40], ["c.png", 3000, 1500]] as const) {
    writeFileSync(join(pictures, name), PNG.sync.write(new PNG({ width, height })));
  }
  writeFileSync(join(pictures, "notes.txt"), "");

  const sheet = ["--sheet", `--sheet-from=${pictures}`, `--sheet-out=${folder}`, "--sheet-title=Stickers", "--sheet-cols=2", "--sheet-size=1000x500px"];
  await expect(startApp({ library, args: sheet })).rejects.toThrow("ended with code 0");
  const vault = Vault.open(library);
  const [made] = vault.list();
  const { elements } = vault.get(made!.id)!.document.pages[0]!;
  vault.close();
  expect(made).toMatchObject({ name: "Stickers", width: 1000, height: 500 });
  // Cells of 430 × 220: the longer sides are 82 % of 220.
  const boxes = elements.map((element) => {
    const [left, top, width, height, scaleX, scaleY] = ["left", "top", "width", "height", "scaleX", "scaleY"].map((name) => element[name] as number);
    const sides = [width! * scaleX!, height! * scaleY!] as const;
    return [left! + sides[0] / 2, top! + sides[1] / 2, ...sides].map(Math.round);
  });
  expect(boxes).toEqual([[285, 140, 180, 90], [715, 140, 90, 180], [285, 360, 180, 90]]);
});

test("one command takes the pictures of the app, with a design from a file", async () => {
  const card = join(folder, "card.wenu");
  writeFileSync(card, packageOf("wenu_card", documentOf("Card", [[label("Ana")]])));
  const args = ["--press", `--press-out=${folder}`, `--press-import=${join(folder, "none.wenu")}`, `--press-import=${card}`, "--press-design=CARD"];
  await expect(startApp({ args })).rejects.toThrow("ended with code 0");
  const pictures = ["editor", "export-pdf", "fonts", "library", "new-design", "outlines-and-shadows", "shapes", "text-selected", "text-style", "transformation"];
  expect(readdirSync(folder).filter((file) => file.endsWith(".png")).sort()).toEqual(pictures.map((name) => `${name}.png`));
  expect(told).toContain('  imported "Card"');
});
