/*
 * Runs the page commands against the session from openSession and checks what remains after
 * overlapping presses. Each test starts two calls together, so that the second meets the first
 * still waiting.
 */
import { expect, test, vi } from "vitest";
import { openSession } from "./testing";

test("a page with something on it is deleted only when the person says so, an empty one at once", async () => {
  const asked = vi.fn(async (_number: number) => false);
  const { session, pages, store, edit } = openSession({ askDeletePage: asked });
  await session.openDesign("card");
  pages.addPage();
  edit("red", [{ type: "rect" }]);
  // The first call is waiting for its answer, so the second returns at once: one question, for
  // page 2, and the answer false keeps both pages.
  await Promise.all([pages.deletePage(), pages.deletePage()]);
  expect([store.pageCount(), asked.mock.calls]).toEqual([2, [[2]]]);
  asked.mockResolvedValueOnce(true);
  await pages.deletePage();
  expect(store.pageCount()).toBe(1);

  edit("red");
  pages.addPage();
  await pages.deletePage();
  expect([store.pageCount(), asked.mock.calls.length]).toEqual([1, 2]);
});

test("who presses again while a photo is still on its way gets one page more, and loses none", async () => {
  const { session, pages, store, bridge } = openSession();
  await session.openDesign("card");
  Object.assign(bridge, { isUnderWay: () => true, clearSelection: () => undefined, comesToRest: async () => true });
  await Promise.all([pages.addPage(), pages.addPage()]);
  expect(store.pageCount()).toBe(2);
  // turnPage is still waiting for the canvas to come to rest, so deletePage finds the commands
  // busy and removes nothing.
  await Promise.all([pages.turnPage(-1), pages.deletePage()]);
  expect([store.pageCount(), store.pageIndex()]).toEqual([2, 0]);
});
