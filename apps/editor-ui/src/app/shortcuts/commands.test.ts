/*
 * Checks the command table and the texts and combinations made from its keys, for Apple systems
 * and others. Most tests only read the table, so they build it over empty objects; the alignment
 * test runs a command and needs a bridge with mocks.
 */
import { expect, test, vi } from "vitest";
import type { AddCommands } from "../session/add-commands";
import type { CanvasBridge, SelectionSummary } from "../state/canvas-bridge";
import { buildCommands } from "./commands";
import { helpRows } from "./help-rows";
import { comboFromEvent, comboLabel, formatCombo } from "./key-combo";

/**
 * Being empty is enough, because buildCommands touches the bridge only inside the run functions.
 */
const noBridge = {} as CanvasBridge;
const commands = (mac: boolean, bridge = noBridge) => buildCommands(bridge, {} as AddCommands, () => null, mac);
const keysOf = (id: string, mac: boolean) => commands(mac).find((command) => command.id === id)!.keys;

test("no two commands share a key", () => {
  // Further keys count as well: mod+Digit2 with its Numpad2 gives two combinations. The Set drops
  // repeats, so a shared one makes it smaller than the list.
  const combos = commands(false).flatMap((command) => command.codes.map((code) => formatCombo({ ...command, code })));
  expect(new Set(combos).size).toBe(combos.length);
});

// Modifiers stand in the order shift, alt, mod, however the combination was written. The delete
// and zoom-in-shift rows have texts of their own, set in the table.
test.each([
  ["redo", "⇧⌘Z", "Shift+Ctrl+Z"],
  ["unlock-all", "⌥⌘2", "Alt+Ctrl+2"],
  ["distribute-h", "⇧⌥H", "Shift+Alt+H"],
  ["delete", "⌫", "Delete"],
  ["zoom-in-shift", "⌘+", "Ctrl++"],
  ["zoom-out", "⌘−", "Ctrl+−"],
  ["nudge10-ArrowLeft", "⇧←", "Shift+←"],
  ["deselect", "Esc", "Esc"],
])("%s reads %s on Apple systems and %s elsewhere", (id, apple, elsewhere) => {
  expect([keysOf(id, true), keysOf(id, false)]).toEqual([apple, elsewhere]);
});

test.each([
  ["mod+shift+KeyZ", "⇧⌘Z", "Ctrl+Shift+Z"],
  ["mod+alt+Numpad2", "⌥⌘2", "Ctrl+Alt+2"],
  ["Backspace", "⌫", "Backspace"],
  ["mod+Enter", "⌘Enter", "Ctrl+Enter"],
])("a person's own %s reads %s on Apple systems and %s elsewhere", (combo, apple, elsewhere) => {
  expect([comboLabel(combo, true), comboLabel(combo, false)]).toEqual([apple, elsewhere]);
});

// The typed character decides where it is known: "z" from the key KeyY counts as KeyZ. "ü" is not,
// so its position BracketLeft stays, and the number pad keeps its own code. Shift is dropped for
// ";", which needs it only on the German keyboard, but kept for "?".
test.each([
  ["z", "KeyY", false, "mod+KeyZ"],
  ["+", "BracketRight", false, "mod+Equal"],
  ["-", "Slash", false, "mod+Minus"],
  [";", "Comma", true, "mod+Semicolon"],
  ["?", "Minus", true, "mod+shift+Slash"],
  ["]", "Digit9", false, "mod+BracketRight"],
  ["ü", "BracketLeft", false, "mod+BracketLeft"],
  ["+", "NumpadAdd", false, "mod+NumpadAdd"],
])("Ctrl and %s on a German keyboard's %s (with Shift: %s) count as %s", (key, code, shiftKey, counts) => {
  expect(comboFromEvent({ key, code, shiftKey, ctrlKey: true } as KeyboardEvent, false)).toBe(counts);
});

test("help lists each command once, with the arrow keys in one row", () => {
  const rows = helpRows(commands(false), false).flatMap((group) => group.rows);
  expect(rows.filter((row) => row.group === "Move").map((row) => [row.label, row.keys])).toEqual([
    ["Move 1 px", "← ↑ → ↓"],
    ["Move 10 px", "Shift+← ↑ → ↓"],
  ]);
  // Four commands carry these two labels, two each, and two rows are expected for them.
  expect(rows.filter((row) => row.label === "Redo" || row.label === "Zoom in")).toHaveLength(2);
  expect(rows.filter((row) => row.label === "Lock / unlock")).toHaveLength(2);
});

test("alignment means the page for one element, and the others for several", () => {
  const bridge = { selection: vi.fn(), alignSelected: vi.fn(), alignToPage: vi.fn() };
  const centre = commands(false, bridge as unknown as CanvasBridge).find((command) => command.id === "align-centre")!;
  // The answers are used up in turn, one for each run: 1 element, then 3. A run that asked for the
  // selection twice would take the wrong one.
  bridge.selection.mockReturnValueOnce({ count: 1 } as SelectionSummary).mockReturnValueOnce({ count: 3 } as SelectionSummary);
  centre.run();
  centre.run();
  expect(bridge.alignToPage.mock.calls).toEqual([["horizontal_center"]]);
  expect(bridge.alignSelected.mock.calls).toEqual([["center"]]);
});
