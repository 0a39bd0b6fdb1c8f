import type { ElementRecord } from "@wenucraft/design-format";
import type { App } from "../../app";
import type { PageTools } from "../../page-driver/page-tools";

/** How the library keeps a picture that shows through a text, and a shape from an SVG file. */
export function storedMask(app: App, designId: string, ids: { imageId: string; textId: string; shapeId: string }): { clip: boolean; shapeSrc: string | null } {
  const elements = app.vault.get(designId)?.document.pages[0]?.elements ?? [];
  const byId = (wanted: string) => elements.find(({ id }) => String(id) === wanted);
  const clip = byId(ids.imageId)?.clipPath as ElementRecord | undefined;
  return { clip: clip?.id === ids.textId && clip["absolutePositioned"] === true, shapeSrc: (byId(ids.shapeId)?.["zunShapeSrc"] as string) || null };
}

/** Two places on the page, as shares of its sides: in a stroke of a text's letters, and close beside it. */
export function placesAtLetter({ byId, canvas }: PageTools, textId: string) {
  const text = byId(textId)!;
  const drawn = text.toCanvasElement({ enableRetinaScaling: false });
  const { data } = drawn.getContext("2d")!.getImageData(0, 0, drawn.width, drawn.height);
  const isInk = (x: number, y: number) => data[(y * drawn.width + x) * 4 + 3] === 255;
  const around = [-2, -1, 0, 1, 2];
  const isStroke = (x: number, y: number) => around.every((dy) => around.every((dx) => isInk(x + dx, y + dy)));
  const found = Array.from({ length: drawn.width * drawn.height }, (_, i) => [i % drawn.width, Math.floor(i / drawn.width)] as const).find(([x, y]) => isStroke(x, y));
  if (!found) throw new Error("the text shows no letters");
  const [x, y] = found;
  let outside = x;
  while (isInk(outside, y)) outside -= 1;
  const box = text.getBoundingRect();
  const place = (column: number) => ({ x: ((box.left + column) * canvas().getZoom()) / canvas().getWidth(), y: ((box.top + y) * canvas().getZoom()) / canvas().getHeight() });
  return { inside: place(x), beside: place(outside - 4) };
}
