import { BaseFabricObject, FabricImage, type FabricObject } from "../model";
import type { Hook } from "../util/install-once";
import { setClassDefaults } from "./class-defaults";
import { flowOperations } from "./flow-copies";
import { gradientOperations } from "./gradient";
import { lockOperations } from "./lock";
import { maskOperations } from "./mask-copy";
import { pictureOperations } from "./picture";

declare module "../model" {
  interface BaseFabricObject {
    /** The object's place in the stacking order: 0 is the bottom. */
    getZIndex(): number;
  }
}

const depth = {
  getZIndex(this: FabricObject): number {
    return this.canvas?.getObjects().indexOf(this) ?? -1;
  },
};

/** Gives every object the engine's defaults and operations. */
export const ObjectHook: Hook = {
  hook() {
    setClassDefaults();
    Object.assign(BaseFabricObject.prototype, depth, lockOperations, flowOperations, gradientOperations, maskOperations);
    Object.assign(FabricImage.prototype, pictureOperations);
  },
};
