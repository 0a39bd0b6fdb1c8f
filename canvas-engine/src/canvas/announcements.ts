import { StaticCanvas } from "../model";
import type { Hook } from "../util/install-once";

declare module "../model" {
  interface StaticCanvas {
    /** Announces that an asynchronous change of the canvas began or ended. */
    setLoading(loading: boolean): void;
    /** Announces that the design on this canvas changed. */
    zunDataChanged(): void;
    /** Announces a new stacking order. */
    afterOrder(): void;
  }
  interface CanvasEvents {
    "zun:canvas_loading": { loading: boolean };
    "zun:data_changed": undefined;
    "zun:canvas_after_order": object;
  }
}

export const LoadingHook: Hook = {
  hook() {
    StaticCanvas.prototype.setLoading = function (loading) {
      this.fire("zun:canvas_loading", { loading });
    };
  },
};

export const ZunDataChangedHook: Hook = {
  hook() {
    StaticCanvas.prototype.zunDataChanged = function () {
      this.fire("zun:data_changed");
    };
  },
};

export const AfterOrderHook: Hook = {
  hook() {
    StaticCanvas.prototype.afterOrder = function () {
      this.fire("zun:canvas_after_order", {});
    };
  },
};
