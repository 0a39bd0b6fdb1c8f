import { canvasOf } from "@wenucraft/canvas-engine";
import { expect, test } from "vitest";
import { encodePicture } from "./encode-picture";

test("a JPG is white where the drawing is see-through, and its thin lines are as bright", async () => {
  const [drawing, ctx] = canvasOf(60, 60);
  ctx.fillStyle = "#0000ff";
  ctx.fillRect(0, 0, 60, 30);
  ctx.fillStyle = "#ff0000";
  for (let x = 4; x < 60; x += 8) ctx.fillRect(x, 0, 1, 30);
  const [, shown] = canvasOf(60, 60);
  shown.drawImage(await createImageBitmap(new Blob([(await encodePicture(drawing, "jpg")) as Uint8Array<ArrayBuffer>])), 0, 0);
  for (const [x, y, colour] of [[4, 12, [255, 0, 0]], [8, 12, [0, 0, 255]], [30, 50, [255, 255, 255]]] as const) {
    const pixel = shown.getImageData(x, y, 1, 1).data;
    colour.forEach((value, channel) => expect(Math.abs(pixel[channel]! - value)).toBeLessThan(30));
  }
});
