import { type model, type StylePass, stylePasses, withProps } from "@wenucraft/canvas-engine";
import { blended } from "./blend-modes";
import { visibleObjects } from "./members";
import { overrideSvg, type Undo, undoAll } from "./overrides";
import { isHidden } from "./shadows";

/** Writes further outlines and shadows as copies behind the element. */
export const layeredStyleSvg = (objects: model.FabricObject[]): Undo =>
  undoAll(
    visibleObjects(objects)
      .map((object) => ({ object, passes: stylePasses(object).map(withoutHiddenShadow) }))
      .filter(({ passes }) => passes.length > 0)
      .map(({ object, passes }) =>
        overrideSvg(object, "styles", (own) => [...passes.map((pass) => withProps(object, { ...pass, id: undefined }, own)), own()].map((layer) => blended(object, layer)).join("")),
      ),
  );

const withoutHiddenShadow = (pass: StylePass): StylePass => (pass.shadow && isHidden(pass.shadow) ? { ...pass, shadow: null } : pass);
