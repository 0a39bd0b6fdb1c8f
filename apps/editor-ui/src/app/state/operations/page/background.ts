import { model, mongoObjectId } from "@wenucraft/canvas-engine";
import { scaleToFit } from "../arranging/boxes";
import type { Editing, PageCanvas } from "../../editing/editing";

interface PageBackground {
  color: string | null;
  /** The picture's address. */
  image: string | null;
}

export function readBackground(canvas: PageCanvas | null): PageBackground {
  const { backgroundColor: color, backgroundImage: image } = canvas ?? {};
  const address = image instanceof model.FabricImage ? image.getSrc() : "";
  return { color: (typeof color === "string" && color) || null, image: address || null };
}

export const pageBackground = (editing: Editing) => ({
  setBackgroundColor(color: string | null, commit = true): void {
    const canvas = editing.canvas();
    if (!canvas) return;
    canvas.backgroundColor = color || "";
    editing.changed(commit);
  },

  /** "fill" covers the page, "fit" shows the whole picture. False when the picture can't be loaded; rejects when another page was opened. */
  async setBackgroundImage(url: string, mode: "fill" | "fit" = "fill"): Promise<boolean> {
    const page = editing.store.pageKey();
    const picture = await model.FabricImage.fromURL(url, { crossOrigin: "anonymous" }).catch(() => null);
    if (!picture?.width) return false;
    const canvas = await editing.ready(page);
    if (!canvas) return false;
    const { zun_canvas_width: width, zun_canvas_height: height } = canvas;
    const scale = mode === "fit" ? scaleToFit(picture, { width, height }) : Math.max(width / picture.width, height / picture.height);
    picture.set({
      originX: "left",
      originY: "top",
      left: (width - picture.width * scale) / 2,
      top: (height - picture.height * scale) / 2,
      scaleX: scale,
      scaleY: scale,
      zunElementType: "image",
      zunElementId: mongoObjectId(),
    });
    editing.finishStep();
    canvas.backgroundImage = picture;
    editing.changed();
    return true;
  },

  removeBackgroundImage(): void {
    const canvas = editing.canvas();
    if (!canvas?.backgroundImage) return;
    canvas.backgroundImage = undefined;
    editing.changed();
  },
});
