import type { StaticCanvas } from "../../model";

/** In design units. The canvas itself may show a part of the page only; one that no page was drawn on is a page itself. */
export const pageSizeOf = (canvas: StaticCanvas) => ({
  width: canvas.zun_canvas_width ?? canvas.width / canvas.getZoom(),
  height: canvas.zun_canvas_height ?? canvas.height / canvas.getZoom(),
});
