import { BaseFabricObject, Canvas } from "fabric";

// Stored designs leave these values out, counting on the defaults they were made with.
Object.assign(BaseFabricObject.ownDefaults, { originX: "left", originY: "top" });

Object.assign(Canvas.ownDefaults, {
  // Shift scales about the centre (see the object events): it must not free the proportions or slant the object too.
  uniScaleKey: null,
  altActionKey: null,
  // The host shows its own context menu.
  stopContextMenu: false,
  fireRightClick: false,
  fireMiddleClick: false,
});
