import { canvasOf } from "../../util/surface";
import { filters, type T2DPipelineState } from "../../model";

/** A blended picture lies where the graphics unit draws it, also without one: its edge pixels go on to the end of the photo. */
export function blendAsOnGraphicsUnit(): void {
  filters.BlendImage.prototype.applyTo2d = function ({ imageData: { data, width, height } }: T2DPipelineState) {
    const blended = spread(this.image, width, height);
    const isMask = this.mode === "mask";
    for (let i = 0; i < data.length; i += 4) {
      if (isMask) data[i + 3] = blended[i + 3]!;
      else for (let channel = i; channel < i + 4; channel++) data[channel] = (data[channel]! * blended[channel]!) / 255;
    }
  };
}

type Blended = InstanceType<typeof filters.BlendImage>["image"];

/** The pixels of the blended picture over the whole photo. */
function spread(picture: Blended, width: number, height: number): Uint8ClampedArray {
  const source = picture.getElement();
  const { naturalWidth = 0, naturalHeight = 0 } = source as Partial<HTMLImageElement>;
  const [, ctx] = canvasOf(width, height);
  for (const across of spans(width * picture.scaleX, picture.left / picture.width, width, naturalWidth || source.width)) {
    for (const down of spans(height * picture.scaleY, picture.top / picture.height, height, naturalHeight || source.height)) {
      ctx.drawImage(source, across.from, down.from, across.take, down.take, across.at, down.at, across.length, down.length);
    }
  }
  return ctx.getImageData(0, 0, width, height).data;
}

interface Span {
  at: number;
  length: number;
  from: number;
  take: number;
}

/** Along one side: the picture itself, and its first and last pixels drawn out on either hand. */
function spans(length: number, shift: number, whole: number, pixels: number): Span[] {
  const start = Math.round(length * shift);
  const end = Math.round(length * shift + length);
  return [
    { at: 0, length: Math.min(start, whole), from: 0, take: 1 },
    { at: start, length: end - start, from: 0, take: pixels },
    { at: Math.max(end, 0), length: whole - Math.max(end, 0), from: pixels - 1, take: 1 },
  ].filter((span) => span.length > 0);
}
