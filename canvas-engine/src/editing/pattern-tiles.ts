import { util, reviveObject, type Canvas, type ElementRecord, type FabricObject } from "../model";

/** A picture or a text that is repeated over an area. */
interface Pattern extends FabricObject {
  /** Lays the tiles anew, from the place and size of `source`. */
  reCreateObjects(source?: FabricObject): void;
  /** The area that patterns may share; those that do have rectangles with one id. */
  imagePatternRect?: FabricObject;
}

export const isPattern = (object: FabricObject): object is Pattern =>
  object.type === "imagePattern" || object.type === "textboxPattern";

/** Lays the tiles of the selected patterns anew once a scaling or a turn has finished. */
export async function layTilesOfSelection(canvas: Canvas) {
  const active = canvas.getActiveObject();
  if (!active) return;
  if (isPattern(active)) {
    for (const pattern of sharingArea(canvas, active)) pattern.reCreateObjects();
  } else {
    const members = canvas.getActiveObjects().filter(isPattern);
    if (members.length === 0) return;
    await Promise.all(members.map(async (pattern) => pattern.reCreateObjects(await onPage(pattern))));
  }
  canvas.requestRenderAll();
}

function sharingArea(canvas: Canvas, pattern: Pattern): Pattern[] {
  const area = pattern.imagePatternRect;
  if (!area) return [pattern];
  const others = canvas.getObjects().filter(isPattern);
  return [pattern, ...others.filter((other) => other !== pattern && other.imagePatternRect?.id === area.id)];
}

/** A copy that stands on the page where a member of a selection stands. */
async function onPage(member: FabricObject): Promise<FabricObject> {
  const matrix = member.calcTransformMatrix();
  const copy = await reviveObject(member.toObject() as ElementRecord);
  util.applyTransformToObject(copy, matrix);
  return copy;
}
