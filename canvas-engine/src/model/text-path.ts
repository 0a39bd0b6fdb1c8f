import { classRegistry, FabricText } from "fabric";

/** A text that runs along its `path`. It isn't typed into on the canvas. */
export class TextPath extends FabricText {
  static override type = "textPath";
}

classRegistry.setClass(TextPath);
