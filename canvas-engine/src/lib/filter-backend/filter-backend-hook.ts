import { Canvas2dFilterBackend, config, FabricImage, getFilterBackend, type ImageSource, setFilterBackend } from "../../model";
import type { Hook } from "../../util/install-once";
import { filterLater } from "./as-shown";
import { blendAsOnGraphicsUnit } from "./blend-image";
import { readOverlayModes } from "./overlay-modes";

/** Pictures larger than a texture are filtered without the graphics unit, which would cut them off. */
export const FilterBackendHook: Hook = {
  hook() {
    readOverlayModes();
    blendAsOnGraphicsUnit();
    const { applyFilters } = FabricImage.prototype;
    let largePictures: Canvas2dFilterBackend | undefined;

    FabricImage.prototype.applyFilters = function (this: FabricImage, filters = this.filters ?? []) {
      const wanted = filters.filter((filter) => filter && !filter.isNeutralState());
      startAfresh(this);
      if (filterLater(this, wanted)) return;
      if (largerSide(this._originalElement) <= config.textureSize) return applyFilters.call(this, wanted);
      const usual = getFilterBackend();
      setFilterBackend((largePictures ??= new Canvas2dFilterBackend()));
      try {
        applyFilters.call(this, wanted);
      } finally {
        setFilterBackend(usual);
      }
    };
  },
};

/** The bitmap that the picture shows may be another picture's too, or smaller than this one. */
function startAfresh(picture: FabricImage) {
  picture._element = picture._originalElement;
  picture._filteredEl = undefined;
  picture["_filterScalingX"] = picture["_filterScalingY"] = 1;
  picture.set("dirty", true);
}

function largerSide(element?: ImageSource): number {
  if (!element) return 0;
  const { naturalWidth = 0, naturalHeight = 0 } = element as Partial<HTMLImageElement>;
  return Math.max(naturalWidth || element.width, naturalHeight || element.height);
}
