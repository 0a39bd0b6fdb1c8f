import type { ContextMenuCommand, ContextMenuState } from "@wenucraft/bridge";
import type { MenuItem } from "@wenucraft/desktop-shell";
import type { App } from "../app";
import { asRecord, type Handlers } from "./handlers";

/** The canvas's menu: the page carries out what it answers. */
export const contextMenuChannels = (app: App) => ({
  "menu:context": async (sent) => {
    const state = asRecord(sent) as ContextMenuState;
    const { forcedContextChoice, contextMenuStates } = app.seams;
    if (forcedContextChoice) {
      contextMenuStates.push(state);
      return forcedContextChoice.shift() ?? null;
    }
    return ((await app.mainWindow?.popupMenu(contextMenu(state))) ?? null) as ContextMenuCommand | null;
  },
}) satisfies Partial<Handlers>;

export function contextMenu(state: ContextMenuState): MenuItem[] {
  const selected = Boolean(state.hasSelection);
  const item = (label: string, id: ContextMenuCommand, enabled = selected, accelerator?: string): MenuItem =>
    ({ label, id, enabled, accelerator });
  const separator: MenuItem = { type: "separator" };
  return [
    item("Copy", "copy", selected, "CmdOrCtrl+C"),
    item("Cut", "cut", selected, "CmdOrCtrl+X"),
    item("Paste", "paste", Boolean(state.canPaste), "CmdOrCtrl+V"),
    item("Duplicate", "duplicate"),
    // Never done by itself: a bought design's boxes are wide on purpose, for longer names.
    item("Fit box to text", "text:fit", state.canFitText === true),
    separator,
    item("Quick Export…", "export:object"),
    separator,
    item("Copy Layer Style", "style:copy"),
    item("Paste Layer Style", "style:paste", selected && state.canPasteStyle === true),
    separator,
    item("Bring to Front", "bring_to_front"),
    item("Bring Forward", "bring_forward"),
    item("Send Backward", "bring_backward"),
    item("Send to Back", "send_to_back"),
    separator,
    {
      label: "Align to Page",
      enabled: selected,
      submenu: [
        item("Centre", "align:center_both"),
        item("Centre Horizontally", "align:horizontal_center"),
        item("Centre Vertically", "align:vertical_center"),
        separator,
        item("Top", "align:top"),
        item("Bottom", "align:bottom"),
        item("Left", "align:left"),
        item("Right", "align:right"),
      ],
    },
    separator,
    item("Delete", "delete", selected, "Delete"),
  ];
}
