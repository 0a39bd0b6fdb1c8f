import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { ElementRecord } from "@wenucraft/design-format";
import type { App } from "../../app";
import { benchOut, type Frame } from "../frame";

/** Takes a picture of the window when the page's scene asks for it by a flag; gives up after ten seconds. */
export async function maskShot({ app, win }: Frame): Promise<void> {
  for (let i = 0; i < 100; i += 1) {
    await new Promise((done) => setTimeout(done, 100));
    if (!(await win.evaluate<boolean>("globalThis.__maskShot === true"))) continue;
    writeFileSync(join(benchOut(app), "app-mask.png"), await win.capture());
    await win.evaluate("globalThis.__maskShot = false");
    return;
  }
}

/** How the library keeps a masked picture and an SVG shape. */
export function storedMask(app: App, designId: string, masked: { imageId: string; textId: string }): { clip: boolean; shapeSrc: string | null } {
  const elements = app.vault.get(designId)?.document.pages[0]?.elements ?? [];
  const clip = elements.find(({ id }) => String(id) === masked.imageId)?.clipPath as ElementRecord | undefined;
  const shape = elements.find((element) => element["zunMineType"] === "image/svg+xml");
  return { clip: clip?.id === masked.textId && clip["absolutePositioned"] === true, shapeSrc: (shape?.["zunShapeSrc"] as string) || null };
}
