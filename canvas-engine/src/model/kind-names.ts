import { BaseFabricObject } from "fabric";

const spelledApart: Record<string, string> = { FabricObject: "object", IText: "i-text" };

/** The name under which stored designs know a class: "Textbox" is "textbox", "curvedText" stays. */
const storedKind = (className: string): string =>
  spelledApart[className] ?? className.charAt(0).toLowerCase() + className.slice(1);

declare module "fabric" {
  interface BaseFabricObject {
    /** A kind to report instead of the class's own; an animated picture passes for an "image" so. */
    reportedKind?: string;
  }
}

Object.defineProperty(BaseFabricObject.prototype, "type", {
  configurable: true,
  get(this: BaseFabricObject) {
    return this.reportedKind ?? storedKind((this.constructor as typeof BaseFabricObject).type);
  },
  // Records are set on objects whole, and an object keeps its kind whatever they say.
  set() {},
});
