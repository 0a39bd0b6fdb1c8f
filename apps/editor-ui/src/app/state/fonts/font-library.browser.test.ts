import { Injector, runInInjectionContext } from "@angular/core";
import type { AddedFont } from "@wenucraft/bridge";
import { expect, test } from "vitest";
import fredoka from "@fontsource/fredoka/files/fredoka-latin-400-normal.woff2?url";
import { PLATFORM_BRIDGE } from "../platform-bridge";
import { FontLibrary } from "./font-library";
import { FontRegistry } from "./font-registry";

const font = (name: string, url: string): AddedFont => ({ family: `zunFont${name}`, name, url, source: "upload", usedBy: 0, shared: false });
const [good, other, bad] = [font("Fredoka", fredoka), font("Fred", fredoka), font("Odd", `data:,${"ab".repeat(32)}`)];
const known = { ...font("Old", `data:,${"cd".repeat(32)}`), shared: true };

test.each<[string, AddedFont[] | null, AddedFont[]]>([
  ["", null, []],
  ["Added 1 font.", [good], []],
  ["Odd could not be loaded.", [bad], [bad]],
  ["Added 2 fonts. Odd, Old could not be loaded.", [good, bad, known, other], [bad, known]],
])("of fonts that are added, those count and stay that the browser takes: “%s”", async (note, added, refused) => {
  let listed = added ?? [];
  const host = {
    addFonts: async () => added,
    listFonts: async () => listed,
    removePicture: async (hash: string) => void (listed = listed.filter(({ url }) => !url.includes(hash))),
  };
  const providers = [{ provide: PLATFORM_BRIDGE, useValue: host }, { provide: FontRegistry, useValue: new FontRegistry() }];
  const library = runInInjectionContext(Injector.create({ providers }), () => new FontLibrary());
  const usable = (added ?? []).filter((one) => !refused.includes(one));
  expect(await library.add()).toEqual({ usable, refused, note });
  // What lay there before stays.
  expect(library.fonts()).toEqual((added ?? []).filter((one) => one !== bad));
});
