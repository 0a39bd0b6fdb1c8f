import type { model } from "@wenucraft/canvas-engine";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { type InPage, inPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { documentOf, FONT_ID, fontOf, hashOf, image, label, packageOf, picture, pictureRef } from "./designs";
import { open } from "./editor";

let run: RunningApp;
let page: InPage;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
  const font = fontOf(0xe9, 0x1000);
  const ref = `assets/fonts/${hashOf(font)}.ttf`;
  const text = { ...label("Caf", FONT_ID), id: "text", zunElementType: "text" };
  await run.app.vault.importPackage(packageOf("wenu_Font", documentOf("Font", [[text]], { fonts: { [FONT_ID]: ref } }), { [ref]: font }));
  page = inPage(run.window);
  await run.window.reload();
  await open(page, "Font");
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

test("a font's characters are found and put into the text, one after another; a long list grows as it is scrolled", async () => {
  await page(({ selectById }) => selectById("text"));
  await run.click("wenu-text-style .glyphs");
  const glyphs = () => page(({ all }) => all(".glyph").length);
  await vi.waitFor(async () => expect(await glyphs()).toBeGreaterThan(0));
  const first = await glyphs();
  expect(first).toBeLessThan(3000);
  await page(({ need }) => need("wenu-glyphs-dialog .scroll").scrollTo(0, 1e6));
  await vi.waitFor(async () => expect(await glyphs()).toBeGreaterThan(first));

  await run.click(".glyph-search");
  await run.window.input.text("é");
  await vi.waitFor(async () => expect(await glyphs()).toBe(1));
  // Behind the list, nobody would see that a double click put in two.
  await run.click(".glyph", 2);
  await run.click(".glyph");
  const text = () => page(({ canvas }) => (canvas().getObjects()[0] as unknown as { text: string }).text);
  await vi.waitFor(async () => expect(await text()).toBe("Caféé"));
  await run.click("wenu-glyphs-dialog .actions button");
  await vi.waitFor(async () => expect(await page(({ find }) => find("wenu-glyphs-dialog"))).toBeNull());
  await run.window.input.key("KeyZ", ["control"]);
  await vi.waitFor(async () => expect(await text()).toBe("Café"));

  // While the text is typed into, at its caret.
  await page(({ canvas }) => {
    const object = canvas().getObjects()[0] as model.Textbox;
    canvas().setActiveObject(object);
    object.enterEditing();
    object.setSelectionStart(1);
    object.setSelectionEnd(2);
  });
  await run.click("wenu-text-style .glyphs");
  await run.click(".glyph");
  await vi.waitFor(async () => expect(await text()).toBe("C÷fé"));
  await run.click("wenu-glyphs-dialog .actions button");
  await vi.waitFor(async () => expect(await page(({ find }) => find("wenu-glyphs-dialog"))).toBeNull());
  await run.window.input.text("x");
  await vi.waitFor(async () => expect(await text()).toBe("C÷xfé"));
});

test.each([
  ["a font's characters", ".glyphs"],
  ["the library's pictures", ".add-bg"],
])("while %s are read, none of them comes under the mouse of whoever closes the dialog", async (_, opener) => {
  const files = Object.fromEntries(Array.from({ length: 20 }, (_, number) => [pictureRef(picture(number)), picture(number)]));
  await run.app.vault.importPackage(packageOf("wenu_Album", documentOf("Album", [Object.keys(files).map(image)]), files));
  const met = await page(async ({ select, selectById, need, until, find }, opener) => {
    await (opener === ".glyphs" ? selectById("text") : select());
    await until(() => find(`wenu-inspector ${opener}`));
    need(`wenu-inspector ${opener}`).click();
    // Reading may take no longer than a frame or two.
    while (!find("dialog .actions button")) await new Promise(requestAnimationFrame);
    const { left, top } = need("dialog .actions button").getBoundingClientRect();
    await until(() => find("dialog :is(.glyph, .picture)"));
    const under = document.elementFromPoint(left + 5, top + 5)!;
    need("dialog .actions button").click();
    return under.closest(".glyph, .picture")?.className;
  }, opener);
  expect(met).toBeUndefined();
});
