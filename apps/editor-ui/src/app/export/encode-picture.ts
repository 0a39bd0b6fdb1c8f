import { jpegOf } from "@wenucraft/canvas-engine";

/** A drawing as the bytes of a picture file; what is see-through in it comes out white in a JPG. */
export async function encodePicture(drawing: HTMLCanvasElement, format: "png" | "jpg"): Promise<Uint8Array> {
  if (format === "jpg") {
    const ctx = drawing.getContext("2d");
    if (!ctx) throw new Error("no drawing context");
    ctx.resetTransform();
    ctx.globalAlpha = 1;
    ctx.globalCompositeOperation = "destination-over";
    ctx.fillStyle = "#ffffff";
    ctx.fillRect(0, 0, drawing.width, drawing.height);
  }
  const file = await (format === "jpg" ? jpegOf(drawing, 0.92) : new Promise<Blob | null>((done) => drawing.toBlob(done)));
  if (!file) throw new Error("the element could not be drawn");
  return new Uint8Array(await file.arrayBuffer());
}
