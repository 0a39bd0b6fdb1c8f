import { classRegistry, FabricImage, type ImageProps, type ImageSource } from "../../model";
import { drawPictureWithEffects } from "../picture-effects/image-effects-hook";
import { effectsOf } from "../picture-effects/picture-effects";
import type { PatternSettings } from "./pattern";
import { tiled } from "./tiled";

/** A picture that is repeated over the page. */
export class ImagePattern extends tiled(FabricImage) {
  static override type = "imagePattern";

  constructor(element: ImageSource, settings: Partial<ImageProps & PatternSettings> = {}) {
    super(element, { lockScalingFlip: true, minimumScaleTrigger: 0, ...settings });
  }

  override _render(ctx: CanvasRenderingContext2D): void {
    const effects = effectsOf(this.zunStyles);
    if (effects) drawPictureWithEffects(this, ctx, effects);
    else super._render(ctx);
  }
}

classRegistry.setClass(ImagePattern);
