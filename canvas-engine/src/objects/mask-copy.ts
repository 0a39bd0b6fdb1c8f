import type { FabricObject, FabricText } from "../model";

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
    // A curved text holds an object for each letter, which only its own operation rebuilds.
    if ("setText" in copy) (copy.setText as (text: string) => void)(text);
    else if (text !== undefined) copy.set({ text });
    const { left, top, scaleX, scaleY, width, height } = this;
    copy.set({ left, top, scaleX, scaleY, width, height });
  },
};
