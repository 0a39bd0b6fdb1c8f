import type { MaskChange } from "./mask-copies";

declare module "../model" {
  /** What the engine and its hosts tell each other through the canvas. */
  interface CanvasEvents {
    zun_set_clippath: object;
    zun_replace_photo: object;
    zun_after_align_objects: object;
    zun_object_moving: object;
    zun_after_object_update_stroke: object;
    zun_after_object_update: { type: MaskChange };
    znu_curved_text_style_change: object;
    znu_text_path_style_change: object;
    zun_show_path: object;
    zun_remove_path: object;
    zun_grid_lines_updated: { is_show: boolean; v: number[]; h: number[]; color?: string };
    zun_sorted: object;
    zun_undo: object;
    zun_redo: object;
    zun_zoom_fit: { zoom: number };
  }
}
