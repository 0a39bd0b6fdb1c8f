import type { PageDesign } from "@wenucraft/bridge";
import { expect, test, vi } from "vitest";
import type { DesignSession } from "./design-session";
import { design, openSession, pending } from "./testing";

test("of two designs asked for in a row the last one opens, whichever arrives first", async () => {
  const slow = pending<PageDesign>();
  const { session, store } = openSession({ loadDesign: (id) => (id === "slow" ? slow.promise : Promise.resolve(design(id))) });
  const first = session.openDesign("slow");
  expect(await session.openDesign("quick")).toBe(true);
  slow.resolve(design("slow"));
  expect(await first).toBe(false);
  expect(store.document()?.id).toBe("quick");
});

test("restored work opens unsaved", async () => {
  const { session, dirty, store } = openSession({ offerRecovery: async () => design("card", { name: "restored" }) });
  await session.openDesign("card");
  expect([store.title(), dirty(), session.view()]).toEqual(["restored", true, "editor"]);
});

test.each([
  ["cancel", "card", true],
  ["save", "other", false],
  ["discard", "other", false],
] as const)("%s leaves the design %s open", async (answer, open, unsaved) => {
  const { session, edit, dirty, store, platform } = openSession({ askUnsaved: async () => answer });
  await session.openDesign("card");
  edit("red");
  await session.switchDesign("other");
  expect([store.document()?.id, dirty()]).toEqual([open, unsaved]);
  expect(platform.saveDesign).toHaveBeenCalledTimes(answer === "save" ? 1 : 0);
  // Or the changes would be offered again.
  expect(platform.clearRecovery).toHaveBeenCalledTimes(answer === "cancel" ? 0 : 1);
});

test("photos that are still on their way are saved, too, before the design is left", async () => {
  const { session, edit, store, bridge, platform } = openSession({ askUnsaved: async () => "save" });
  await session.openDesign("card");
  edit("first photo");
  bridge.allDone.mockImplementation(async () => edit("all photos"));
  await session.backToLibrary();
  expect(store.document()).toBeNull();
  expect(platform.saveDesign.mock.calls).toMatchObject([["card", { pages: [{ background: "all photos" }] }]]);
});

test.each<[string, (session: DesignSession) => Promise<unknown>]>([
  ["another design", (session) => session.switchDesign("other")],
  ["the library", (session) => session.backToLibrary()],
  ["the desktop", (session) => session.closeWindow()],
])("a design that could not be saved is not left for %s", async (_place, leave) => {
  const closeNow = vi.fn(async () => true as const);
  const { session, edit, dirty, store, status } = openSession({ askUnsaved: async () => "save", saveDesign: () => Promise.reject(new Error("disk full")), closeNow });
  await session.openDesign("card");
  edit("red");
  await leave(session);
  expect([store.document()?.id, session.view(), dirty(), status.text()]).toEqual(["card", "editor", true, "Save failed: disk full"]);
  expect(closeNow).not.toHaveBeenCalled();
});

test("changes that could not be saved are kept for the next start when the window closes", async () => {
  const closeNow = vi.fn(async () => true as const);
  const { session, saver, edit, platform } = openSession({ askUnsaved: async () => "discard", saveDesign: () => Promise.reject(new Error("disk I/O error")), closeNow });
  await session.openDesign("card");
  edit("red");
  await saver.save();
  edit("blue");
  await session.closeWindow();
  expect(closeNow).toHaveBeenCalled();
  expect(platform.writeRecovery.mock.calls).toMatchObject([["card", { pages: [{ background: "blue" }] }]]);
  expect(platform.clearRecovery).not.toHaveBeenCalled();

  // Once they were given up, that save is forgotten.
  await session.backToLibrary();
  await session.openDesign("card");
  edit("green");
  await session.closeWindow();
  expect(platform.clearRecovery).toHaveBeenCalledTimes(2);
});

test("a disk that is gone holds no window open", async () => {
  const closeNow = vi.fn(async () => true as const);
  const { session, edit } = openSession({ askUnsaved: async () => "discard", clearRecovery: () => Promise.reject(new Error("ENOTCONN")), closeNow });
  await session.openDesign("card");
  edit("red");
  await session.closeWindow();
  expect(closeNow).toHaveBeenCalled();
});

test("changes that were given up count again when the next design does not open", async () => {
  const { session, edit, dirty, store, status, platform } = openSession({ askUnsaved: async () => "discard" });
  await session.openDesign("card");
  edit("red");
  platform.loadDesign.mockRejectedValueOnce(new Error("design other not found"));
  await session.switchDesign("other");
  expect([store.document()?.id, dirty(), status.text()]).toEqual(["card", true, "design other not found"]);
  expect(platform.clearRecovery).not.toHaveBeenCalled();
});

test("changes that were given up count again when the design can't be left", async () => {
  const { session, edit, dirty, status } = openSession({ askUnsaved: async () => "discard", clearRecovery: () => Promise.reject(new Error("disk full")) });
  await session.openDesign("card");
  edit("red");
  await session.backToLibrary();
  expect([session.view(), dirty(), status.text()]).toEqual(["editor", true, "Could not leave the design: disk full"]);
});

test("a design that is being saved is left without a question", async () => {
  const stored = pending<{ saved: boolean; bytes: number }>();
  const { session, saver, edit, platform } = openSession({ saveDesign: () => stored.promise });
  await session.openDesign("card");
  edit("red");
  void saver.save();
  const left = session.backToLibrary();
  stored.resolve({ saved: true, bytes: 1 });
  await left;
  expect([session.view(), platform.askUnsaved.mock.calls.length]).toEqual(["library", 0]);
});

test("work done while the next design loads is asked about too", async () => {
  const next = pending<PageDesign>();
  const { session, edit, dirty, store, platform } = openSession();
  await session.openDesign("card");
  platform.loadDesign.mockReturnValueOnce(next.promise);
  const switched = session.switchDesign("other");
  edit("red");
  next.resolve(design("other"));
  await switched;
  expect(platform.askUnsaved).toHaveBeenCalledOnce();
  expect([store.document()?.id, dirty()]).toEqual(["card", true]);
});

test("taking out lost pictures stores unsaved work first, and stops when that fails", async () => {
  const dropMissingAssets = vi.fn(async () => ({ dropped: 1, cleared: 1 }));
  const { session, edit, status, platform } = openSession({ dropMissingAssets });
  await session.openDesign("card");
  edit("red");
  platform.saveDesign.mockRejectedValueOnce(new Error("disk full"));
  await session.dropMissing();
  expect([dropMissingAssets.mock.calls.length, session.dropping(), status.text()]).toEqual([0, false, "Save failed: disk full"]);

  await session.dropMissing();
  expect([dropMissingAssets.mock.calls.length, status.text()]).toEqual([1, "2 element(s) removed — their pictures were gone"]);
});

test("a lost picture is told of until nothing on the page needs it", async () => {
  const lost = "assets/images/rose.png";
  const { session, saver, edit } = openSession({ loadDesign: async (id) => design(id, { missingAssets: [lost] }) });
  await session.openDesign("card");
  edit("red", [{ type: "image", src: lost }]);
  await saver.save();
  expect(session.missing()).toEqual([lost]);
  edit("red");
  await saver.save();
  expect(session.missing()).toEqual([]);
});

test("a text in a font that the design lost is told of", async () => {
  const font = `zunFont${"0a".repeat(12)}`;
  const text = { type: "textbox", fontFamily: `'${font}', Georgia` };
  const { session, status } = openSession({ loadDesign: async (id) => design(id, { pages: [{ page_num: 1, elements: [text], background: null }] }) });
  await session.openDesign("card");
  expect(status.text()).toBe("1 page(s) — 1 font(s) missing, so some text is in a substitute and may not sit where it did");
});
