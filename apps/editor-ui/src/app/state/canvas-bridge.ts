import { inject, InjectionToken } from "@angular/core";
import { DesignStore } from "./design-store";
import { FontRegistry } from "./fonts/font-registry";
import { adding } from "./operations/adding/adding";
import { pageBackground, readBackground } from "./operations/page/background";
import { blending } from "./operations/look/blending";
import { copiedStyle } from "./operations/look/copied-style";
import { corners } from "./operations/look/corners";
import { gradient } from "./operations/look/effects/gradient";
import { shadows } from "./operations/look/effects/shadows";
import { strokes } from "./operations/look/effects/strokes";
import { choosing } from "./operations/arranging/choosing";
import { clipboard } from "./operations/adding/clipboard";
import { readSelectedPicture, selectedPicture } from "./operations/look/selected-picture";
import { properties } from "./operations/look/properties";
import type { Editing } from "./editing/editing";
import { following } from "./operations/text/following";
import { fonts } from "./operations/text/fonts";
import { letterColours } from "./operations/text/letter-colours";
import { curves } from "./operations/text/shaping/curves";
import { forms } from "./operations/text/shaping/forms";
import { textPaths } from "./operations/text/shaping/text-paths";
import { grouping } from "./operations/arranging/grouping";
import { guideLines } from "./operations/page/guides";
import { layers, readLayers } from "./operations/arranging/layers";
import { liningUp } from "./operations/arranging/lining-up";
import { locking } from "./operations/arranging/locking";
import { motionTiming } from "./operations/motion-timing";
import { adjustments } from "./operations/pictures/adjustments";
import { blendedPictures } from "./operations/pictures/blend-image";
import { cropping } from "./operations/pictures/cropping";
import { masks } from "./operations/pictures/masks";
import { patterns } from "./operations/pictures/patterns";
import { replacing } from "./operations/pictures/replacing";
import { svgColours } from "./operations/pictures/svg-colours";
import { palette } from "./operations/look/palette";
import { placing } from "./operations/arranging/placing";
import { shapes } from "./operations/adding/shapes";
import { textBoxFit } from "./operations/text/text-box-fit";
import { textContent } from "./operations/text/text-content";
import { typography } from "./operations/text/typography";
import { transformHandles } from "./handles/transform-handles";
import { createEditingSession } from "./page/editing-session";
import { PLATFORM_BRIDGE } from "./platform-bridge";
import { readSelection } from "./selection/selection-summary";

export function createCanvasBridge(services: Pick<Editing, "store" | "fonts" | "platform">) {
  const { editing, host, published, undoWaitsFor } = createEditingSession(services);
  return {
    ...host,

    selection: published((canvas) => {
      const object = canvas?.getActiveObject();
      return object ? readSelection(object, canvas!.getObjects()) : null;
    }),
    layers: published(readLayers),
    selectedPicture: published(readSelectedPicture),
    background: published(readBackground),

    // An area of operations is a module in `operations`, and a line here.
    ...undoWaitsFor({
      ...adding(editing),
      ...adjustments(editing),
      ...blendedPictures(editing),
      ...blending(editing),
      ...choosing(editing),
      ...clipboard(editing),
      ...cropping(editing),
      ...copiedStyle(editing),
      ...corners(editing),
      ...curves(editing),
      ...following(editing),
      ...fonts(editing),
      ...forms(editing),
      ...gradient(editing),
      ...grouping(editing),
      ...guideLines(editing),
      ...layers(editing),
      ...letterColours(editing),
      ...liningUp(editing),
      ...locking(editing),
      ...masks(editing),
      ...motionTiming(editing),
      ...pageBackground(editing),
      ...palette(editing),
      ...patterns(editing),
      ...placing(editing),
      ...properties(editing),
      ...replacing(editing),
      ...selectedPicture(editing),
      ...shadows(editing),
      ...shapes(editing),
      ...svgColours(editing),
      ...strokes(editing),
      ...textBoxFit(editing),
      ...textContent(editing),
      ...textPaths(editing),
      ...typography(editing),
      ...transformHandles(editing),
    }),
  };
}

/** The editor's façade over the live canvas: screens read its signals and change the page through its operations only. */
export type CanvasBridge = ReturnType<typeof createCanvasBridge>;

export const CanvasBridge = new InjectionToken<CanvasBridge>("CanvasBridge", {
  providedIn: "root",
  factory: () => createCanvasBridge({ store: inject(DesignStore), fonts: inject(FontRegistry), platform: inject(PLATFORM_BRIDGE) }),
});

export type { PagePoint } from "./operations/adding/adding";
export type { AlignType as PageAlignment } from "@wenucraft/canvas-engine";
export type { BuiltInShape } from "./operations/adding/shapes";
export type { ClipRow, LayerRow } from "./operations/arranging/layers";
export type { CropInfo, CropRect } from "./operations/pictures/cropping";
export type { AdjustmentsPatch, AdjustmentsSummary } from "./operations/pictures/adjustments";
export type { PatternSummary } from "./operations/pictures/patterns";
export type { ChosenPicture } from "./operations/pictures/picture";
export type { TimingSummary } from "./operations/motion-timing";
export type { CurveSummary } from "./operations/text/shaping/curves";
export type { TextPathSummary } from "./operations/text/shaping/text-paths";
export type { TextStyleSummary } from "./operations/text/typography";
export type { SelectionSummary } from "./selection/selection-summary";
