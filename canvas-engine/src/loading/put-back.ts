import { type ElementRecord, type FabricObject, reviveFields, reviveObject, type StaticCanvas } from "../model";
import type { PageContent } from "./canvas-helper";

/**
 * Shows a page as it was serialised, on a canvas that holds another state of it: only what has changed is made anew,
 * since an undo step is mostly about one element of hundreds.
 */
export async function putBack(canvas: StaticCanvas, page: PageContent): Promise<void> {
  const now = contentOf(canvas);
  const unchanged = byRecord(canvas.getObjects().filter((object) => !object.excludeFromExport), now.objects);
  const objects = await Promise.all(page.objects.map((record) => unchanged.get(JSON.stringify(record))?.shift() ?? reviveObject(structuredClone(record))));
  const settings = await changedBackground(now, page);

  const { renderOnAddRemove } = canvas;
  canvas.renderOnAddRemove = false;
  try {
    canvas.remove(...canvas.getObjects().filter((object) => !objects.includes(object)));
    objects.forEach((object, index) => {
      if (object.canvas === canvas) canvas.moveObjectTo(object, index);
      else canvas.insertAt(index, object);
    });
    canvas.set(settings);
  } finally {
    canvas.renderOnAddRemove = renderOnAddRemove;
  }
}

/** Nothing, if there is an element that can't be stored: it is to go, and the others are made anew. */
function contentOf(canvas: StaticCanvas): PageContent {
  try {
    return canvas.toJSON() as PageContent;
  } catch {
    return { objects: [] };
  }
}

function byRecord(objects: FabricObject[], records: ElementRecord[]): Map<string, FabricObject[]> {
  const found = new Map<string, FabricObject[]>();
  objects.forEach((object, index) => {
    const record = JSON.stringify(records[index]);
    const same = found.get(record);
    if (same) same.push(object);
    else found.set(record, [object]);
  });
  return found;
}

async function changedBackground(now: PageContent, { background, backgroundImage }: PageContent): Promise<object> {
  const isSame = (a: unknown, b: unknown) => JSON.stringify(a ?? null) === JSON.stringify(b ?? null);
  return {
    ...(!isSame(now.background, background) && (await reviveFields({ backgroundColor: background ?? "" }))),
    ...(!isSame(now.backgroundImage, backgroundImage) && { backgroundImage: backgroundImage ? await reviveObject(structuredClone(backgroundImage)) : undefined }),
  };
}
