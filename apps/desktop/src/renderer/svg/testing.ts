import { Canvas as Engine, canvasOf, filterAsShown, type ElementRecord, type model } from "@wenucraft/canvas-engine";

/** Draws a page as an export does. */
export async function drawPage(objects: object[], { background = "#ffffff", width = 200, height = 200 } = {}): Promise<model.Canvas> {
  document.body.innerHTML = '<canvas id="c"></canvas>';
  filterAsShown(true);
  const engine = new Engine();
  engine.setConfig({ enableContextMenu: false });
  return engine.draw("c", { width, height, zoom: 1, objects: objects as ElementRecord[], background, backgroundImage: null });
}

export const pixelsOf = (svg: string, width: number, height: number): Promise<ImageData> => pixelsIn(`data:image/svg+xml,${encodeURIComponent(svg)}`, width, height);

export async function pixelsIn(url: string | Promise<string>, width: number, height: number): Promise<ImageData> {
  const picture = new Image();
  picture.src = await url;
  await picture.decode();
  const [, ctx] = canvasOf(width, height);
  ctx.drawImage(picture, 0, 0, width, height);
  return ctx.getImageData(0, 0, width, height);
}

/** How many pixels in a thousand have no like beside their place in the other picture: edges may be smoothed in another way. */
export function difference(a: ImageData, b: ImageData): number {
  const { width, height } = a;
  let pixels = 0;
  for (let y = 1; y < height - 1; y++) {
    for (let x = 1; x < width - 1; x++) {
      if (!hasLike(a, x, y, b) || !hasLike(b, x, y, a)) pixels++;
    }
  }
  return (1000 * pixels) / (width * height);
}

const AROUND = [-1, 0, 1];

function hasLike(one: ImageData, x: number, y: number, other: ImageData): boolean {
  const at = 4 * (y * one.width + x);
  const isLike = (place: number) => [0, 1, 2, 3].every((channel) => Math.abs(one.data[at + channel]! - other.data[place + channel]!) < 50);
  return AROUND.some((dy) => AROUND.some((dx) => isLike(at + 4 * (dy * one.width + dx))));
}
