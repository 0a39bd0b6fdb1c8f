import type { DesignListRow, TagCount } from "@wenucraft/bridge";
import { expect, test, vi } from "vitest";
import { pending } from "../session/testing";
import { openLibrary, row } from "./testing";

test("a tag decides every page until something is typed", async () => {
  const asked: string[] = [];
  const { listing } = openLibrary({
    countDesigns: async () => 3,
    listDesigns: async (text, options) => {
      asked.push(`${text}+${options?.offset ?? 0}`);
      return options?.offset ? [row("b"), row("c")] : [row("a"), row("b")];
    },
  });
  vi.useFakeTimers();
  listing.search("card");
  // The search that waits is the tag's from now on.
  await listing.filterTag("wedding");
  await vi.runAllTimersAsync();
  await listing.showMore();
  expect(listing.designs().map(({ id }) => id)).toEqual(["a", "b", "c"]);

  listing.search("cards");
  listing.search("card");
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  expect(asked).toEqual(["wedding+0", "wedding+2", "card+0"]);
  expect([listing.activeTag(), listing.query()]).toEqual([null, "card"]);
});

test("when a tag's last design is gone the whole library shows again", async () => {
  let tags: TagCount[] = [{ tag: "old", count: 1 }];
  const { listing } = openLibrary({ allTags: async () => tags, listDesigns: async (text) => (text ? [] : [row("a")]) });
  await listing.refresh();
  await listing.filterTag("old");
  tags = [];
  await listing.refresh();
  expect([listing.activeTag(), listing.designs().length]).toEqual([null, 1]);
});

test("the list stays in sight while a quick answer is on its way, and a failure takes its place", async () => {
  const answer = pending<DesignListRow[]>();
  const listDesigns = vi.fn(async () => [row("a")]);
  const { listing } = openLibrary({ listDesigns });
  expect(listing.loading()).toBe(true);
  await listing.refresh();
  expect([listing.loading(), listing.total(), listing.more()]).toEqual([false, 1, false]);

  vi.useFakeTimers();
  listDesigns.mockReturnValueOnce(answer.promise);
  const refreshed = listing.refresh();
  vi.advanceTimersByTime(100);
  expect(listing.loading()).toBe(false);
  vi.advanceTimersByTime(100);
  expect(listing.loading()).toBe(true);
  vi.useRealTimers();
  answer.reject(new Error("database is locked"));
  await refreshed;
  expect([listing.loading(), listing.error()]).toEqual([false, "database is locked"]);
  await listing.refresh();
  expect(listing.error()).toBeNull();
});
