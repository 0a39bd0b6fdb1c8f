import { FabricImage, getFilterBackend, type ImageSource, setFilterBackend } from "../../model";
import type { Hook } from "../../util/install-once";
import { filterLater } from "./as-shown";
import { backendFor, isLost, withoutUnit } from "./backends";
import { blendAsOnGraphicsUnit } from "./blend-image";
import { blurWithoutHoles } from "./blur";
import { readOverlayModes } from "./overlay-modes";

export const FilterBackendHook: Hook = {
  hook() {
    readOverlayModes();
    blendAsOnGraphicsUnit();
    blurWithoutHoles();
    const { applyFilters } = FabricImage.prototype;

    FabricImage.prototype.applyFilters = function (this: FabricImage, filters = this.filters ?? []) {
      const wanted = filters.filter((filter) => filter && !filter.isNeutralState());
      startAfresh(this);
      if (filterLater(this, wanted)) return;
      if (wanted.length === 0) return applyFilters.call(this, wanted);
      const usual = getFilterBackend();
      const fitting = backendFor(largerSide(this._originalElement), usual);
      const filterWith = (backend: typeof usual) => {
        setFilterBackend(backend);
        applyFilters.call(this, wanted);
      };
      try {
        filterWith(fitting);
        if (isLost(fitting)) filterWith(withoutUnit);
      } finally {
        // The next time the source may be another one: a clip's is.
        this.removeTexture(this.cacheKey);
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
