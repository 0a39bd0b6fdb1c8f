import { classRegistry, FabricImage, type ImageProps, type ImageSource } from "../../model";
import { drawPictureWithEffects } from "../picture-effects/image-effects-hook";
import { effectsOf } from "../picture-effects/picture-effects";
import { pixelsOf } from "../picture-effects/pixels";
import type { PatternSettings } from "./pattern";
import { tiled } from "./tiled";

/** A picture that is repeated over the page. */
export class ImagePattern extends tiled(FabricImage) {
  static override type = "imagePattern";

  /** The filtered picture as an address, for SVG output that asks for it with every tile. */
  declare private encoded?: { pixels: number; url: string };

  constructor(element: ImageSource, settings: Partial<ImageProps & PatternSettings> = {}) {
    super(element, { lockScalingFlip: true, minimumScaleTrigger: 0, ...settings });
  }

  override _render(ctx: CanvasRenderingContext2D): void {
    const effects = effectsOf(this.zunStyles);
    if (effects) drawPictureWithEffects(this, ctx, effects);
    else super._render(ctx);
  }

  override getSrc(filtered?: boolean): string {
    const element = filtered ? this._element : this._originalElement;
    if (!(element instanceof HTMLCanvasElement)) return super.getSrc(filtered);
    const pixels = pixelsOf(element);
    if (this.encoded?.pixels !== pixels) this.encoded = { pixels, url: super.getSrc(filtered) };
    return this.encoded.url;
  }
}

classRegistry.setClass(ImagePattern);
