import { cache, type ElementRecord } from "../model";

const SHEET_LIMIT_MS = 8_000;
const FACE_LIMIT_MS = 10_000;

const FACES = ["", "bold ", "italic ", "italic bold "];

/** Sees to it that the fonts of a page can be drawn, or are given up: no draw waits for them without end. */
export const Fonts = {
  /** The families of a font stack, wanted one first. */
  parseFontStack(family?: unknown): string[] {
    return (typeof family === "string" ? family : "")
      .split(",")
      .map((name) => name.trim().replace(/^["']/, "").replace(/["']$/, ""))
      .filter(Boolean);
  },

  /** A family that a host provides; every other one the system has, or it is drawn by the next of its stack. */
  isManagedFont: (family: string): boolean => /^zunFont/i.test(family),

  isFontLoaded: (family: string): boolean => Object.hasOwn(registry(), family),

  getFontsFamilyListNotLoaded(elements: ElementRecord[]): string[] {
    const stacks = elements
      .filter(({ zunElementType, fontFamily }) => zunElementType === "text" && !Fonts.isFontLoaded(String(fontFamily)))
      .flatMap(({ fontFamily }) => Fonts.parseFontStack(fontFamily));
    return [...new Set(stacks)].filter((family) => Fonts.isManagedFont(family) && !Fonts.isFontLoaded(family));
  },

  /** Asks the host's page for the fonts; true when it serves them. */
  insertFontStylesheetLink(fonts: string[]): Promise<boolean> {
    const link = document.createElement("link");
    link.rel = "stylesheet";
    link.href = `/fonts/get-fonts-css?family=${fonts.map(encodeURIComponent).join("|")}`;
    return new Promise((resolve) => {
      const timer = setTimeout(() => resolve(false), SHEET_LIMIT_MS);
      const settle = (served: boolean) => () => {
        clearTimeout(timer);
        resolve(served);
      };
      link.onload = settle(true);
      link.onerror = settle(false);
      document.head.append(link);
    });
  },

  /** Waits for every face of the fonts, all at once; those that don't arrive in time are left out. */
  async isAllFontsLoad(fonts: string[]): Promise<true> {
    const missing = fonts.filter((family) => !Fonts.isFontLoaded(family));
    await Promise.all(missing.flatMap((family) => FACES.map((face) => loadFace(family, face))));
    // Letters may have been measured in a fallback font before.
    cache.clearFontCache();
    return true;
  },

  async awaitFontsLoaded(elements: ElementRecord[]): Promise<void> {
    const missing = Fonts.getFontsFamilyListNotLoaded(elements);
    if (missing.length === 0) return;
    if (await Fonts.insertFontStylesheetLink(missing)) {
      await Fonts.isAllFontsLoad(missing);
      return;
    }
    console.warn("fonts unavailable, using fallbacks:", missing.join(", "));
    missing.forEach(register);
  },
};

const registry = () => (globalThis.fontsLoaded ??= {});

const register = (family: string) => {
  registry()[family] = 1;
};

async function loadFace(family: string, face: string): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<FontFace[]>((resolve) => {
    timer = setTimeout(() => resolve([]), FACE_LIMIT_MS);
  });
  try {
    const faces = await Promise.race([document.fonts.load(`${face}16px "${family}"`), late]);
    if (faces.length > 0) register(family);
  } catch {
    // A face whose file can't be read is one that doesn't arrive.
  } finally {
    clearTimeout(timer);
  }
}
