import type { PictureListRow } from "@wenucraft/bridge";

export const PICTURE_DRAG_TYPE = "application/x-wenu-picture";

/** What a stored picture carries while it is dragged onto the page. */
export interface PictureDragData {
  hash: string;
  ext: string;
  name: string;
  /** What the element on the page is called. */
  element: string;
}

/** A picture without a name is called after the first design that uses it. */
export const pictureDragData = ({ hash, ext, name, designs }: PictureListRow): PictureDragData => {
  const known = name || designs[0] || "picture";
  return { hash, ext, name: known, element: name || `${known}.${ext}` };
};

export function readPictureDrag(transfer: DataTransfer | null): PictureDragData | null {
  const text = transfer?.getData(PICTURE_DRAG_TYPE);
  return text ? (JSON.parse(text) as PictureDragData) : null;
}
