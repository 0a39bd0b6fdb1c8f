import { type model, stylePasses, withProps } from "@wenucraft/canvas-engine";
import { blended } from "./blend-modes";
import { visibleObjects } from "./members";
import { overrideSvg, type Undo, undoAll } from "./overrides";

/** Writes further outlines and shadows as copies behind the element. */
export const layeredStyleSvg = (objects: model.FabricObject[]): Undo =>
  undoAll(
    visibleObjects(objects)
      .map((object) => ({ object, passes: stylePasses(object) }))
      .filter(({ passes }) => passes.length > 0)
      .map(({ object, passes }) =>
        overrideSvg(object, "styles", (own) => [...passes.map((pass) => withProps(object, { ...pass, id: undefined }, own)), own()].map((layer) => blended(object, layer)).join("")),
      ),
  );
