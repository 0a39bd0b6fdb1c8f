import { Canvas as Engine, canvasOf, type ElementRecord, type model } from "@wenucraft/canvas-engine";

/** Draws a page as an export does. */
export async function drawPage(objects: object[], { background = "#ffffff", width = 200, height = 200 } = {}): Promise<model.Canvas> {
  document.body.innerHTML = '<canvas id="c"></canvas>';
  const engine = new Engine();
  engine.setConfig({ enableContextMenu: false });
  return engine.draw("c", { width, height, zoom: 1, objects: objects as ElementRecord[], background, backgroundImage: null });
}

export async function pixelsOf(svg: string, width: number, height: number): Promise<ImageData> {
  const picture = new Image();
  picture.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
  await picture.decode();
  const [, ctx] = canvasOf(width, height);
  ctx.drawImage(picture, 0, 0, width, height);
  return ctx.getImageData(0, 0, width, height);
}

/** How many pixels in a thousand differ clearly; edges may be smoothed in another way. */
export function difference(a: ImageData, b: ImageData): number {
  let pixels = 0;
  for (let i = 0; i < a.data.length; i += 4) {
    if ([0, 1, 2, 3].some((channel) => Math.abs(a.data[i + channel]! - b.data[i + channel]!) > 60)) pixels++;
  }
  return (1000 * pixels) / (a.width * a.height);
}
