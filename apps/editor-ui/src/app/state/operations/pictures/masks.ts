import { isMaskedBy, model, withMembers } from "@wenucraft/canvas-engine";
import type { Editing, PageCanvas, PageObject } from "../../editing/editing";
import { writeZun } from "../../editing/element-styles";
import { labelFor } from "../../editing/label";
import { finishTyping } from "../../editing/texts";
import { isImage } from "./picture";

interface LayerOption {
  id: string;
  name: string;
}

/** A text or a shape can show a picture through itself; each side knows the other, and whom else it could take. */
export type MaskSummary =
  | { role: "mask"; filled: LayerOption | null; inverted: boolean; images: LayerOption[] }
  | { role: "image"; clippedTo: LayerOption | null; masks: LayerOption[] };

export const canMask = (object: PageObject): boolean =>
  !object.excludeFromExport && !/Pattern$/.test(object.type) &&
  (object.zunElementType === "text" || object.zunElementType === "shape" || (object.zunElementType === "image" && Boolean(object.zunCanClipPath)));

export const canBeMasked = (object: PageObject): boolean => object.zunElementType === "image" && isImage(object) && !object.zunCanClipPath;

/** With each masked picture also the mask that a person sees as its outline, in the order of the page. */
export function withMasks(objects: PageObject[], page: PageObject[]): PageObject[] {
  const cut = objects.filter(({ clipPath }) => !clipPath?.inverted);
  return page.filter((object) => objects.includes(object) || (object.selectable && cut.some((picture) => isMaskedBy(picture, object.id))));
}

// Either of the two may lie in a group.
const heldBy = (mask: PageObject, page: PageObject[]) => withMembers(page).filter((object) => object !== mask && isMaskedBy(object, mask.id));
export const maskOf = (picture: PageObject, page: PageObject[]): PageObject | undefined =>
  withMembers(page).find((object) => object !== picture && isMaskedBy(picture, object.id));
const isInverted = (mask: PageObject) => Boolean(mask.zunStyles?.clipToInverted);

const option = (object: PageObject): LayerOption => ({ id: object.id ?? "", name: labelFor(object) });

export function readMask(object: PageObject, page: PageObject[]): MaskSummary | null {
  const others = page.filter((other) => other !== object);
  if (canMask(object)) {
    const [held] = heldBy(object, page);
    return {
      role: "mask",
      filled: held ? option(held) : null,
      inverted: isInverted(object),
      images: others.filter((other) => canBeMasked(other) && (!other.clipPath || other === held)).map(option),
    };
  }
  if (!canBeMasked(object)) return null;
  const mask = maskOf(object, page);
  return {
    role: "image",
    // The mask may have been deleted: its copy still cuts the picture.
    clippedTo: object.clipPath ? option(mask ?? (object.clipPath as PageObject)) : null,
    masks: others.filter((other) => canMask(other) && (other === mask || heldBy(other, page).length === 0)).map(option),
  };
}

export const masks = (editing: Editing) => {
  /** Something changed about who masks whom: the engine looks for the copies that have to follow. */
  const changed = (canvas: PageCanvas) => {
    canvas.fire("zun_set_clippath", {});
    editing.changed();
  };

  return {
    /** Shows the picture through the mask only, large enough to fill it. */
    async maskImage(maskId: string, imageId: string): Promise<void> {
      const canvas = editing.canvas();
      const mask = editing.find(maskId);
      const picture = editing.find(imageId);
      if (!canvas || !mask || !picture || !canMask(mask) || !canBeMasked(picture)) return;
      finishTyping(editing);
      for (const held of [...heldBy(mask, canvas.getObjects()), picture]) release(canvas, held);
      cover(picture, mask);
      await editing.landing(clip(canvas, picture, mask));
      const places = canvas.getObjects();
      const below = places.indexOf(picture) < places.indexOf(mask);
      canvas.moveObjectTo(picture, places.indexOf(mask) + (below ? 0 : 1));
      editing.select([picture]);
      changed(canvas);
    },

    /** By the id of either side; both stay where they are. */
    releaseMask(id: string): void {
      const canvas = editing.canvas();
      const object = editing.find(id);
      if (!canvas || !object) return;
      const held = canMask(object) ? heldBy(object, canvas.getObjects()) : object.clipPath ? [object] : [];
      if (held.length === 0) return;
      editing.finishStep();
      for (const picture of held) release(canvas, picture);
      changed(canvas);
    },

    /** Cuts the mask's shape out of the picture instead. */
    setMaskInverted(maskId: string, on: boolean): void {
      const canvas = editing.canvas();
      const mask = editing.find(maskId);
      if (!canvas || !mask || !canMask(mask)) return;
      const held = heldBy(mask, canvas.getObjects());
      editing.change([mask], () => {
        writeZun(mask, { clipToInverted: on });
        mask.set({ perPixelTargetFind: false, opacity: on ? 0 : 1 });
        for (const picture of held) {
          picture.clipPath!.inverted = on;
          picture.set({ dirty: true });
        }
      });
    },
  };
};

/** Takes a picture out of its mask, which shows again as it is once it holds no other. */
function release(canvas: PageCanvas, picture: PageObject): void {
  if (!picture.clipPath) return;
  const page = canvas.getObjects();
  const mask = maskOf(picture, page);
  if (mask && heldBy(mask, page).length === 1) canvas.zunUnClipPath(picture, mask, false);
  picture.set({ clipPath: undefined, dirty: true });
  if (!picture.locked) picture.set({ selectable: true, evented: true });
}

/** Cuts the pictures that a mask holds by the outline that it has now. */
export async function maskAnew(canvas: PageCanvas, mask: PageObject): Promise<void> {
  for (const picture of heldBy(mask, canvas.getObjects())) await clip(canvas, picture, mask);
}

async function clip(canvas: PageCanvas, picture: PageObject, mask: PageObject): Promise<void> {
  await canvas.zunClipPath(picture, mask);
  picture.clipPath!.inverted = isInverted(mask);
}

/** An inverted mask is to be seen only through its picture: without one it would be lost. */
export function showEmptiedMasks(canvas: PageCanvas): void {
  const page = canvas.getObjects();
  for (const mask of withMembers(page).filter((object) => isInverted(object) && canMask(object) && heldBy(object, page).length === 0)) {
    writeZun(mask, { clipToInverted: false });
    mask.set({ opacity: 1, perPixelTargetFind: true });
  }
}

/** An inverted mask is hidden again once a picture is back that is still cut out by it. */
export function hideInvertedMasks(canvas: PageCanvas): void {
  const page = canvas.getObjects();
  for (const picture of withMembers(page).filter(({ clipPath }) => clipPath?.inverted)) {
    const mask = maskOf(picture, page);
    if (!mask || isInverted(mask)) continue;
    writeZun(mask, { clipToInverted: true });
    mask.set({ opacity: 0, perPixelTargetFind: false });
  }
}

/** A turned picture has to be larger for its corners to reach as far. */
function cover(picture: PageObject, mask: PageObject): void {
  mask.setCoords();
  const box = mask.getBoundingRect();
  const turn = (picture.angle * Math.PI) / 180;
  const [cos, sin] = [Math.abs(Math.cos(turn)), Math.abs(Math.sin(turn))];
  const scale = Math.max((box.width * cos + box.height * sin) / picture.width, (box.width * sin + box.height * cos) / picture.height);
  picture.set({ scaleX: scale, scaleY: scale });
  picture.setPositionByOrigin(new model.Point(box.left + box.width / 2, box.top + box.height / 2), "center", "center");
  picture.setCoords();
}
