import type { FabricObject, FabricText } from "../model";
import { writeText } from "./write-text";

declare module "../model" {
  interface BaseFabricObject {
    /** Brings the copy by which this text or shape masks another object in line with it. */
    zunUpdateClipPath(): void;
  }
}

export const maskOperations = {
  zunUpdateClipPath(this: FabricObject) {
    if (this.zunElementType !== "text" && this.zunElementType !== "shape") return;
    const copy = globalThis.clipPaths?.[this.id ?? ""];
    if (!copy) return;
    const { text } = this as unknown as FabricText;
    if (text !== undefined) writeText(copy as FabricObject, text);
    const { left, top, scaleX, scaleY, width, height } = this;
    copy.set({ left, top, scaleX, scaleY, width, height });
  },
};
