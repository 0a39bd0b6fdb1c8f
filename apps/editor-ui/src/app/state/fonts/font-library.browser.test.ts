import { Injector, runInInjectionContext } from "@angular/core";
import type { AddedFont } from "@wenucraft/bridge";
import { expect, test } from "vitest";
import fredoka from "@fontsource/fredoka/files/fredoka-latin-400-normal.woff2?url";
import { PLATFORM_BRIDGE } from "../platform-bridge";
import { FontLibrary } from "./font-library";
import { FontRegistry } from "./font-registry";

const font = (name: string, url: string): AddedFont => ({ family: `zunFont${name}`, name, url, source: "upload", usedBy: 0, shared: false });
const [good, other, bad] = [font("Fredoka", fredoka), font("Fred", fredoka), font("Odd", "data:,odd")];

test.each<[string, AddedFont[] | null]>([
  ["", null],
  ["Added 1 font.", [good]],
  ["Odd could not be loaded.", [bad]],
  ["Added 2 fonts. Odd could not be loaded.", [good, bad, other]],
])("of fonts that are added, those count that the browser takes: “%s”", async (note, added) => {
  const host = { addFonts: async () => added, listFonts: async () => added ?? [] };
  const providers = [{ provide: PLATFORM_BRIDGE, useValue: host }, { provide: FontRegistry, useValue: new FontRegistry() }];
  const library = runInInjectionContext(Injector.create({ providers }), () => new FontLibrary());
  expect(await library.add()).toEqual({ usable: (added ?? []).filter((one) => one !== bad), refused: (added ?? []).filter((one) => one === bad), note });
});
