import { FabricImage, type ImageSource } from "fabric";
import type { ElementRecord } from "./element-record";
import { type Abortable, reviveFields } from "./revive";
import { reviveFilter, reviveFilters } from "./revive-filters";

type PictureClass = new (element: ImageSource, settings: object) => FabricImage;

/** Makes the picture of a record over an element that is at hand: a loaded file, a clip, a strip of frames. */
export async function revivePicture(
  element: ImageSource | Promise<ImageSource>,
  { type: _type, filters, resizeFilter, ...record }: ElementRecord,
  options?: Abortable,
  Picture: PictureClass = FabricImage,
): Promise<FabricImage> {
  const [source, settings, revivedFilters, revivedResize] = await Promise.all([
    element,
    reviveFields(record, options),
    reviveFilters(filters as ElementRecord[] | undefined, options),
    resizeFilter ? reviveFilter(resizeFilter as ElementRecord, options) : undefined,
  ]);
  return new Picture(source, { ...settings, filters: revivedFilters, resizeFilter: revivedResize });
}
