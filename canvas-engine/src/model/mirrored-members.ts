import { Canvas, type FabricObject, Group } from "fabric";

interface Recording {
  /** Places a selected object as if it were let go, for its record; answers what it was like. */
  _realizeGroupTransformOnObject(object: FabricObject): Partial<FabricObject>;
}

const { _enterGroup, _exitGroup } = Group.prototype;
const { _realizeGroupTransformOnObject: placeForRecord } = Canvas.prototype as unknown as Recording;

/**
 * Taking an object into a selection or a group works out its transform anew, and a mirrored one comes out upside down and turned by 180°:
 * it looks the same, but it isn't what the person has set.
 */
Object.assign(Group.prototype, {
  _enterGroup(this: Group, object: FabricObject, ...how: [boolean?]) {
    const { flipX } = object;
    _enterGroup.call(this, object, ...how);
    if (!how[0]) return;
    mirrorAs(object, flipX !== this.flipX);
    object.setCoords();
  },
  _exitGroup(this: Group, object: FabricObject, ...how: [boolean?]) {
    const { flipX } = object;
    _exitGroup.call(this, object, ...how);
    if (how[0]) return;
    mirrorAs(object, flipX !== this.flipX);
    object.setCoords();
  },
});

Object.assign(Canvas.prototype, {
  _realizeGroupTransformOnObject(object) {
    const selected = placeForRecord.call(this, object);
    if (selected.flipX !== undefined) mirrorAs(object, selected.flipX !== object.group!.flipX);
    return selected;
  },
} satisfies Recording);

/** Both flips at once are a half turn. */
function mirrorAs(object: FabricObject, flipX: boolean): void {
  if (object.flipX === flipX) return;
  const centre = object.getRelativeCenterPoint();
  object.set({ flipX, flipY: !object.flipY, angle: (object.angle + 180) % 360 });
  object.setPositionByOrigin(centre, "center", "center");
}
