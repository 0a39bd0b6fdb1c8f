import { beforeEach, describe, expect, test } from "vitest";
import { createUndoHistory, MAX_CHARACTERS } from "./undo-history";

/** A page that is one text; loads end when the test says so. */
function textPage() {
  const loads: { snapshot: string; end: (error?: Error) => Promise<void> }[] = [];
  const page = {
    text: "a",
    loads,
    read: () => page.text,
    show(snapshot: string) {
      return new Promise<void>((resolve, reject) => {
        loads.push({
          snapshot,
          async end(error) {
            if (error) reject(error);
            else {
              page.text = snapshot;
              resolve();
            }
            await new Promise((next) => setTimeout(next));
          },
        });
      });
    },
  };
  return page;
}

describe("undo history", () => {
  let page: ReturnType<typeof textPage>;
  let history: ReturnType<typeof createUndoHistory>;

  const change = (text: string) => {
    page.text = text;
    history.record();
  };
  const offers = () => [history.canUndo(), history.canRedo()];

  beforeEach(() => {
    page = textPage();
    history = createUndoHistory(page);
    history.begin(page.text);
  });

  test("takes steps back and forth; a new step ends what could be redone", async () => {
    expect(offers()).toEqual([false, false]);
    change("b");
    change("c");
    const undone = history.undo();
    await page.loads[0].end();
    await undone;
    expect(page.text).toBe("b");
    expect(offers()).toEqual([true, true]);
    const redone = history.redo();
    await page.loads[1].end();
    await redone;
    expect(page.text).toBe("c");
    expect(offers()).toEqual([true, false]);
    void history.undo();
    await page.loads[2].end();
    change("d");
    expect(offers()).toEqual([true, false]);
  });

  test("two loads never run at once: steps taken meanwhile lead to one more", async () => {
    for (const text of "bcde") change(text);
    const all = Promise.all([history.undo(), history.undo(), history.undo(), history.redo()]);
    expect(page.loads.map(({ snapshot }) => snapshot)).toEqual(["d"]);
    await page.loads[0].end();
    expect(page.loads.map(({ snapshot }) => snapshot)).toEqual(["d", "c"]);
    await page.loads[1].end();
    await all;
    expect(page.text).toBe("c");
  });

  test("a load that fails brings the former page and both lists back", async () => {
    change("b");
    const undone = history.undo();
    expect(history.lastWhole()).toBe("b");
    undone.catch(() => {});
    await page.loads[0].end(new Error("no room"));
    expect(page.loads[1].snapshot).toBe("b");
    await page.loads[1].end();
    await expect(undone).rejects.toThrow("no room");
    expect(page.text).toBe("b");
    expect(offers()).toEqual([true, false]);
  });

  test("what changes nothing is no step, and leaves what can be redone", async () => {
    change("b");
    void history.undo();
    await page.loads[0].end();
    change("a");
    expect(offers()).toEqual([false, true]);
  });

  test("keeps forty steps, and fewer when they are large", async () => {
    for (let step = 0; step < 45; step += 1) change(String(step));
    let steps = 0;
    while (history.canUndo()) {
      const undone = history.undo();
      await page.loads.at(-1)!.end();
      await undone;
      steps += 1;
    }
    expect(steps).toBe(40);
    expect(page.text).toBe("4");

    const large = "x".repeat(MAX_CHARACTERS / 2);
    history.begin("small");
    change(large);
    change(large.replace("x", "y"));
    change("after");
    void history.undo();
    await page.loads.at(-1)!.end();
    void history.undo();
    await page.loads.at(-1)!.end();
    expect(history.canUndo()).toBe(false);
    expect(page.text).toBe(large);
  });

  describe("of a text that is typed", () => {
    /** The pages that undo and redo lead through, oldest first; the one that is shown stands in brackets. */
    async function steps(): Promise<string[]> {
      const shown = page.text;
      while (history.canUndo()) await history.undo();
      const pages = [page.text];
      while (history.canRedo()) {
        await history.redo();
        pages.push(page.text);
      }
      return pages.map((text) => (text === shown ? `[${text}]` : text));
    }

    beforeEach(() => {
      const { show } = page;
      page.show = (snapshot) => {
        const shown = show(snapshot);
        return page.loads.at(-1)!.end().then(() => shown);
      };
    });

    test.each([
      ["is one step however often somebody paused", ["b", "bc", "bcd"], ["a", "[bcd]"]],
      ["keeps what else was done in between", ["b", "=B", "Bc", "Bcd"], ["a", "b", "B", "[Bcd]"]],
      ["keeps the state in which it is left", ["b", "bc", "bcd", "undo"], ["a", "[bc]", "bcd"]],
      ["can be had again when all of it was taken back", ["b", "bc", "undo", "undo"], ["[a]", "bc"]],
      ["is none when all of it was deleted again", ["b", "a"], ["[a]"]],
      ["is none when all of it was deleted again, also where that was taken back", ["b", "a", "undo", "undo"], ["[a]"]],
    ])("%s", async (_what, done, expected) => {
      for (const what of done) {
        if (what === "undo") await history.undo();
        else if (what.startsWith("=")) change(what.slice(1));
        else {
          page.text = what;
          history.record(true);
        }
      }
      history.joinTyped();
      expect(await steps()).toEqual(expected);
    });

    test("pushes nothing out that was done before", async () => {
      change("b");
      for (let letters = 1; letters < 60; letters += 1) {
        page.text += "x";
        history.record(true);
      }
      expect((await steps()).slice(0, 2)).toEqual(["a", "b"]);
    });

    test("goes back pause by pause also after a long day's work", async () => {
      for (let step = 0; step < 45; step += 1) change(String(step));
      for (page.text of ["0171", "0171 555", "0171 555 please"]) history.record(true);
      expect((await steps()).slice(-4)).toEqual(["44", "0171", "0171 555", "[0171 555 please]"]);
      history.joinTyped();
      expect(await steps()).toHaveLength(41);
    });
  });
});
