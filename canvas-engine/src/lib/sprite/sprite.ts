import { FabricImage, type ImageProps, type ImageSource } from "../../model";
import { keptDrawings } from "../../util/kept-drawings";
import { canvasOf } from "../../util/surface";
import { sourceSize } from "../picture-window/picture-window";

export interface SpriteSettings extends Partial<ImageProps> {
  /** The size of one frame, and for how many milliseconds each shows. */
  spriteWidth?: number;
  spriteHeight?: number;
  frameTime?: number;
}

/** Where each paints the frame that it shows. */
const frames = keptDrawings(() => new WeakMap<Sprite, CanvasRenderingContext2D>());

/** An animated picture: shows one frame at a time of a strip that holds them side by side, adjusted as any picture is. */
export class Sprite extends FabricImage {
  static override type = "sprite";

  declare spriteWidth: number;
  declare spriteHeight: number;
  declare frameTime: number;
  declare spriteIndex: number;

  constructor(private readonly strip: ImageSource, { spriteWidth, spriteHeight, frameTime, ...settings }: SpriteSettings = {}) {
    const width = spriteWidth || 50;
    const height = spriteHeight || 72;
    super(canvasOf(width, height)[0], { width, height, ...settings });
    Object.assign(this, { spriteWidth: width, spriteHeight: height, frameTime: frameTime || 100, spriteIndex: 0 });
  }

  /** Seconds after which it has shown all its frames. */
  get length(): number {
    return (this.frameCount * this.frameTime) / 1000;
  }

  /** The frame of that second; afterwards its last one. */
  showAt(second: number): void {
    const index = Math.min(Math.floor((second * 1000) / this.frameTime), this.frameCount - 1);
    if (index === this.spriteIndex) return;
    this.spriteIndex = index;
    this.paint();
  }

  override _renderFill(ctx: CanvasRenderingContext2D): void {
    if (!frames().has(this)) this.paint();
    super._renderFill(ctx);
  }

  private paint(): void {
    const ctx = frames().get(this) ?? canvasOf(this.spriteWidth, this.spriteHeight)[1];
    frames().set(this, ctx);
    ctx.clearRect(0, 0, this.spriteWidth, this.spriteHeight);
    ctx.drawImage(this.strip, -this.spriteIndex * this.spriteWidth, 0);
    this._originalElement = ctx.canvas;
    this.applyFilters();
  }

  /** The element is stored by its own file, not by the strip. */
  override getSrc(filtered?: boolean): string {
    return this.src || super.getSrc(filtered);
  }

  /** A strip may end within its last frame. */
  private get frameCount() {
    return Math.max(1, Math.ceil(sourceSize(this.strip).width / this.spriteWidth));
  }
}
