import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { DesignListRow } from "@wenucraft/bridge";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { inPage } from "../src/page-driver/page-tools";
import { signIn } from "../src/page-driver/steps";
import { listRecovery, writeRecovery } from "../src/recovery/recovery-files";
import { type RunningApp, startApp } from "./app";
import { documentOf, label, packageOf } from "./designs";

/** Answers to a search that are held back until the test lets them go. */
const { held } = vi.hoisted(() => ({ held: new Map<string, { asked: () => void; release: Promise<void> }>() }));
vi.mock("../src/channels/designs", async (original) => {
  const { designChannels } = await original<typeof import("../src/channels/designs")>();
  return {
    designChannels: (app: Parameters<typeof designChannels>[0]) => {
      const channels = designChannels(app);
      const list = async (query: unknown, options: unknown): Promise<DesignListRow[]> => {
        const rows = channels["vault:list"](query, options);
        const hold = held.get(String(query));
        hold?.asked();
        await hold?.release;
        return rows;
      };
      return { ...channels, "vault:list": list };
    },
  };
});

function hold(query: string) {
  let release!: () => void;
  const asked = new Promise<void>((told) => held.set(query, { asked: told, release: new Promise((done) => (release = done)) }));
  return { asked, release };
}

let run: RunningApp;
beforeEach(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
});
afterEach(async () => {
  held.clear();
  await run.stop();
  vi.restoreAllMocks();
});

test("65 designs are paged and searched while an answer is late", async () => {
  for (let i = 1; i <= 65; i += 1) run.app.vault.createDesign({ name: `Card ${i}`, width: 100, height: 100 });
  run.app.vault.createDesign({ name: "Poster", width: 100, height: 100 });
  const page = inPage(run.window);
  await page(signIn, "Mia");
  const type = (text: string) => page(({ need, enter }, typed) => enter(need("wenu-library .bar input"), typed), text);
  const shows = (count: string, cards: number) =>
    vi.waitFor(async () => expect(await page(({ need, all }) => [need(".count").textContent, all(".card").length])).toEqual([count, cards]), 5000);
  await shows("60 of 66", 60);

  // The older search is answered last.
  const cards = hold("card");
  await type("card");
  await cards.asked;
  await type("poster");
  await shows("1 design", 1);
  cards.release();
  await new Promise((done) => setTimeout(done, 300));
  await shows("1 design", 1);

  await type("card");
  await shows("60 of 65", 60);
  expect(await page(({ need }) => need(".show-more").textContent)).toBe("Show more (5 more)");
  // A further page of one search doesn't end up under another.
  const more = hold("card");
  await run.click(".show-more");
  await more.asked;
  await type("poster");
  await shows("1 design", 1);
  more.release();
  await new Promise((done) => setTimeout(done, 300));
  await shows("1 design", 1);

  await type("card");
  await shows("60 of 65", 60);
  await run.click(".show-more");
  await shows("65 designs", 65);
  expect(await page(({ find }) => find(".show-more"))).toBeNull();
});

test("a name is typed over on its card, and the card stays closed", async () => {
  const { id } = run.app.vault.createDesign({ name: "Card", width: 100, height: 100 });
  await run.window.reload();
  const page = inPage(run.window);
  await page(signIn, "Mia");
  await page(({ until, find }) => until(() => find(".card")));
  const { input } = run.window;
  const rename = async (name: string) => {
    await run.click(".actions .rename");
    await page(({ until }) => until(() => document.activeElement?.matches(".rename-field")));
    await input.text(name);
  };

  await rename("Spring");
  await input.key("Space");
  await run.click(".rename-field");
  await input.key("End");
  await input.text("party");
  await input.key("Enter");
  await vi.waitFor(async () => expect(await page(({ find }) => find("header .status")?.textContent)).toBe("Renamed to “Spring party”"), 5000);
  expect([run.app.vault.get(id)?.row.name, await page(({ find }) => find("wenu-library") !== null)]).toEqual(["Spring party", true]);

  await rename("Something else");
  await input.key("Escape");
  await page(({ until, find }) => until(() => find(".card .name")));
  expect(run.app.vault.get(id)?.row.name).toBe("Spring party");
});

test("Enter in the name of a new design creates it once, unless it is too large", async () => {
  const page = inPage(run.window);
  await page(signIn, "Mia");
  const { input } = run.window;
  await run.click(".create");
  const typeInto = async (field: string, text: string) => {
    await run.click(`wenu-new-design ${field}`);
    await input.key("KeyA", ["control"]);
    await input.text(text);
  };
  for (const width of ["99999", "5"]) {
    await typeInto(".three input", width);
    await typeInto("input[type=text]", `Width ${width}`);
    await Promise.all([input.key("Enter"), input.key("Enter")]);
  }
  await page(({ until, find }) => until(() => find("wenu-canvas")));
  expect(run.app.vault.list().map(({ name }) => name)).toEqual(["Width 5"]);
});

test("a double click on a card answers no question, and one on a button of a dialog presses nothing behind it", async () => {
  for (let i = 1; i <= 20; i += 1) {
    const { id } = run.app.vault.createDesign({ name: `Card ${i}`, width: 100, height: 100 });
    writeRecovery(run.app.vault, id, documentOf("Unsaved", [[]]));
  }
  await run.window.reload();
  const page = inPage(run.window);
  await page(signIn, "Mia");
  await page(({ until, all }) => until(() => all(".card").length === 20));
  const { input } = run.window;
  const press = async (at: { x: number; y: number }, clickCount = 1) => {
    await input.mouse({ type: "down", ...at, clickCount });
    await input.mouse({ type: "up", ...at, clickCount });
  };
  const isAsked = () => page(() => (document.activeElement as HTMLElement).style.display === "contents");

  // Where "Discard" will stand there is a card.
  const discard = await page(() => ({ x: Math.round(innerWidth / 2) + 48, y: Math.round(innerHeight / 2) + 55 }));
  await press(discard);
  await vi.waitFor(async () => expect(await isAsked()).toBe(true));
  await press(discard, 2);
  expect([await isAsked(), listRecovery(run.app.vault).length]).toEqual([true, 20]);
  await vi.waitFor(async () => {
    await press(discard);
    expect(listRecovery(run.app.vault)).toHaveLength(19);
  });

  await run.click("header .back");
  await run.click("wenu-library .create");
  const cancel = await page(({ atRest, all }) => atRest(() => {
    const { left, top, width, height } = all("wenu-new-design .actions button")[0]!.getBoundingClientRect();
    return { x: left + width / 2, y: top + height / 2 };
  }));
  await press(cancel);
  const behind = await page(async ({ until, find }, { x, y }) => {
    await until(() => !find("wenu-new-design"));
    return Boolean(document.elementFromPoint(x, y)!.closest(".card"));
  }, cancel);
  await press(cancel, 2);
  expect([behind, await page(({ need }) => need("header .status").textContent)]).toEqual([true, ""]);
});

test("a package that is dropped on the library comes in, and kept changes are offered with the design that they were made on", async () => {
  run.app.vault.importPackage(packageOf("wenu_card", documentOf("Mine", [[]])));
  writeRecovery(run.app.vault, "wenu_card", documentOf("Mine", [[label("Ana")]]));
  const page = inPage(run.window);
  await page(signIn, "Mia");
  const recovered = () => page(({ all }) => all("wenu-library .recovered button").map((button) => button.textContent));
  await vi.waitFor(async () => expect(await recovered()).toEqual(["Mine"]), 5000);
  const file = join(run.folder, "card.wenu");
  writeFileSync(file, packageOf("wenu_card", documentOf("Card", [[]])));
  // Only the browser makes a file that has a place on the disk.
  const { session } = (run.window as unknown as { page: { session: { send(method: string, options: object): Promise<{ result: { objectId: string } }> } } }).page;
  const { result } = await session.send("Runtime.evaluate", { expression: 'globalThis.chosen = Object.assign(document.createElement("input"), { type: "file" })' });
  await session.send("DOM.setFileInputFiles", { files: [file], objectId: result.objectId });
  await page(async ({ until, find }) => {
    const dataTransfer = new DataTransfer();
    dataTransfer.items.add((globalThis as unknown as { chosen: HTMLInputElement }).chosen.files![0]!);
    (await until(() => find("wenu-library")))!.dispatchEvent(new DragEvent("drop", { dataTransfer, bubbles: true, cancelable: true }));
  });
  await vi.waitFor(async () => expect(await page(({ find }) => find("wenu-library .grid .name")?.textContent)).toBe("Card"), 5000);
  await vi.waitFor(async () => expect(await recovered()).toEqual(["Mine copy"]), 5000);
});
