import { ActiveSelection, type Canvas, type FabricObject, Group } from "../model";
import { mongoObjectId } from "../util/element-id";

declare module "../model" {
  interface StaticCanvas {
    seamlessPatternObjects?: WrapCopy[];
  }
  interface BaseFabricObject {
    /** What an object and its wrap copies have in common. */
    symmetryId?: string;
  }
}

type Place = Pick<FabricObject, "left" | "top" | "scaleX" | "scaleY" | "angle">;

/** A copy of an object in the column and row of a neighbouring page. It is drawn, and nothing else. */
export type WrapCopy = FabricObject & {
  i: number;
  j: number;
  seamlessPatternOriginLeft: number;
  seamlessPatternOriginTop: number;
  seamlessPatternOriginScaleX: number;
  seamlessPatternOriginScaleY: number;
  seamlessPatternOriginAngle: number;
};

/** Edits a page that repeats edge to edge: what leaves it on one side shows again on the other. */
export function initSeamlessPattern(canvas: Canvas): void {
  canvas.seamlessPatternObjects = [];
  const copies = () => canvas.seamlessPatternObjects ?? [];
  const copiesOf = ({ symmetryId }: FabricObject) => copies().filter((copy) => copy.symmetryId === symmetryId);

  const wrap = async (object: FabricObject) => {
    const { symmetryId } = object;
    const made = await makeCopies(object);
    // Meanwhile the object may have gone, joined a selection or been copied anew.
    const isShown = object instanceof ActiveSelection ? canvas.getActiveObject() === object : object.canvas === canvas && !object.group;
    if (!isShown || object.symmetryId !== symmetryId) return;
    canvas.seamlessPatternObjects = [...copies(), ...made];
    canvas.renderAll();
  };
  const wrapAnew = (object: FabricObject) => {
    object.symmetryId = mongoObjectId();
    return wrap(object);
  };
  /** A selection of several objects is copied as a whole; its members are copied again once it is gone. */
  const regroup = () => {
    const active = canvas.getActiveObject();
    const selection = active instanceof ActiveSelection ? active : undefined;
    const hadSelection = copies().some(({ symmetryId }) => !symmetryId);
    if (!selection && !hadSelection) return;
    canvas.seamlessPatternObjects = [];
    for (const object of canvas.getObjects()) if (!object.group) void wrapAnew(object);
    if (selection) void wrap(selection);
  };
  const follow = ({ target }: { target: FabricObject }) => copiesOf(target).forEach((copy) => takePlace(copy, target));

  const refresh = (object: FabricObject) => {
    const { id: _id, type: _type, ...record } = object.toObject() as Place & { id?: string; type: string };
    for (const copy of copiesOf(object)) {
      copy.set(record);
      takePlace(copy, object);
    }
    canvas.renderAll();
  };

  canvas.on({
    "object:added": ({ target }) => void wrapAnew(target),
    "object:removed": ({ target }) => {
      canvas.seamlessPatternObjects = copies().filter((copy) => copy.symmetryId !== target.symmetryId);
      canvas.renderAll();
    },
    "object:moving": follow,
    "object:rotating": follow,
    "object:scaling": follow,
    "selection:created": regroup,
    "selection:updated": regroup,
    "selection:cleared": regroup,
    "object:modified": (event) => {
      const target = event.target ?? canvas.getActiveObject();
      const isGesture = event.target && (event.e || event.transform || event.target instanceof Group);
      if (target && !isGesture) refresh(target);
    },
    "after:render": ({ ctx }) => {
      if (ctx === canvas.getContext()) copies().forEach((copy) => drawCopy(canvas, copy));
    },
  });
}

async function makeCopies(object: FabricObject): Promise<WrapCopy[]> {
  const neighbours = [0, 1, 2].flatMap((i) => [0, 1, 2].map((j) => ({ i, j }))).filter(({ i, j }) => i !== 1 || j !== 1);
  return Promise.all(
    neighbours.map(async (place) => {
      const copy = (await object.clone()) as WrapCopy;
      Object.assign(copy, place, { id: mongoObjectId(), symmetryId: object.symmetryId });
      takePlace(copy, object);
      return copy;
    }),
  );
}

function takePlace(copy: WrapCopy, { left, top, scaleX, scaleY, angle }: Place) {
  copy.seamlessPatternOriginLeft = left;
  copy.seamlessPatternOriginTop = top;
  copy.seamlessPatternOriginScaleX = scaleX;
  copy.seamlessPatternOriginScaleY = scaleY;
  copy.seamlessPatternOriginAngle = angle;
}

function drawCopy(canvas: Canvas, copy: WrapCopy) {
  const zoom = canvas.getZoom();
  copy.set({
    left: canvas.getWidth() * (copy.i - 1) + copy.seamlessPatternOriginLeft * zoom,
    top: canvas.getHeight() * (copy.j - 1) + copy.seamlessPatternOriginTop * zoom,
    scaleX: copy.seamlessPatternOriginScaleX * zoom,
    scaleY: copy.seamlessPatternOriginScaleY * zoom,
    angle: copy.seamlessPatternOriginAngle,
  });
  copy.render(canvas.getContext());
}
