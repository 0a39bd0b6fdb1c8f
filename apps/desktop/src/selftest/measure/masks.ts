import type { ElementRecord } from "@wenucraft/design-format";
import type { App } from "../../app";

/** How the library keeps a picture that shows through a text, and a shape from an SVG file. */
export function storedMask(app: App, designId: string, ids: { imageId: string; textId: string; shapeId: string }): { clip: boolean; shapeSrc: string | null } {
  const elements = app.vault.get(designId)?.document.pages[0]?.elements ?? [];
  const byId = (wanted: string) => elements.find(({ id }) => String(id) === wanted);
  const clip = byId(ids.imageId)?.clipPath as ElementRecord | undefined;
  return { clip: clip?.id === ids.textId && clip["absolutePositioned"] === true, shapeSrc: (byId(ids.shapeId)?.["zunShapeSrc"] as string) || null };
}
