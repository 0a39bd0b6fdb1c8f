import type { PageCanvas, PageObject } from "../editing/editing";
import { labelFor } from "../editing/label";

export interface LayerRow {
  id: string;
  label: string;
  type: string;
  zunType: string;
  locked: boolean;
  visible: boolean;
  /** 0 is the bottom of the stack. */
  index: number;
  selected: boolean;
  /** Plays a clip. */
  video: boolean;
}

export type ClipRow = Pick<LayerRow, "id" | "label" | "index" | "selected">;

/** The page's elements, the topmost first. */
export function readLayers(canvas: PageCanvas | null): LayerRow[] {
  const chosen = canvas?.getActiveObject()?.id;
  const row = (object: PageObject, index: number): LayerRow => ({
    id: object.id ?? "",
    label: labelFor(object),
    type: object.type,
    zunType: object.zunElementType ?? "",
    locked: Boolean(object.locked),
    visible: object.visible !== false,
    index,
    selected: Boolean(object.id) && object.id === chosen,
    video: Boolean(object.videoSrc),
  });
  return (canvas?.getObjects() ?? []).map(row).reverse();
}
