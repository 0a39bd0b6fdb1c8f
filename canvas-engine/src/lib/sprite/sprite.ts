import { FabricImage, type ImageProps, type ImageSource } from "../../model";

export interface SpriteSettings extends Partial<ImageProps> {
  /** The size of one frame, and for how many milliseconds each shows. */
  spriteWidth?: number;
  spriteHeight?: number;
  frameTime?: number;
}

/** An animated picture: shows one frame at a time of a strip that holds them side by side. */
export class Sprite extends FabricImage {
  static override type = "sprite";

  declare spriteWidth: number;
  declare spriteHeight: number;
  declare frameTime: number;
  declare spriteIndex: number;
  declare private animInterval?: ReturnType<typeof setInterval>;

  constructor(strip: ImageSource, { spriteWidth, spriteHeight, frameTime, ...settings }: SpriteSettings = {}) {
    const width = spriteWidth || 50;
    const height = spriteHeight || 72;
    super(strip, { width, height, ...settings });
    Object.assign(this, { spriteWidth: width, spriteHeight: height, frameTime: frameTime || 100, spriteIndex: 0 });
  }

  /** Moves on by a frame with every `frameTime`; drawing the canvas is left to its owner. */
  play(): void {
    clearInterval(this.animInterval);
    this.animInterval = setInterval(() => {
      this.dirty = true;
      this.spriteIndex = (this.spriteIndex + 1) % this.frameCount;
    }, this.frameTime);
  }

  stop(): void {
    clearInterval(this.animInterval);
    this.spriteIndex = 0;
  }

  override dispose(): void {
    this.stop();
    super.dispose();
  }

  /** The element is stored by its own file, not by the strip. */
  override getSrc(filtered?: boolean): string {
    return this.src || super.getSrc(filtered);
  }

  /** A strip may end within its last frame. */
  private get frameCount() {
    return Math.max(1, Math.ceil(this.getOriginalSize().width / this.spriteWidth));
  }

  override _render(ctx: CanvasRenderingContext2D): void {
    const { spriteWidth, spriteIndex, cropX, cropY, width, height } = this;
    // A box that is wider than its frame shows nothing of the next one.
    const shown = Math.min(width, spriteWidth - cropX);
    ctx.drawImage(this._element, spriteIndex * spriteWidth + cropX, cropY, shown, height, -width / 2, -height / 2, shown, height);
  }
}
