import type { PageDesign } from "@wenucraft/bridge";
import { expect, test, vi } from "vitest";
import { testDesign } from "../state/test-design";
import { openSession, pending } from "./testing";

/** The colours of the pages at each call. */
const stored = (save: { mock: { calls: unknown[][] } }) => save.mock.calls.map(([, document]) => (document as PageDesign).pages.map(({ background }) => background).join(" "));

test("what is changed while a save runs stays unsaved, and the next save stores it", async () => {
  const answer = pending<{ saved: boolean; bytes: number }>();
  const saveDesign = vi.fn(() => answer.promise);
  const { session, saver, edit, dirty, status } = openSession({ saveDesign });
  await session.openDesign("card");
  edit("red");
  const first = saver.save();
  edit("blue");
  const second = saver.save();
  expect(stored(saveDesign)).toEqual(["red"]);

  answer.resolve({ saved: true, bytes: 3000 });
  expect(await first).toBe(true);
  expect(dirty()).toBe(true);
  expect(await second).toBe(true);
  expect(stored(saveDesign)).toEqual(["red", "blue"]);
  expect([dirty(), saver.saving(), status.text()]).toEqual([false, false, "Saved — 3KB"]);
});

test.each([
  ["stored nothing", async () => ({ saved: false, bytes: 0 }), "Save failed: the design is no longer in the library"],
  ["broke off", () => Promise.reject(new Error("disk full")), "Save failed: disk full"],
])("a save that %s leaves the design changed and its recovery copy in place", async (_, saveDesign, told) => {
  const { session, saver, edit, dirty, status, platform } = openSession({ saveDesign });
  await session.openDesign("card");
  edit("red");
  await saver.writeRecovery();
  expect(await saver.save()).toBe(false);
  expect([dirty(), saver.saving(), status.text()]).toEqual([true, false, told]);
  expect(platform.clearRecovery).not.toHaveBeenCalled();
});

test("a recovery copy has the open page in its place; it is written once for each change, and again when it failed", async () => {
  const writeRecovery = vi.fn().mockRejectedValueOnce(new Error("disk full")).mockResolvedValue(true);
  const loadDesign = async (id: string) => testDesign({ id, pages: [{ background: "first" }, { background: "second" }] });
  const { session, saver, edit, store } = openSession({ writeRecovery, loadDesign });
  await session.openDesign("card");
  store.goToPage(1);
  await saver.writeRecovery();
  expect(writeRecovery).not.toHaveBeenCalled();

  edit("red");
  await saver.writeRecovery();
  await saver.writeRecovery();
  await saver.writeRecovery();
  edit("blue");
  await saver.writeRecovery();
  expect(stored(writeRecovery)).toEqual(["first red", "first red", "first blue"]);
  expect(store.page()?.background).toBe("second");
});

test("a copy that is still being written does not outlive the changes that were given up", async () => {
  const written = pending<boolean>();
  const { session, saver, edit, platform } = openSession({ writeRecovery: () => written.promise, askUnsaved: async () => "discard" });
  await session.openDesign("card");
  edit("red");
  void saver.writeRecovery();
  const left = session.backToLibrary();
  await Promise.resolve();
  expect(platform.clearRecovery).not.toHaveBeenCalled();
  written.resolve(true);
  await left;
  expect(platform.clearRecovery).toHaveBeenCalledWith("card");
});
