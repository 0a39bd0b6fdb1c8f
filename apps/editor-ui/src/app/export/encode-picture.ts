import { jpegOf, layPaperBeneath } from "@wenucraft/canvas-engine";

/** A drawing as the bytes of a picture file; what is see-through in it comes out white in a JPG. */
export async function encodePicture(drawing: HTMLCanvasElement, format: "png" | "jpg"): Promise<Uint8Array> {
  if (format === "jpg") layPaperBeneath(drawing.getContext("2d")!);
  const file = await (format === "jpg" ? jpegOf(drawing, 0.92) : new Promise<Blob | null>((done) => drawing.toBlob(done)));
  if (!file) throw new Error("the element could not be drawn");
  return new Uint8Array(await file.arrayBuffer());
}
