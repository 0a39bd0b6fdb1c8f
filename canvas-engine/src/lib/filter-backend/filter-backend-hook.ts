import { Canvas2dFilterBackend, config, FabricImage, getFilterBackend, type ImageSource, setFilterBackend } from "../../model";
import type { Hook } from "../../util/install-once";
import { readOverlayModes } from "./overlay-modes";

/** Pictures larger than a texture are filtered without the graphics unit, which would cut them off. */
export const FilterBackendHook: Hook = {
  hook() {
    readOverlayModes();
    const { applyFilters } = FabricImage.prototype;
    let largePictures: Canvas2dFilterBackend | undefined;

    FabricImage.prototype.applyFilters = function (...filters) {
      if (largerSide(this._originalElement) <= config.textureSize) return applyFilters.apply(this, filters);
      const usual = getFilterBackend();
      setFilterBackend((largePictures ??= new Canvas2dFilterBackend()));
      try {
        applyFilters.apply(this, filters);
      } finally {
        setFilterBackend(usual);
      }
    };
  },
};

function largerSide(element?: ImageSource): number {
  if (!element) return 0;
  const { naturalWidth = 0, naturalHeight = 0 } = element as Partial<HTMLImageElement>;
  return Math.max(naturalWidth || element.width, naturalHeight || element.height);
}
