import type { CanvasData } from "@wenucraft/canvas-engine";
import { type DesignDocument, type DesignPage, pdfPageInches } from "@wenucraft/design-format";

/** A page as the engine takes it. The document holds its bleed in inches, the engine draws it in design units. */
export function canvasData(design: DesignDocument, page: DesignPage): Omit<CanvasData, "zoom"> {
  const unitsPerInch = design.width / pdfPageInches(design).width;
  return {
    width: design.width,
    height: design.height,
    objects: (page.elements ?? []) as CanvasData["objects"],
    background: page.background,
    backgroundImage: page.backgroundImage as CanvasData["backgroundImage"],
    bleed: Boolean(design.bleed),
    bleedValue: (design.bleed_value ?? 0) * unitsPerInch,
    is_watermarks: false,
    use_background_watermark: false,
    elements_selected_on_top: false,
  };
}
