import { FabricImage, type ImageProps, type ImageSource } from "../../model";
import { filterWhole } from "../filter-backend/as-shown";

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

  constructor(strip: ImageSource, { spriteWidth, spriteHeight, frameTime, ...settings }: SpriteSettings = {}) {
    const width = spriteWidth || 50;
    const height = spriteHeight || 72;
    super(strip, { width, height, ...settings });
    Object.assign(this, { spriteWidth: width, spriteHeight: height, frameTime: frameTime || 100, spriteIndex: 0 });
  }

  /** The frame that it shows so many milliseconds after it began to play, over and over. Once all is over, that is its first. */
  showAt(milliseconds: number): void {
    const index = Math.floor(Math.max(0, milliseconds) / this.frameTime) % this.frameCount || 0;
    if (index !== this.spriteIndex) Object.assign(this, { spriteIndex: index, dirty: true });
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
    filterWhole(this);
    ctx.drawImage(this._element, spriteIndex * spriteWidth + cropX, cropY, shown, height, -width / 2, -height / 2, shown, height);
  }
}
