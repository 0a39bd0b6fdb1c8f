import { expect, test, vi } from "vitest";
import fredoka from "@fontsource/fredoka/files/fredoka-latin-400-normal.woff2?url";
import { FontRegistry } from "./font-registry";

test("a library font loads once for all who ask, and again after a failure", async () => {
  const registry = new FontRegistry();
  registry.setLibrary([{ family: "zunFontA", name: "Fredoka", url: fredoka }, { family: "zunFontB", name: "Lost", url: "/lost.woff2" }]);
  const load = vi.spyOn(FontFace.prototype, "load");
  expect(await Promise.all([registry.ensure("zunFontA"), registry.ensure("zunFontA")])).toEqual([true, true]);
  expect(load).toHaveBeenCalledOnce();
  expect(document.fonts.check("12px zunFontA")).toBe(true);
  expect([await registry.ensure("zunFontB"), await registry.ensure("zunFontB"), await registry.ensure("Unknown")]).toEqual([false, false, false]);
  expect(load).toHaveBeenCalledTimes(3);
  expect(registry.available()).toEqual(["zunFontA"]);
  expect(registry.label('"zunFontA", serif')).toBe("Fredoka");
});

test("a design's fonts load before its pages are drawn; what is missing is told", async () => {
  const registry = new FontRegistry();
  expect(await registry.register({ zunFontC: fredoka, zunFontD: "/lost.woff2" })).toEqual({ ok: ["zunFontC"], failed: ["zunFontD"] });
  expect(registry.isLoaded("zunFontC")).toBe(true);
  expect(globalThis.fontsLoaded).toMatchObject({ zunFontC: true });
  expect(registry.urlOf("zunFontD")).toBe("/lost.woff2");
});
