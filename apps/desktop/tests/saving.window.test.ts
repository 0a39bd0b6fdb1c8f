import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { type RunningApp, startApp } from "./app";
import { label, PIXEL } from "./designs";
import { openNew, storedPages } from "./editor";

let run: RunningApp;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

test("pages turned faster than they are drawn keep their own texts", async () => {
  const { id, page } = await openNew(run, "Menu", [[label("Starters")], [label("Mains")], [label("Desserts")]]);
  await page(async ({ headerButton, buttons, until, pageLabel, find }) => {
    headerButton("Add an ellipse")!.click();
    await until(() => find("header .save.dirty"));
    const next = buttons(".pagebar").find(({ title }) => title === "Next page")!;
    next.click();
    next.click();
    find("header .save")!.click();
    await until(() => pageLabel() === "3 / 3" && find("header .status")!.textContent!.startsWith("Saved"));
  });
  expect(storedPages(run, id)).toEqual([["Starters", "ellipse"], ["Mains"], ["Desserts"]]);
});

test("while the next page loads, the controls beside it stay under the mouse", async () => {
  const { page } = await openNew(run, "Film", [[label("Spring")], [label("Summer")]]);
  const places = await page(async ({ need, buttons, until, texts }) => {
    const place = () => need("wenu-page-panel .guide-centre").getBoundingClientRect().top;
    const seen = new Set([place()]);
    const watch = new MutationObserver(() => seen.add(place()));
    watch.observe(need("wenu-page-panel"), { childList: true, subtree: true });
    buttons(".pagebar").find(({ title }) => title === "Next page")!.click();
    await until(() => texts()[0]?.text === "Summer", 300);
    watch.disconnect();
    return [...seen];
  });
  expect(places).toHaveLength(1);
});

test("what is added while a save runs is still to be saved", async () => {
  const { id, page } = await openNew(run, "Card", [[label("Ana")]]);
  const save = await page(async ({ headerButton, until, find }) => {
    headerButton("Add a rectangle")!.click();
    await until(() => find("header .save.dirty"));
    find("header .save")!.click();
    headerButton("Add an ellipse")!.click();
    await until(() => find("header .status")!.textContent!.startsWith("Saved"), 300);
    return find("header .save")!.textContent;
  });
  expect([save, storedPages(run, id)]).toEqual(["Save", [["Ana", "rect"]]]);

  await page(async ({ until, find }) => {
    find("header .save")!.click();
    await until(() => !find("header .save.dirty"));
  });
  expect(storedPages(run, id)).toEqual([["Ana", "rect", "ellipse"]]);
});

test("whatever changes a saved design can be saved", async () => {
  const { page } = await openNew(run, "Booklet", [[label("Front")], [label("Back")]]);
  const click = (selector: string) => () => run.click(selector);
  const changes: [string, () => Promise<void>][] = [
    ["an ellipse", click('header button[title^="Add an ellipse"]')],
    ["an undo", () => run.window.input.key("KeyZ", ["control"])],
    ["a new page", click('.pagebar [title="Add a blank page"]')],
    ["a page moved", click('.pagebar [title="Move page earlier"]')],
    ["a page deleted", click('.pagebar [title="Delete this page"]')],
    ["guides", click("wenu-page-panel .guide-centre")],
  ];
  for (const [change, make] of changes) {
    await make();
    await vi.waitFor(async () => expect([change, await page(({ find }) => Boolean(find("header .save.dirty:not(:disabled)")))]).toEqual([change, true]), 5000);
    await run.click("header .save");
    await page(({ until, find }) => until(() => !find("header .save.dirty")));
  }
});

test.each([
  ["is on it", false, "", [2, 1]],
  ["is nowhere if it takes long to store, and that is said", true, "Could not add photo.png: the page it was meant for is no longer open", [1, 1]],
])("a picture that was dropped on a page just left %s", async (_what, isLate, said, counts) => {
  const { page } = await openNew(run, `Leaflet ${isLate}`, [[label("Outside")], [label("Inside")]]);
  const { vault } = run.app;
  let store = () => {};
  const isStored = new Promise<void>((resolve) => (store = resolve));
  const add = vault.addAsset.bind(vault);
  if (isLate) vi.spyOn(vault, "addAsset").mockImplementationOnce(async (...file) => (await isStored, add(...file)));
  await page(async ({ need, buttons, until, texts }, png) => {
    const files = new DataTransfer();
    files.items.add(new File([await (await fetch(png)).blob()], "photo.png"));
    need("wenu-canvas .stage").dispatchEvent(new DragEvent("drop", { dataTransfer: files, bubbles: true, cancelable: true }));
    buttons(".pagebar").find(({ title }) => title === "Next page")!.click();
    await until(() => texts()[0]?.text === "Inside");
  }, `data:image/png;base64,${PIXEL.toString("base64")}`);
  store();
  const seen = await page(async ({ need, clickInPageBar, until, texts, count }, said) => {
    await until(() => need("header .status").textContent.startsWith(said));
    const inside = count();
    const told = need("header .status").textContent;
    await clickInPageBar("Previous page", 0, () => texts()[0]?.text === "Outside");
    return [told, [count(), inside]];
  }, said);
  expect(seen).toEqual([said || "2 page(s)", counts]);
});

test("a window that is closed while a picture is being stored waits for it, and asks", async () => {
  const { page } = await openNew(run, "Postcard", [[label("Greetings")]]);
  const { vault, seams } = run.app;
  let store = () => {};
  const isStored = new Promise<void>((resolve) => (store = resolve));
  const add = vault.addAsset.bind(vault);
  vi.spyOn(vault, "addAsset").mockImplementationOnce(async (...file) => (await isStored, add(...file)));
  seams.forcedUnsavedChoice = "cancel";
  await page(async ({ need }, png) => {
    const files = new DataTransfer();
    files.items.add(new File([await (await fetch(png)).blob()], "photo.png"));
    need("wenu-canvas .stage").dispatchEvent(new DragEvent("drop", { dataTransfer: files, bubbles: true, cancelable: true }));
  }, `data:image/png;base64,${PIXEL.toString("base64")}`);
  await vi.waitFor(() => expect(run.app.editorDirty).toBe(true));
  expect(await run.window.close()).toBe(false);
  store();
  expect(await page(({ until, count }) => until(() => count() === 2))).toBe(true);
});

test("pictures dropped beside the page go to its edge, and what isn't one or can't be read is named and not kept", async () => {
  const { page } = await openNew(run, "Album", [[label("Summer")]]);
  const [isTaken, told, places] = await page(async ({ need, until, find, count, canvas }, png) => {
    const files = new DataTransfer();
    const photo = await (await fetch(png)).blob();
    // The browser knows no type for names in capitals.
    for (const [name, content] of [["clip.mp4", "x"], ["notes.txt", "Hi"], ["IMG_1.HEIC", "x"], ["one.png", photo], ["IMG_2.tiff", "x"], ["torn.png", "x"], ["two.png", photo]] as const) files.items.add(new File([content], name));
    const { right, top } = canvas().upperCanvasEl.getBoundingClientRect();
    const tell = (type: string) => need("wenu-canvas .stage").dispatchEvent(new DragEvent(type, { dataTransfer: files, clientX: right + 10, clientY: top, bubbles: true, cancelable: true }));
    // Who lets go as the pointer comes in is asked nothing else.
    const isTaken = !tell("dragenter");
    tell("drop");
    await until(() => count() === 3 && find("wenu-canvas .error"));
    return [isTaken, need("wenu-canvas .error").textContent, canvas().getObjects().slice(1).map((picture) => picture.getCenterPoint())] as const;
  }, `data:image/png;base64,${PIXEL.toString("base64")}`);
  expect(isTaken).toBe(true);
  const unread = ["IMG_1.HEIC", "IMG_2.tiff"].map((name) => `Could not add ${name}: could not load ${name}`);
  expect(told).toBe(`${["Only pictures can be dropped here, not clip.mp4, notes.txt", ...unread].join(" · ")}…`);
  expect(run.app.vault.listAssets({ limit: 100 }).map(({ name }) => name)).not.toContain("torn.png");
  expect(places.map(({ x, y }) => [Math.round(x), Math.round(y)])).toEqual([[500, 0], [476, 24]]);
  // It lies over the page, until one goes on there.
  await run.click("wenu-canvas .stage");
  await vi.waitFor(async () => expect(await page(({ find }) => Boolean(find("wenu-canvas .error")))).toBe(false));
});

test("a picture dropped from another window is chosen, though a size was just typed for the one before", async () => {
  const { page } = await openNew(run, "Room to let", [[label("Kitchen")]]);
  await page(({ canvas, select }) => select(canvas().getObjects()[0]!));
  await run.click("wenu-transform-controls .size input");
  const chosen = await page(async ({ need, until, count, canvas }, png) => {
    const files = new DataTransfer();
    files.items.add(new File([await (await fetch(png)).blob()], "photo.png"));
    need("wenu-canvas .stage").dispatchEvent(new DragEvent("drop", { dataTransfer: files, bubbles: true, cancelable: true }));
    await until(() => count() === 2);
    return canvas().getObjects().indexOf(canvas().getActiveObject()!);
  }, `data:image/png;base64,${PIXEL.toString("base64")}`);
  expect(chosen).toBe(1);
});

test("the window in which drawings are tried opens while the first one is carried over the page", async () => {
  const { page } = await openNew(run, "Logo", [[label("Ana")]]);
  const opened = vi.spyOn(run.app.shell, "createWindow");
  await page(({ need }) => {
    const files = new DataTransfer();
    files.items.add(new File([], "logo", { type: "image/svg+xml" }));
    need("wenu-canvas .stage").dispatchEvent(new DragEvent("dragenter", { dataTransfer: files, cancelable: true }));
  });
  await vi.waitFor(() => expect(opened).toHaveBeenCalled());
});
