import type { Shortcut, ShortcutGroupName } from "./commands";
import { IS_MAC, modifierTexts } from "./key-combo";

interface ShortcutGroup {
  group: ShortcutGroupName;
  rows: Shortcut[];
}

/** Second keys for a command that is listed already. */
const LEFT_OUT = ["zoom-in-shift", "redo-y"];
const ARROWS = "← ↑ → ↓";

/** The commands as help shows them: by group, each once, the arrow keys in one row. */
export function helpRows(list: readonly Shortcut[], mac = IS_MAC): ShortcutGroup[] {
  const groups = new Map<ShortcutGroupName, Shortcut[]>();
  for (const command of list) {
    const rows = groups.get(command.group) ?? [];
    const move = command.group === "Move";
    const listed = rows.some((row) => row.label === command.label && (move || row.keys === command.keys));
    if (listed || LEFT_OUT.includes(command.id)) continue;
    const arrows = command.label === "Move 1 px" ? ARROWS : modifierTexts(mac).shift + ARROWS;
    groups.set(command.group, [...rows, move ? { ...command, keys: arrows } : command]);
  }
  return [...groups].map(([group, rows]) => ({ group, rows }));
}
