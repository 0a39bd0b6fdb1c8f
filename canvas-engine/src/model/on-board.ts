import type { BaseFabricObject, Canvas } from "fabric";

declare module "fabric" {
  interface StaticCanvas {
    /** A person edits on it: what couldn't be loaded is marked, and large photos are drawn from small copies. */
    isForEditing?: boolean;
    /** It plays a design, whose elements enter and go. */
    isFilm?: boolean;
  }
}

/** Whether an object is drawn for the person who edits. Pictures of the board (exports, covers) are drawn without controls. */
export function isOnBoard(object: BaseFabricObject): boolean {
  const canvas = object.canvas as (Canvas & { skipControlsDrawing: boolean }) | undefined;
  return Boolean(canvas?.isForEditing) && !canvas?.skipControlsDrawing;
}
