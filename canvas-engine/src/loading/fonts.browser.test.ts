import { beforeEach, expect, it, vi } from "vitest";
import type { ElementRecord } from "../model";
import { Fonts } from "./fonts";

const text = (fontFamily: string): ElementRecord => ({ type: "textbox", zunElementType: "text", fontFamily });
const requests = () => [...document.head.querySelectorAll("link")].map(({ href }) => href).filter((href) => href.includes("get-fonts-css"));

beforeEach(() => {
  globalThis.fontsLoaded = { "My Font": true };
  document.head.querySelectorAll("link").forEach((link) => link.remove());
});

it("reads a font stack", () => {
  expect(Fonts.parseFontStack(`'zunFontA', "My Font" ,serif,`)).toEqual(["zunFontA", "My Font", "serif"]);
  expect(Fonts.parseFontStack(undefined)).toEqual([]);
});

it("asks for nothing while a page's fonts are the system's or registered, or stand inside a group", async () => {
  await Fonts.awaitFontsLoaded([text("serif, 'My Font'"), { type: "group", objects: [text("zunFontA")] }]);
  expect(requests()).toEqual([]);
});

it("asks once for what is missing, then gives it up", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const page = [text("ZUNFONTA, My Font, serif"), text("'ZUNFONTA', zunFontB")];
  await Fonts.awaitFontsLoaded(page);
  await Fonts.awaitFontsLoaded(page);
  expect(requests()).toEqual([expect.stringMatching(/\?family=ZUNFONTA\|zunFontB$/)]);
  expect(warn).toHaveBeenCalledExactlyOnceWith("fonts unavailable, using fallbacks:", "ZUNFONTA, zunFontB");
});
