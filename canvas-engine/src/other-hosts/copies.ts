import { ActiveSelection, type Canvas, type FabricObject } from "../model";
import { renewIds } from "../objects/new-ids";

/** Places a copy of an object, or of each member of a selection, on the page under ids of their own. */
export async function placeCopy(canvas: Canvas, original: FabricObject, place: { left: number; top: number }, fields: object = {}): Promise<FabricObject[]> {
  const copy = await original.clone();
  copy.set(place);
  const objects = copy instanceof ActiveSelection ? copy.removeAll() : [copy];
  renewIds(objects);
  for (const object of objects) object.set({ ...fields, evented: true });
  canvas.add(...objects);
  return objects;
}

export const selectAll = (canvas: Canvas, objects: FabricObject[]) =>
  canvas.setActiveObject(objects.length === 1 ? objects[0] : new ActiveSelection(objects, { canvas }));
