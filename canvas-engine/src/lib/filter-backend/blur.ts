import { filters, type T2DPipelineState } from "../../model";

/** Without a graphics unit, the object model blurs what lies behind a picture's end into its last corner. A photo has no holes. */
export function blurWithoutHoles(): void {
  const { applyTo2d } = filters.Blur.prototype;
  filters.Blur.prototype.applyTo2d = function (state: T2DPipelineState) {
    const { data } = state.imageData;
    const pixels = new Uint32Array(data.buffer);
    const isOpaque = pixels.every((pixel) => pixel >>> 24 === 255);
    applyTo2d.call(this, state);
    if (isOpaque) pixels.forEach((pixel, at) => (pixels[at] = (pixel | 0xff000000) >>> 0));
  };
}
