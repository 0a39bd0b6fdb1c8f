import { copyOfText, withMembers } from "@wenucraft/canvas-engine";
import type { PageCanvas, PageObject } from "../../../editing/editing";

/** Cuts the pictures that these texts mask along what the texts are now. */
export function renewMaskCopies(canvas: PageCanvas, texts: PageObject[]): void {
  for (const picture of withMembers(canvas.getObjects())) {
    const mask = picture.clipPath;
    const text = mask && texts.find(({ id }) => id === mask.id);
    if (!text) continue;
    const { inverted, opacity, visible } = mask;
    const copy = copyOfText(text as Parameters<typeof copyOfText>[0]);
    picture.set({ clipPath: copy.set({ inverted, opacity, visible, absolutePositioned: true, clipPath: undefined }) });
  }
  canvas.fire("zun_set_clippath", {});
}
