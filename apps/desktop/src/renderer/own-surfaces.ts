import { LARGE_SURFACES, model } from "@wenucraft/canvas-engine";

// This page draws nothing for a screen.
model.config.configure(LARGE_SURFACES);

/** Runs `draw` while each element gives its surface back once it is on the page: together, those of a poster would fill the memory. */
export function givingSurfacesBack<R>(objects: model.FabricObject[], draw: () => R): R {
  for (const object of objects) {
    const { render } = object;
    object.render = (ctx) => {
      render.call(object, ctx);
      if (object._cacheCanvas) object._cacheCanvas.width = 0;
      object._removeCacheCanvas();
    };
  }
  try {
    return draw();
  } finally {
    for (const object of objects) delete (object as Partial<model.FabricObject>).render;
  }
}
