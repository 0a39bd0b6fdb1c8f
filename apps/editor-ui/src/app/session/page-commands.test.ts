import { expect, test, vi } from "vitest";
import { openSession } from "./testing";

test("a page with something on it is deleted only when the person says so, an empty one at once", async () => {
  const asked = vi.fn(async (_number: number) => false);
  const { session, pages, store, edit } = openSession({ askDeletePage: asked });
  await session.openDesign("card");
  pages.addPage();
  edit("red", [{ type: "rect" }]);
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
