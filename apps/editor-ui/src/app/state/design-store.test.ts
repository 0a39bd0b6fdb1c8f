import type { PageDesign } from "@wenucraft/bridge";
import { beforeEach, describe, expect, test } from "vitest";
import { DesignStore } from "./design-store";
import { createUnsavedChanges } from "./page/unsaved-changes";
import { testDesign } from "./test-design";

const design = (backgrounds: string[], more: Partial<PageDesign> = {}) => testDesign({ ...more, pages: backgrounds.map((background) => ({ background })) });

describe("the open design", () => {
  let store: DesignStore;
  const order = () => store.document()!.pages.map(({ page_num, background }) => `${page_num}${background}`);

  beforeEach(() => {
    store = new DesignStore();
    store.open(design(["A", "B", "C"]));
  });

  test("pages move, go and come with their numbers in step", () => {
    expect(store.movePage(0, 2)).toBe(true);
    expect([order(), store.pageIndex()]).toEqual([["1B", "2C", "3A"], 2]);
    expect(store.movePage(1, 3)).toBe(false);
    expect(store.deletePage()).toBe(true);
    expect([order(), store.pageIndex()]).toEqual([["1B", "2C"], 1]);
    store.goToPage(0);
    store.replaceCurrentPage({ elements: [{ type: "rect" }], background: "B", backgroundImage: null });
    store.duplicatePage(0);
    expect([order(), store.pageIndex()]).toEqual([["1B", "2B", "3C"], 1]);
    expect(store.page()!.elements).toEqual([{ type: "rect" }]);
    store.addPage();
    expect(store.page()).toEqual({ page_num: 3, elements: [], background: null });
    store.open(design(["A"]));
    expect(store.deletePage()).toBe(false);
  });

  test("a page keeps its key while it moves and changes; what takes its place has another", () => {
    store.goToPage(1);
    const key = store.pageKey();
    store.replaceCurrentPage({ elements: [{ type: "rect" }], background: "B2", backgroundImage: null });
    store.movePage(1, 0);
    expect(store.pageKey()).toBe(key);
    store.deletePage();
    expect(store.pageIndex()).toBe(0);
    expect(store.pageKey()).not.toBe(key);
    const again = store.pageKey();
    store.open(store.document()!);
    expect(store.pageKey()).not.toBe(again);
  });

  test("a record that was handed out never changes, and untouched pages are shared", () => {
    const before = store.document()!;
    store.setPageMotion({ effect: "effect2", time: 75 });
    expect(before.pages[0]).toEqual({ page_num: 1, elements: [], background: "A" });
    expect(store.document()!.pages[1]).toBe(before.pages[1]);
  });

  test("page motion: what the patch leaves out stays, and a capture leaves it alone", () => {
    store.setPageMotion({ effect: "effect2", time: 2.5 });
    store.setPageMotion({ time: 0.4 });
    store.replaceCurrentPage({ elements: [], background: null, backgroundImage: null });
    expect(store.page()).toMatchObject({ effect: "effect2", time: 1 });
    store.setPageMotion({ effect: null });
    expect(store.page()).not.toHaveProperty("effect");
  });

  test("guide lines are stored clean; zoom and page index stay within their limits", () => {
    store.setGrid({ v: [10.004, 10.001, 5], h: [] });
    expect(store.document()!.grid).toEqual({ unit: "px", v: [5, 10], h: [] });
    store.goToPage(99);
    store.setZoom(20);
    expect([store.pageIndex(), store.zoom()]).toEqual([2, 8]);
  });

  test.each<[string, "unsaved" | "saved", () => unknown]>([
    ["a new page", "unsaved", () => store.addPage()],
    ["a deleted page", "unsaved", () => store.deletePage()],
    ["a page's effect", "unsaved", () => store.setPageMotion({ effect: "effect2" })],
    ["a guide line", "unsaved", () => store.setGrid({ v: [5], h: [] })],
    ["a soundtrack", "unsaved", () => store.setMusic({ url: "waltz.mp3", name: "Waltz", mime_type: "audio/mpeg" })],
    ["a page taken over from the canvas", "saved", () => store.replaceCurrentPage({ elements: [], background: null, backgroundImage: null })],
    ["a name", "saved", () => store.rename("Tea")],
    ["another design", "saved", () => store.open(design(["A"]))],
  ])("%s counts as %s", (_change, state, make) => {
    const { dirty } = createUnsavedChanges(store);
    make();
    expect(dirty() ? "unsaved" : "saved").toBe(state);
  });

  test("a new page of a video design moves as the others do", () => {
    store.open(design(["A"], { video: true }));
    store.addPage();
    expect(store.page()).toEqual({ page_num: 2, elements: [], background: null, effect: "effect1" });
  });
});
