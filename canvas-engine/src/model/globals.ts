import type { BaseFabricObject, Canvas as ObjectCanvas, FabricObject } from "fabric";

/** What the engine, its hosts and the motion timeline share through the page. */
declare global {
  /** The canvas of the page that is drawn, and the engine that drew it. */
  var orvaneCanvas: ObjectCanvas | null | undefined;
  var orvaneEngine: unknown;
  /** The engine's clipboard: a detached copy of what was copied last. */
  var zunCopyObject: FabricObject | null | undefined;
  /** Font families that can be drawn, or were given up: neither is asked for. */
  var fontsLoaded: Record<string, unknown> | undefined;
  /** A touch device. */
  var isMobile: boolean | undefined;
  /** Masks by their id: the copy by which each clips another object. */
  var clipPaths: Record<string, BaseFabricObject> | undefined;
  /** True while an operation changes the selection for purposes of its own. */
  var disableSelectionListener: boolean | undefined;
  /** Picking a colour from the page. */
  var eyeDropper: boolean | undefined;
  var cancelRequestAnimFrame: (handle: number) => void;
  /** Sample texts of the engine's menu. */
  var fakerOrvane: unknown;
  var imageIsWatermark: boolean | undefined;
  var isConvertImageToText: boolean | undefined;
  var isInsertWatermask: boolean | undefined;
}

export {};
