import { expect, test, vi } from "vitest";
import { onlyReadable } from "./added-files";
import type { PlatformBridge } from "./platform-bridge";

const HASH = "ab".repeat(32);
const BROKEN = `data:image/png,broken#${HASH}`;
/** All that can be played of a clip whose pictures can't be decoded. */
const SOUND = `data:audio/wav;base64,UklGRiwAAABXQVZFZm10IBAAAAABAAEAQB8AAEAfAAABAAgAZGF0YQgAAACAgICAgICAgA==#${HASH}`;
/** Cut out of a web page: it can be drawn, though it isn't a picture by itself. */
const STAR = `data:image/svg+xml,${encodeURIComponent('<svg><path d="M0 0H9V9Z"/></svg>')}#${HASH}`;

test.each<[string, "addImage" | "addVideo" | "addShape" | "addAudio", string, string | null]>([
  ["a broken picture", "addImage", BROKEN, "could not load party"],
  ["a clip of which only the sound can be played", "addVideo", SOUND, "could not read party"],
  ["a text that is called a track", "addAudio", BROKEN, "could not read party"],
  ["a text that is called a drawing", "addShape", BROKEN, "party has no shapes in it"],
  ["a track", "addAudio", SOUND, null],
  ["a drawing", "addShape", STAR, null],
])("of what can't be used, nothing stays in the library: %s", async (_kind, add, url, refusal) => {
  const answerTo = async (shared: boolean, ...usedBy: string[]) => {
    const removePicture = vi.fn(async (_hash: string, { force = false } = {}) => ({ removed: force, usedBy: usedBy.map((id) => ({ id, name: id })), bytesFreed: 1 }));
    const host = { [add]: async () => ({ url, shared, name: "party", mime: "video/mp4" }), removePicture } as Partial<PlatformBridge> as PlatformBridge;
    const told = await onlyReadable(host)[add]!("wenu_1").then(() => null, ({ message }: Error) => message);
    return [told, removePicture.mock.calls.filter(([, options]) => options?.force).map(([hash]) => hash)];
  };
  expect(await answerTo(false, "wenu_1")).toEqual([refusal, refusal ? [HASH] : []]);
  // What lay there before, or is in another design by now, stays.
  expect(await answerTo(true, "wenu_1")).toEqual([refusal, []]);
  expect(await answerTo(false, "wenu_1", "wenu_2")).toEqual([refusal, []]);
});
