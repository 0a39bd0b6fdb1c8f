import { type FabricObject, Group } from "fabric";

const { _enterGroup, _exitGroup } = Group.prototype;

/**
 * Taking an object into a selection or a group works out its transform anew, and a mirrored one comes out upside down and turned by 180°:
 * it looks the same, but it isn't what the person has set.
 */
Object.assign(Group.prototype, {
  _enterGroup(this: Group, object: FabricObject, ...how: [boolean?]) {
    const { flipX } = object;
    _enterGroup.call(this, object, ...how);
    if (how[0]) mirrorAs(object, flipX !== this.flipX);
  },
  _exitGroup(this: Group, object: FabricObject, ...how: [boolean?]) {
    const { flipX } = object;
    _exitGroup.call(this, object, ...how);
    if (!how[0]) mirrorAs(object, flipX !== this.flipX);
  },
});

/** Both flips at once are a half turn. */
function mirrorAs(object: FabricObject, flipX: boolean): void {
  if (object.flipX === flipX) return;
  const centre = object.getRelativeCenterPoint();
  object.set({ flipX, flipY: !object.flipY, angle: (object.angle + 180) % 360 });
  object.setPositionByOrigin(centre, "center", "center");
  object.setCoords();
}
