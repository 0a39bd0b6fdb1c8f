/** Loads the faces that a design brings. Unlike in the editor, one that is missing ends the drawing: nobody would see the wrong letters in time. */
export async function registerFonts(fontUrls: Record<string, string> = {}): Promise<void> {
  const registry = (globalThis.fontsLoaded ??= {});
  const families = Object.entries(fontUrls);
  console.log(`registering ${families.length} font(s)`);
  await Promise.all(
    families.map(async ([family, url]) => {
      const face = new FontFace(family, `url(${JSON.stringify(url)})`);
      await face.load().catch((reason: Error) => {
        throw new Error(`The font ${family} could not be loaded: ${reason.message}`);
      });
      document.fonts.add(face);
      registry[family] = true;
    }),
  );
  await document.fonts.ready;
}
