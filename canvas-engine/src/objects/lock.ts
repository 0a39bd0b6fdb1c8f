import type { FabricObject } from "../model";

declare module "../model" {
  interface BaseFabricObject {
    lock(): void;
    unlock(): void;
    customerLock(): void;
    customerUnlock(): void;
    hide(): void;
    show(): void;
  }
}

const setLocked = (object: FabricObject, locked: boolean) => {
  object.set({ locked, selectable: !locked, evented: !locked });
  if (object.zunElementType === "text") object.set({ editable: !locked });
};

const setVisible = (object: FabricObject, visible: boolean) => object.set({ visible, hasBorders: visible, hasControls: visible });

export const lockOperations = {
  lock(this: FabricObject) {
    setLocked(this, true);
  },
  unlock(this: FabricObject) {
    setLocked(this, false);
  },
  customerLock(this: FabricObject) {
    this.customerLocked = true;
  },
  customerUnlock(this: FabricObject) {
    this.customerLocked = false;
  },
  hide(this: FabricObject) {
    setVisible(this, false);
  },
  show(this: FabricObject) {
    setVisible(this, true);
  },
};
