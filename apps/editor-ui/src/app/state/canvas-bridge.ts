import { inject, InjectionToken } from "@angular/core";
import { DesignStore } from "./design-store";
import { FontRegistry } from "./fonts/font-registry";
import { adding } from "./operations/adding";
import { pageBackground, readBackground } from "./operations/background";
import { blending } from "./operations/blending";
import { choosing } from "./operations/choosing";
import { clipboard } from "./operations/clipboard";
import { properties } from "./operations/properties";
import type { Editing } from "./editing/editing";
import { fonts } from "./operations/fonts";
import { grouping } from "./operations/grouping";
import { guideLines } from "./operations/guides";
import { layers } from "./operations/layers";
import { liningUp } from "./operations/lining-up";
import { locking } from "./operations/locking";
import { palette } from "./operations/palette";
import { placing } from "./operations/placing";
import { shapes } from "./operations/shapes";
import { textBoxFit } from "./operations/text-box-fit";
import { textContent } from "./operations/text-content";
import { typography } from "./operations/typography";
import { createEditingSession } from "./page/editing-session";
import { PLATFORM_BRIDGE } from "./platform-bridge";
import { readLayers } from "./selection/layer-rows";
import { readSelection } from "./selection/selection-summary";

export function createCanvasBridge(services: Pick<Editing, "store" | "fonts" | "platform">) {
  const { editing, host, published } = createEditingSession(services);
  return {
    ...host,

    selection: published((canvas) => {
      const object = canvas?.getActiveObject();
      return object ? readSelection(object, canvas!.getObjects()) : null;
    }),
    layers: published(readLayers),
    background: published(readBackground),

    // An area of operations is a module in `operations`, and a line here.
    ...adding(editing),
    ...blending(editing),
    ...choosing(editing),
    ...clipboard(editing),
    ...fonts(editing),
    ...grouping(editing),
    ...guideLines(editing),
    ...layers(editing),
    ...liningUp(editing),
    ...locking(editing),
    ...pageBackground(editing),
    ...palette(editing),
    ...placing(editing),
    ...properties(editing),
    ...shapes(editing),
    ...textBoxFit(editing),
    ...textContent(editing),
    ...typography(editing),
  };
}

/** The editor's façade over the live canvas: screens read its signals and change the page through its operations only. */
export type CanvasBridge = ReturnType<typeof createCanvasBridge>;

export const CanvasBridge = new InjectionToken<CanvasBridge>("CanvasBridge", {
  providedIn: "root",
  factory: () => createCanvasBridge({ store: inject(DesignStore), fonts: inject(FontRegistry), platform: inject(PLATFORM_BRIDGE) }),
});

export type { PagePoint } from "./operations/adding";
export type { PageBackground } from "./operations/background";
export type { GuideSettings } from "./operations/guides";
export type { AlignType as PageAlignment, OrderType } from "@wenucraft/canvas-engine";
export type { BuiltInShape } from "./operations/shapes";
export type { ClipRow, LayerRow } from "./selection/layer-rows";
export type { BlendSummary, FollowSummary, LayerOption, MotionSummary, SelectionSummary } from "./selection/selection-summary";
export type { TextStyleSummary } from "./selection/text-style";
