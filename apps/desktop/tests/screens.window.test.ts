import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { InPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { label, picture, shape } from "./designs";
import { openNew } from "./editor";

const LONG = "A name that is far too long for any of the places in which it is to stand";

let run: RunningApp;
let page: InPage;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
  const opened = await openNew(run, LONG, [[{ ...label(LONG, LONG), zunElementType: "text" }]]);
  page = opened.page;
  for (const number of [1, 2]) await run.app.vault.addAsset(opened.id, picture(number), { ext: "png", source: "upload" });
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

/** What is cut off in the window and tells nobody its whole text. */
const cutOff = () => page(({ all, tidy }) => all("body *").filter((element) => {
  const isCut = getComputedStyle(element).textOverflow === "ellipsis" && element.scrollWidth > element.clientWidth;
  return isCut && !element.closest("[title]:not([title=''])");
}).map((element) => `${element.className}: ${tidy(element.textContent)}`));

test("names that are too long for their place are read whole by pointing at them", async () => {
  await page(({ texts, select }) => select(texts()[0]!));
  expect(await cutOff()).toEqual([]);
  await run.click("wenu-font-picker .current");
  await page(({ until }) => until(() => document.activeElement!.matches(".font-search")));
  expect(await cutOff()).toEqual([]);
  await run.window.input.key("Escape");
  await page(({ until, find }) => until(() => !find("wenu-font-picker .menu")));
});

test("with keys alone one gets from a text that is typed to the controls around the page, part after part, and types on", async () => {
  const { input } = run.window;
  await page(({ texts, select }) => select(texts()[0]!));
  await page(({ texts }) => void texts()[0]!.enterEditing());
  const way: string[] = [];
  for (const held of [[], [], [], [], ["shift"], []] as const) {
    await input.key("F6", [...held]);
    way.push(await page(() => document.activeElement!.closest("header, wenu-sidebar, .pagebar, wenu-inspector")!.localName));
  }
  expect(way).toEqual(["header", "wenu-sidebar", "div", "wenu-inspector", "div", "wenu-inspector"]);
  await input.key("F6");
  await input.text("Back: ");
  await vi.waitFor(async () => expect(await page(({ texts }) => texts()[0]!.text)).toContain("Back: "));
  await input.key("Escape");
});

const placesOf = (selector: string) => page(({ all }, wanted) => all(wanted).map((element) => {
  const { left, top, width } = element.getBoundingClientRect();
  return [left, top, width].map(Math.round);
}), selector);

/** Whatever is chosen, said or under way: a press lands where it was meant. */
async function expectStill(selector: string, act: () => Promise<unknown>): Promise<void> {
  await page(({ until, all }, wanted) => until(() => all(wanted).length > 1), selector);
  const before = await placesOf(selector);
  await act();
  expect(await placesOf(selector)).toEqual(before);
}

test("buttons keep their places while a picture or a page is exported, and their lists close alone", async () => {
  await page(({ select, texts }) => select(texts()[0]!));
  await run.click("header .quick-export");
  await expectStill("wenu-quick-export button", async () => {
    await run.click("wenu-quick-export [data-format=jpg]");
    await vi.waitFor(async () => expect(await page(({ find }) => find("[data-format=jpg].on"))).not.toBeNull());
  });
  await run.window.input.key("Escape");

  await run.click("wenu-export-menu > button");
  await run.click(".pdf-paper");
  await vi.waitFor(async () => expect(await page(({ find }) => Boolean(find("select:open")))).toBe(true));
  await run.window.input.key("Escape");
  expect(await page(({ find }) => [Boolean(find("select:open")), Boolean(find(".pdf-paper"))])).toEqual([false, true]);

  run.app.seams.forcedExportDir = run.folder;
  let finish = (_result: never) => {};
  run.app.exporters.exportDesignPdf = () => new Promise((resolve) => (finish = resolve));
  await expectStill("header > button, wenu-export-menu > button", async () => {
    await run.click("wenu-export-menu .go");
    await page(({ until, find }) => until(() => find("wenu-export-menu > button")!.textContent!.includes("Exporting…") && !find("wenu-export-menu .sheet")));
  });
  finish({ files: ["card.pdf"], pages: [{}], copies: 1 } as never);
});

test("a guide's place has a decimal comma, the next one is typed after Enter, and a line isn't offered to fill the page", async () => {
  await page(({ select }) => select());
  await run.click(".guide-pos");
  await run.window.input.key("KeyA", ["control"]);
  for (const sign of "12,5") await run.window.input.text(sign);
  await run.window.input.key("Enter");
  await run.window.input.text("30");
  await run.window.input.key("Enter");
  await vi.waitFor(async () => expect(await page(({ all }) => all(".guide-chip").map(({ textContent }) => parseFloat(textContent!.slice(2))))).toEqual([12.5, 30]));
  run.app.seams.forcedUnsavedChoice = "discard";
  for (const [name, isOffered] of [["rectangle", true], ["line", false]] as const) {
    await page(async ({ add }, title) => void (await add(title)), `Add a ${name}`);
    await vi.waitFor(async () => expect(await page(({ find }) => Boolean(find("wenu-inspector .fill")))).toBe(isOffered));
  }
});

test("stored files lie beside each other, and the New design sheet keeps its buttons where they are", async () => {
  await run.click("header .back");
  await run.click("header .nav button:last-child");
  await page(({ until, all }) => until(() => all("wenu-assets li").length === 2));
  const [first, second] = await placesOf("wenu-assets li");
  expect([second![1], second![0]! > first![0]! + first![2]!]).toEqual([first![1], true]);
  await run.click("header .nav button");
  expect(await cutOff()).toEqual([]);

  await run.click("wenu-library .create");
  await expectStill("wenu-new-design .actions button", async () => {
    await run.click("wenu-new-design [type=checkbox]");
    await page(({ until, find }) => until(() => !find("wenu-new-design .resolution")));
  });
  await expectStill("wenu-new-design .actions button", async () => {
    await run.click("wenu-new-design .three input");
    await run.window.input.text("99999");
    await page(({ until, find }) => until(() => find("wenu-new-design .error")));
  });
});

test("a design shows once its fonts are there; left before that, it opens whole the next time", async () => {
  ({ page } = await openNew(run, "Board", [[shape("a", 50), shape("b", 300), label("Ana")]]));
  await run.click("header .back");
  await page(({ until, find }) => until(() => find("wenu-library .grid li")));
  const openBoard = () => page(async ({ until, all }) => {
    const card = () => all("wenu-library .grid li").find((item) => item.textContent!.includes("Board"))?.querySelector<HTMLElement>(".card");
    (await until(card))!.click();
  });
  await page(() => {
    const loading = new Promise<void>((done) => addEventListener("fonts-loaded", () => done(), { once: true }));
    Object.defineProperty(document.fonts, "ready", { configurable: true, value: loading });
  });
  await openBoard();
  expect(await page(({ until, count }) => until(() => count() > 0, 0, 1000))).toBe(false);
  await run.click("header .back");
  await page(async ({ until, find }) => {
    await until(() => find("wenu-library"));
    Reflect.deleteProperty(document.fonts, "ready");
    dispatchEvent(new Event("fonts-loaded"));
  });
  await openBoard();
  await vi.waitFor(async () => expect(await page(({ count }) => count())).toBe(3), 10_000);
  await run.click("header .back");
});

test("letters on the board are those of the files, whatever the screens do with theirs", async () => {
  ({ page } = await openNew(run, "Digits", [[label("11:30")]]));
  const [onBoard, inFile] = await page(({ canvas }) => [canvas().lowerCanvasEl, document.createElement("canvas")].map((surface) => {
    const ctx = surface.getContext("2d")!;
    ctx.font = `40px ${getComputedStyle(document.body).fontFamily}`;
    return ctx.measureText("11:30").width;
  }));
  expect(onBoard).toBe(inFile);
});

test("in a low window, too, a list opens beside its control, where a hand that shakes chooses nothing", async () => {
  await run.window.setSize(1200, 650);
  ({ page } = await openNew(run, "Low", [[shape("a", 0)]]));
  await page(async ({ selectById, need }) => {
    await selectById("a");
    need(".blend-mode").scrollIntoView({ block: "center" });
  });
  await run.click(".blend-mode");
  expect(await page(({ need, until }) => until(() => need(".blend-mode").matches(":open")).then(() => {
    const { left, top, height } = need(".blend-mode").getBoundingClientRect();
    return document.elementFromPoint(left + 20, top + height / 2)!.localName;
  }))).toBe("select");
});
