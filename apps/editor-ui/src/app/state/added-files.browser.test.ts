import { expect, test, vi } from "vitest";
import { onlyReadable } from "./added-files";
import type { PlatformBridge } from "./platform-bridge";

const HASH = "ab".repeat(32);
const BROKEN = `data:image/png,broken#${HASH}`;
/** All that can be played of a clip whose pictures can't be decoded. */
const SOUND = `data:audio/wav;base64,UklGRiwAAABXQVZFZm10IBAAAAABAAEAQB8AAEAfAAABAAgAZGF0YQgAAACAgICAgICAgA==#${HASH}`;

test.each([
  ["a broken picture", { url: BROKEN, mime: "image/png", shared: false }, "could not load party", [HASH]],
  ["one that the library held before", { url: BROKEN, mime: "image/png", shared: true }, "could not load party", []],
  ["a clip of which only the sound can be played", { url: SOUND, mime: "video/mp4", shared: false }, "could not read party", [HASH]],
  ["a text that is called a track", { url: BROKEN, mime: "audio/mpeg", shared: false }, "could not read party", [HASH]],
  ["a track", { url: SOUND, mime: "audio/wav", shared: false }, null, []],
])("of what can't be shown, nothing stays in the library: %s", async (_kind, added, refusal, removed) => {
  const removePicture = vi.fn(async () => ({ removed: true, usedBy: [], bytesFreed: 1 }));
  const host = { addVideo: async () => ({ ref: "", name: "party", ...added }), removePicture } as Partial<PlatformBridge> as PlatformBridge;
  const answer = onlyReadable(host).addVideo!("wenu_1").then(() => null, ({ message }: Error) => message);
  expect(await answer).toBe(refusal);
  expect(removePicture.mock.calls).toEqual(removed.map((hash) => [hash, { force: true }]));
});
