import { type Canvas, FabricImage } from "../model";

export interface BackgroundChoice {
  isTransparent?: boolean;
  src?: string;
  /** A low-resolution preview of the picture. */
  review_src?: string;
  zunElementId?: string;
  width?: number;
  height?: number;
  scaleX?: number;
  scaleY?: number;
  color?: string;
}

/** Sets a page's background. Each choice changes only its own layer: the picture lies over the colour. */
export class CanvasBackground {
  async setBackground(canvas: Canvas, background: BackgroundChoice): Promise<void> {
    canvas.setLoading(true);
    try {
      if (background.isTransparent) canvas.backgroundColor = "";
      else if (background.src) await setPicture(canvas, background);
      else canvas.backgroundColor = background.color ?? "";
    } finally {
      canvas.renderAll();
      canvas.zunDataChanged();
      canvas.setLoading(false);
    }
  }
}

async function setPicture(canvas: Canvas, { src = "", review_src, zunElementId, scaleX = 1, scaleY = 1, ...size }: BackgroundChoice) {
  try {
    const picture = await FabricImage.fromURL(src, { crossOrigin: "anonymous" });
    const { width = picture.width, height = picture.height } = size;
    picture.set({
      ...{ zunReviewSrc: review_src, zunElementId, zunElementType: "image" },
      ...{ width, height, scaleX, scaleY, originX: "left", originY: "top" },
      left: canvas.zun_canvas_width / 2 - (width * scaleX) / 2,
      top: canvas.zun_canvas_height / 2 - (height * scaleY) / 2,
    });
    canvas.backgroundImage = picture;
  } catch (reason) {
    console.warn("background picture kept, the new one did not load:", reason);
  }
}
