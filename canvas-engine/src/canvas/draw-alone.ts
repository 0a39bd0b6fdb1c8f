import { type Canvas, config, type FabricObject, Group } from "../model";
import { MAX_SIDE } from "../util/surface";
import { withProps } from "../util/with-props";

/** Part of a page, in its units. */
export interface Area {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** An element is drawn on a surface of its own first. On a screen a small one will do; a picture shows every pixel that it lacks. */
export const LARGE_SURFACES = { maxCacheSideLimit: MAX_SIDE, perfLimitSizeTotal: MAX_SIDE ** 2 };

/** In these, the order doesn't matter: what has blended with its own shadow may be laid on something else. In others it would vanish, or drown in the shadow. */
const blendsAlone = ({ globalCompositeOperation }: FabricObject): boolean => /^(darken|multiply|lighten|screen|lighter|exclusion)$/.test(globalCompositeOperation);

/**
 * Draws objects where they stand, with the rest of the page hidden: `scale` pixels to a page unit, whatever the zoom and the screen.
 * One alone blends at most with its own shadows and outlines.
 */
export function drawAlone(objects: FabricObject[], area: Area, scale: number): HTMLCanvasElement {
  const canvas = objects[0]!.canvas as Canvas;
  const alone = { _objects: objects, backgroundColor: "", backgroundImage: undefined, overlayImage: undefined, viewportTransform: [1, 0, 0, 1, 0, 0] as Canvas["viewportTransform"] };
  const onPage = () => withProps(config, LARGE_SURFACES, () => withProps(canvas, alone, () => canvas.toCanvasElement(scale, area)));
  const blends = objects.length > 1 || blendsAlone(objects[0]!);
  const draw = () => (blends ? onPage() : withProps(objects[0]!, { globalCompositeOperation: "source-over" }, onPage));
  // On the board, their surfaces may hold small copies of photos.
  if (canvas.isForEditing) for (const object of objects.flatMap(withParts)) object.dirty = true;
  try {
    // The opacity of groups belongs to the page that the picture will stand on.
    return ancestorsOf(objects[0]!).reduce((inner, group) => () => withProps(group, { opacity: 1 }, inner), draw)();
  } finally {
    canvas.calcViewportBoundaries();
  }
}

const withParts = (object: FabricObject): FabricObject[] => [object, ...(object instanceof Group ? object.getObjects().flatMap(withParts) : [])];

const ancestorsOf = ({ group }: FabricObject): FabricObject[] => (group ? [group, ...ancestorsOf(group)] : []);
