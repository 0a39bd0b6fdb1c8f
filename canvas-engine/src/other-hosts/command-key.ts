import type { ContextMenu } from "./context-menu";
import type { Canvas } from "../model";
import { DeviceDetect } from "../util/device-detect";

export interface EditedPage {
  canvas: Canvas;
  contextMenu: ContextMenu;
}

type KeyAction = (page: EditedPage) => void;

const withModifier: Record<string, KeyAction> = {
  c: ({ contextMenu, canvas }) => contextMenu.copy(canvas),
  v: ({ contextMenu, canvas }) => void contextMenu.paste(canvas),
  x: ({ contextMenu, canvas }) => contextMenu.cut(canvas),
  z: ({ canvas }) => canvas.fire("zun_undo", {}),
  y: ({ canvas }) => canvas.fire("zun_redo", {}),
};

const isDelete = (key: string) => key === "delete" || (key === "backspace" && DeviceDetect.isMac());

/** The keys that delete, use the clipboard, and ask the host for undo and redo. */
export const CommandKey = {
  execute(page: EditedPage, event: KeyboardEvent): void {
    const key = event.key.toLowerCase();
    const action: KeyAction | undefined = isDelete(key)
      ? ({ contextMenu, canvas }) => contextMenu.delete(canvas)
      : event.ctrlKey || event.metaKey
        ? withModifier[key]
        : undefined;
    if (!action) return;
    event.preventDefault();
    action(page);
  },
};
