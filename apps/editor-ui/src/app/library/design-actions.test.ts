import { expect, test, vi } from "vitest";
import type { PlatformBridge } from "../state/platform-bridge";
import { exportedNotice } from "./design-actions";
import { openLibrary, row } from "./testing";

const card = row("wenu_1", { name: "Card" });

test.each<[string, Partial<PlatformBridge>, string]>([
  ["a rename that is refused", { renameDesign: async () => Promise.reject(new Error("disk full")) }, "Rename failed: disk full"],
  ["a rename of a design that is gone", { renameDesign: async () => false }, "Rename failed: “Card” is no longer in the library"],
  ["a rename", { renameDesign: async () => true }, "Renamed to “Party”"],
])("%s says so", async (_, host, said) => {
  const { actions, status } = openLibrary(host);
  actions.rename(card);
  await actions.commitRename(card, " Party ");
  expect([status.text(), actions.renaming()]).toEqual([said, null]);
});

test("a name is sent once, and only when it changed", async () => {
  const renameDesign = vi.fn(async () => true);
  const { actions } = openLibrary({ renameDesign });
  for (const typed of ["  ", "Card", "Party"]) {
    actions.rename(card);
    // Enter, then the field that loses the keyboard.
    await Promise.all([actions.commitRename(card, typed), actions.commitRename(card, typed)]);
  }
  expect(renameDesign.mock.calls).toEqual([["wenu_1", "Party"]]);
});

test.each([
  ["duplicate", { duplicateDesign: async () => Promise.reject(new Error("disk full")) }, "Duplicate failed: disk full"],
  ["remove", { deleteDesign: async () => Promise.reject(new Error("design not found")) }, "Delete failed: design not found"],
  ["remove", { deleteDesign: async () => ({ removed: false }) }, ""],
  ["remove", { deleteDesign: async () => ({ removed: true }) }, "Deleted “Card”"],
  ["exportPackage", { exportDesign: async () => null }, ""],
] as const)("%s ends with what happened", async (action, host, said) => {
  const { actions, status } = openLibrary(host);
  await actions[action](card);
  expect(status.text()).toBe(said);
});

test("an exported package names the fonts that it lacks", () => {
  expect(exportedNotice("Card", {})).toBe("Exported “Card”");
  expect(exportedNotice("Card", { fontsOmittedNames: ["A", "B", "C", "D"], fontWarnings: [{ font: "E", right: "" }] })).toBe(
    "Exported “Card” — 4 orvane font(s) left out, as they can’t be passed on (A, B, C…). Text in them shows a substitute font where the design is opened, unless that library has the fonts too — 1 font(s) have unconfirmed redistribution rights",
  );
});
