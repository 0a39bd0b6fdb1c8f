import { readFileSync } from "node:fs";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { type RunningApp, startApp } from "./app";
import { label } from "./designs";
import { openNew } from "./editor";

let run: RunningApp;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

const music = `data:audio/mp4;base64,${readFileSync(new URL("../fixtures/video/music.m4a", import.meta.url)).toString("base64")}`;

const text = (words: string) => ({ ...label(words), zunElementType: "text" });

test("a design plays with its music, again and again; closed midway it falls silent and leaves the board as it was", async () => {
  const { page } = await openNew(run, "Film", [[text("Ana")], [text("Ben")]], { video: true, music: { url: music } });
  const seen = await page(async ({ need, find, until, enter, canvas, wait }) => {
    const board = () => canvas().getElement().toDataURL() + JSON.stringify(canvas());
    const before = board();
    const tracks = new Set<HTMLMediaElement>();
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      tracks.add(this);
      return play.call(this);
    };
    const choose = (select: string, value: string) => {
      const field = need<HTMLSelectElement>(select);
      field.value = value;
      field.dispatchEvent(new Event("change", { bubbles: true }));
    };
    choose(".page-effect", "effect2");
    enter(need<HTMLInputElement>(".page-time"), "1", "change");
    need(".preview").click();
    const status = () => find("wenu-preview .status")?.textContent ?? "";
    await until(() => / s · /.test(status()));
    const ready = status();
    const pictures = async () => {
      const seen = new Set<string>();
      need("wenu-preview .play").click();
      await until(() => status() === "Playing…");
      await until(() => {
        seen.add(need<HTMLCanvasElement>("wenu-preview .lower-canvas").toDataURL());
        return need("wenu-preview .play").textContent!.includes("Replay");
      });
      return seen.size;
    };
    const shown = [await pictures(), await pictures()];
    const done = status();
    need("wenu-preview .play").click();
    await wait(200);
    const sounds = [...tracks].map(({ paused }) => paused);
    need("wenu-preview .close").click();
    await until(() => !find("wenu-preview"));
    return { ready, shown, done, sounds, silent: [...tracks].every(({ paused }) => paused), same: board() === before };
  });
  expect(seen).toMatchObject({ ready: "4 s · 2 pages · with music", done: "4 s", sounds: [false], silent: true, same: true });
  for (const count of seen.shown) expect(count).toBeGreaterThan(2);
});
