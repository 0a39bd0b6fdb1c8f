import type { MaskChange } from "./mask-copies";

declare module "../model" {
  /** What the engine and its hosts tell each other through the canvas. */
  interface CanvasEvents {
    zun_set_clippath: object | undefined;
    zun_replace_photo: object;
    zun_after_align_objects: object | undefined;
    zun_object_moving: object | undefined;
    zun_after_object_update_stroke: object | undefined;
    zun_after_object_update: { type: MaskChange };
    znu_curved_text_style_change: object | undefined;
    znu_text_path_style_change: object | undefined;
    zun_show_path: object | undefined;
    zun_remove_path: object | undefined;
    zun_grid_lines_updated: { is_show: boolean; v: number[]; h: number[]; color?: string };
    zun_sorted: object | undefined;
    zun_undo: object;
    zun_redo: object;
    zun_zoom_fit: { zoom: number };
  }
}
