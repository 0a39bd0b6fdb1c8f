/*
 * Defines the editor's keyboard commands as one ordered list, each with its keys, the text that
 * shows them and the function it runs. buildCommands parses each combination, derives the shown
 * text for the platform and wraps calls to the canvas bridge, the add commands or the host in
 * closures. Nothing is run while the list is built; selection, guides and host are looked up when
 * a command runs. The order matters, because an earlier command wins when two answer to the same
 * press.
 */
import type { AddCommands } from "../session/add-commands";
import type { CanvasBridge, PageAlignment } from "../state/canvas-bridge";
import { afterEntry } from "../ui/finish-entry";
import { goToPart } from "../ui/window-parts";
import { IS_MAC, type KeyCombo, type Keys, keyText, modifierTexts, parseCombo } from "./key-combo";

/**
 * The settings list compares with "Move" by name: rows of that group get no button for new keys.
 */
export type ShortcutGroupName = "Selection" | "Clipboard" | "History" | "Object" | "Arrange" | "Align" | "Move" | "View" | "File";

/**
 * The modifiers are inherited from Keys and hold for every entry in codes. There must be at least
 * one code, since the built-in combination is formed from the first.
 */
export interface Shortcut extends Omit<Keys, "code"> {
  /** Stable: the person's own combinations are stored by it. */
  id: string;
  group: ShortcutGroupName;
  label: string;
  /** The keys as shown. */
  keys: string;
  /** The first is the primary one. */
  codes: string[];
  /** Works while somebody types, too, unless the keys are letters. */
  whileTyping?: boolean;
  run: () => unknown;
}

/** What only the root component can do. */
export interface ShortcutHost {
  save(): void;
  addText(): void;
  zoomIn(): void;
  zoomOut(): void;
  zoomFit(): void;
  zoomActual(): void;
  /** A command that the person gave by key did not work. */
  failed(error: unknown): void;
  showHelp(): void;
  isEditor(): boolean;
}

/**
 * What a line of the table states; add turns it into a Shortcut. The combination is text such as
 * "mod+shift+KeyZ", where mod reads as ⌘ on Apple systems and Ctrl elsewhere.
 */
interface Row {
  combo: KeyCombo;
  run: () => unknown;
  /** Further keys that do the same with the same modifiers. */
  also?: string[];
  /** Where the keys are not written as their codes say. */
  keys?: string;
  whileTyping?: boolean;
}

/** The keyboard commands in their order: the first that matches a key press runs. */
export function buildCommands(bridge: CanvasBridge, adding: AddCommands, host: () => ShortcutHost | null, mac = IS_MAC): Shortcut[] {
  const modifiers = modifierTexts(mac);
  const commands: Shortcut[] = [];
  const add = (group: ShortcutGroupName, id: string, label: string, row: Row): void => {
    const { code, ...held } = parseCombo(row.combo);
    // The fixed list sets the order of the modifiers, not the combination: "mod+alt+Digit2" gives
    // ⌥⌘2 on Apple systems and Alt+Ctrl+2 elsewhere. A text given in the row replaces all of this,
    // modifiers included.
    const keys = row.keys ?? (["shift", "alt", "mod"] as const).filter((name) => held[name]).map((name) => modifiers[name]).join("") + keyText(code, mac);
    // The further keys share the modifiers: "mod+alt+Digit2" with Numpad2 answers to mod+alt on
    // both keys. The combination's own code goes first, as the primary one.
    commands.push({ id, group, label, keys, ...held, codes: [code, ...(row.also ?? [])], whileTyping: row.whileTyping, run: row.run });
  };

  add("Selection", "select-all", "Select all", { combo: "mod+KeyA", run: () => bridge.selectAll() });
  // While something is dragged, dropHandle is not called at all. If neither a drag nor a handle is
  // there to give up, Escape clears the selection.
  add("Selection", "deselect", "Deselect / stop editing text", { combo: "Escape", run: () => (bridge.isDragging() || bridge.dropHandle() ? bridge.giveUp() : bridge.deselect()) });
  add("Selection", "next", "Select next element", { combo: "Tab", run: () => bridge.selectNext(1) });
  add("Selection", "previous", "Select previous element", { combo: "shift+Tab", run: () => bridge.selectNext(-1) });

  add("Clipboard", "copy", "Copy", { combo: "mod+KeyC", run: () => bridge.copy() });
  add("Clipboard", "cut", "Cut", { combo: "mod+KeyX", run: () => bridge.cut() });
  add("Clipboard", "paste", "Paste", { combo: "mod+KeyV", run: () => adding.paste() });
  add("Clipboard", "duplicate", "Duplicate", { combo: "mod+KeyD", run: () => bridge.duplicate() });
  add("Clipboard", "copy-style", "Copy layer style", { combo: "mod+alt+KeyC", run: () => bridge.copyStyle() });
  add("Clipboard", "paste-style", "Paste layer style", { combo: "mod+alt+KeyV", run: () => bridge.pasteStyle() });

  add("History", "undo", "Undo", { combo: "mod+KeyZ", run: () => bridge.undo() });
  add("History", "redo", "Redo", { combo: "mod+shift+KeyZ", run: () => bridge.redo() });
  add("History", "redo-y", "Redo", { combo: "mod+KeyY", run: () => bridge.redo() });

  // With a selection the expression stops there, so T adds a text box only when nothing is
  // selected.
  add("Object", "add-text", "Add a text box (nothing selected)", { combo: "KeyT", run: () => bridge.selection() || host()?.addText() });
  // Both keys delete on both platforms; only the shown text differs.
  add("Object", "delete", "Delete", { combo: "Delete", also: ["Backspace"], keys: mac ? "⌫" : "Delete", run: () => bridge.deleteSelected() });
  add("Object", "group", "Group", { combo: "mod+KeyG", run: () => bridge.group() });
  add("Object", "ungroup", "Ungroup", { combo: "mod+shift+KeyG", run: () => bridge.ungroup() });
  add("Object", "lock", "Lock / unlock", { combo: "mod+shift+KeyL", run: () => bridge.toggleSelectedLock() });
  add("Object", "hide", "Hide / show", { combo: "mod+shift+KeyH", run: () => bridge.toggleSelectedVisible() });
  add("Object", "lock-num", "Lock / unlock", { combo: "mod+Digit2", also: ["Numpad2"], run: () => bridge.toggleSelectedLock() });
  add("Object", "hide-num", "Hide / show", { combo: "mod+Digit3", also: ["Numpad3"], run: () => bridge.toggleSelectedVisible() });
  add("Object", "unlock-all", "Unlock every layer", { combo: "mod+alt+Digit2", also: ["Numpad2"], run: () => bridge.unlockAll() });
  add("Object", "show-all", "Show every hidden layer", { combo: "mod+alt+Digit3", also: ["Numpad3"], run: () => bridge.showAll() });

  add("Arrange", "forward", "Bring forward", { combo: "mod+BracketRight", run: () => bridge.order("bring_forward") });
  add("Arrange", "backward", "Send backward", { combo: "mod+BracketLeft", run: () => bridge.order("bring_backward") });
  add("Arrange", "front", "Bring to front", { combo: "mod+shift+BracketRight", run: () => bridge.order("bring_to_front") });
  add("Arrange", "back", "Send to back", { combo: "mod+shift+BracketLeft", run: () => bridge.order("send_to_back") });

  type Edge = Parameters<CanvasBridge["alignSelected"]>[0];
  // Decides at each press, not when the list is built. No selection counts as 0 and one element as
  // 1, and both go to alignToPage; from two on, the elements are aligned by alignSelected.
  const align = (edge: Edge, page: PageAlignment) => () =>
    (bridge.selection()?.count ?? 0) > 1 ? bridge.alignSelected(edge) : bridge.alignToPage(page);
  add("Align", "align-left", "Align left", { combo: "alt+KeyA", run: align("left", "left") });
  add("Align", "align-right", "Align right", { combo: "alt+KeyD", run: align("right", "right") });
  add("Align", "align-top", "Align top", { combo: "alt+KeyW", run: align("top", "top") });
  add("Align", "align-bottom", "Align bottom", { combo: "alt+KeyS", run: align("bottom", "bottom") });
  // The two bridge methods name the same line differently: "center" among elements is
  // "horizontal_center" on the page.
  add("Align", "align-centre", "Centre horizontally", { combo: "alt+KeyH", run: align("center", "horizontal_center") });
  add("Align", "align-middle", "Centre vertically", { combo: "alt+KeyV", run: align("middle", "vertical_center") });
  add("Align", "distribute-h", "Distribute horizontal spacing", { combo: "shift+alt+KeyH", run: () => bridge.distributeSelected("horizontal") });
  add("Align", "distribute-v", "Distribute vertical spacing", { combo: "shift+alt+KeyV", run: () => bridge.distributeSelected("vertical") });

  // Makes eight commands, two for each arrow. Left has the direction -1, 0, so alone it nudges by
  // -1, 0 and with Shift by -10, 0. The arrow's code is part of the id, which keeps the ids
  // distinct.
  for (const [arrow, x, y] of [["ArrowLeft", -1, 0], ["ArrowRight", 1, 0], ["ArrowUp", 0, -1], ["ArrowDown", 0, 1]] as const) {
    add("Move", `nudge-${arrow}`, "Move 1 px", { combo: arrow, run: () => bridge.nudge(x, y) });
    add("Move", `nudge10-${arrow}`, "Move 10 px", { combo: `shift+${arrow}`, run: () => bridge.nudge(x * 10, y * 10) });
  }

  add("View", "zoom-in", "Zoom in", { combo: "mod+Equal", also: ["NumpadAdd"], run: () => host()?.zoomIn() });
  // Where "+" is typed with Shift on the Equal key, the press arrives with shift held and does not
  // match the command above. The text leaves Shift out and reads ⌘+ or Ctrl++.
  add("View", "zoom-in-shift", "Zoom in", { combo: "mod+shift+Equal", keys: `${modifiers.mod}+`, run: () => host()?.zoomIn() });
  add("View", "zoom-out", "Zoom out", { combo: "mod+Minus", also: ["NumpadSubtract"], run: () => host()?.zoomOut() });
  add("View", "zoom-fit", "Fit page to window", { combo: "mod+Digit0", also: ["Numpad0"], run: () => host()?.zoomFit() });
  add("View", "zoom-100", "Actual size (100%)", { combo: "mod+Digit1", also: ["Numpad1"], run: () => host()?.zoomActual() });
  add("View", "guides", "Show or hide guides", { combo: "mod+Semicolon", run: () => bridge.setGuides({ show: !bridge.guides().show }) });
  add("View", "help", "Keyboard shortcuts", { combo: "shift+Slash", keys: "?", run: () => host()?.showHelp() });

  // The host is looked up inside the callback, so at the moment afterEntry calls it.
  add("File", "save", "Save", { combo: "mod+KeyS", whileTyping: true, run: () => afterEntry(document, () => host()?.save()) });
  // Last: whoever gave F6 to another command has that.
  add("Selection", "next-part", "Next part of the window", { combo: "F6", whileTyping: true, run: () => goToPart(document, 1) });
  // Shares the F6 key with the command above and differs by shift alone; -1 goes the other way
  // round.
  add("Selection", "previous-part", "Previous part of the window", { combo: "shift+F6", whileTyping: true, run: () => goToPart(document, -1) });
  return commands;
}
