import { readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { documentOf, FONT_ID, hashOf, image, label, packageOf, picture, pictureRef, PIXEL } from "../../tests/designs";
import { headlessApp, type HeadlessApp } from "../../tests/headless";

let run: HeadlessApp;
beforeEach(() => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  vi.spyOn(console, "warn").mockImplementation(() => {});
  run = headlessApp();
});
afterEach(() => {
  run.close();
  vi.restoreAllMocks();
});

const [first, second, track] = [picture(1), picture(2), Buffer.from("not really music")];
const font = Buffer.from("not really a font");
const fontRef = `assets/fonts/${hashOf(font)}.ttf`;
const trackRef = `assets/images/${hashOf(track)}.mp3`;
const files = { [pictureRef(first)]: first, [pictureRef(second)]: second, [fontRef]: font, [trackRef]: track };
const urlOf = (ref: string) => `wenu://vault/assets/${ref.split("/")[2]!.slice(0, 2)}/${ref.split("/")[2]}`;

const card = () =>
  documentOf(
    "Card",
    [
      [{ type: "group", id: "g", objects: [image(pictureRef(first)), { type: "rect", fill: { type: "pattern", source: pictureRef(second) } }] }],
      [label("Ana", `'${FONT_ID}', serif`)],
    ],
    { fonts: { [FONT_ID]: fontRef }, music: { url: trackRef, name: "Song" }, grid: { v: [10], h: [] }, print: { width: 5, height: 7, unit: "in" } },
  );

const storedText = (id: string) => readFileSync(join(run.vault.root, "designs", id, "document.json"), "utf8");

test("pages get addresses, and an unchanged design is stored as it was", async () => {
  run.vault.importPackage(packageOf("wenu_card", card(), files, { fontRedistribution: { [FONT_ID]: "forbidden" } }, { source: "orvane" }));
  const page = await run.request("vault:open", "wenu_card");
  expect(JSON.stringify(page.pages)).not.toContain("assets/images");
  expect(page).toMatchObject({
    id: "wenu_card",
    fontUrls: { [FONT_ID]: urlOf(fontRef) },
    fonts: { [FONT_ID]: fontRef },
    music: { url: urlOf(trackRef) },
    controlIconBase: "wenu://app/icons",
    origin: "orvane",
    fontsNotForSharing: [FONT_ID],
  });
  expect(page).not.toHaveProperty("missingAssets");

  expect(await run.request("vault:save", "wenu_card", structuredClone(page))).toMatchObject({ saved: true });
  expect(JSON.parse(storedText("wenu_card"))).toEqual(card());
});

test("a reference whose file is gone stays, is reported, and can be taken out", async () => {
  const words = label("assets/of the estate");
  run.vault.importPackage(packageOf("wenu_card", documentOf("Card", [[image(pictureRef(first)), image(pictureRef(second)), words]], { music: { url: trackRef } }), files));
  for (const deleted of [first, track]) run.vault.removeAsset(hashOf(deleted), { force: true });
  // By somebody who tidied up the folder.
  rmSync(run.vault.resolve(pictureRef(second))!);
  const page = await run.request("vault:open", "wenu_card");
  expect(page.missingAssets).toEqual([pictureRef(first), pictureRef(second), "assets/of the estate", trackRef]);
  expect(page.pages[0]!.elements[0]!.src).toBe(pictureRef(first));

  expect(await run.request("design:drop-missing", "wenu_card")).toEqual({ dropped: 3, cleared: 0 });
  const before = storedText("wenu_card");
  expect(await run.request("design:drop-missing", "wenu_card")).toEqual({ dropped: 0, cleared: 0 });
  expect(storedText("wenu_card")).toBe(before);
});

test("a font that only another design carries is found for a text that uses it", async () => {
  run.vault.importPackage(packageOf("wenu_a", card(), files));
  run.vault.importPackage(packageOf("wenu_b", documentOf("Other", [[label("Luca", FONT_ID)]])));
  expect((await run.request("vault:open", "wenu_b")).fontUrls).toEqual({ [FONT_ID]: urlOf(fontRef) });
});

test.each([
  ["an address of the app's own files", (page: PageDesign) => (page.pages[0]!.elements[0]!.src = "wenu://app/icons/resize_1.png")],
  ["an address with more behind the file", (page: PageDesign) => (page.pages[0]!.elements[0]!.src += "?v=1")],
  ["a file that was never stored", (page: PageDesign) => (page.pages[0]!.elements[0]!.src = `wenu://vault/assets/aa/${"a".repeat(64)}.png`)],
])("a design with %s is refused whole", async (_, change) => {
  run.vault.importPackage(packageOf("wenu_card", documentOf("Card", [[image(pictureRef(first))]]), files));
  const before = storedText("wenu_card");
  const page = await run.request("vault:open", "wenu_card");
  change(page);
  await expect(run.request("vault:save", "wenu_card", page)).rejects.toThrow("1 unresolved shell URL(s) — refusing to save a non-portable document");
  expect(storedText("wenu_card")).toBe(before);
});

test("a design without its terms or its folder of pictures still opens", async () => {
  run.vault.importPackage(packageOf("wenu_card", card(), files));
  rmSync(join(run.vault.root, "assets"), { recursive: true });
  expect((await run.request("vault:open", "wenu_card")).fontsNotForSharing).toEqual([]);
  await expect(run.request("vault:open", "wenu_none")).rejects.toThrow("design wenu_none not found");
});

test("an open design is saved after a picture in it was removed from the library, as other designs name it", async () => {
  const ref = pictureRef(PIXEL);
  run.vault.importPackage(packageOf("wenu_card", documentOf("Card", [[image(ref)]]), { [ref]: PIXEL }));
  const open = await run.request("vault:open", "wenu_card");
  await run.request("picture:remove", hashOf(PIXEL), { force: true });
  expect(await run.request("vault:save", "wenu_card", open)).toMatchObject({ saved: true });
  expect(run.vault.get("wenu_card")!.document.pages[0]!.elements[0]!["src"]).toBe(ref);
  const foreign = { ...open, pages: [{ ...open.pages[0]!, elements: [image(`wenu://vault/assets/aa/${"a".repeat(64)}.png`)] }] };
  await expect(run.request("vault:save", "wenu_card", foreign)).rejects.toThrow("refusing to save");
});
