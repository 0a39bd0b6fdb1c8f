import { execFileSync } from "node:child_process";
import { readFileSync, writeFileSync } from "node:fs";
import { join, resolve } from "node:path";
import type { model } from "@wenucraft/canvas-engine";
import type { ElementRecord } from "@wenucraft/design-format";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import jsQR from "jsqr";
import type { InPage } from "../src/page-driver/page-tools";
import { type RunningApp, startApp } from "./app";
import { hashOf, label, picture } from "./designs";
import { open, openNew, pressQuickly } from "./editor";

const shape = (id: string, left: number): ElementRecord => ({ type: "rect", id, left, top: 300, width: 100, height: 100, fill: "#cc3300", strokeWidth: 0, zunElementType: "shape", zunName: id });

let run: RunningApp;
let page: InPage;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

/** Anew if it is open: a panel reads the library as it opens. */
const openTool = (name: string) =>
  page(async ({ buttons, tidy, until }, name) => {
    const tool = buttons(".rail").find((button) => tidy(button.textContent) === name)!;
    const press = async (on: boolean) => (tool.click(), until(() => (tool.ariaPressed === "true") === on));
    if (tool.ariaPressed === "true") await press(false);
    await press(true);
  }, name);

/** As the browser tells of a drag: between the system's own steps there is nothing to wait for. */
const dragAndDrop = (from: string, to: string, part = 0.5) =>
  page(({ need }, from, to, part) => {
    const dataTransfer = new DataTransfer();
    const tell = (target: HTMLElement, type: string) => {
      const { left, top, width, height } = target.getBoundingClientRect();
      const event = new DragEvent(type, { dataTransfer, clientX: left + width / 2, clientY: top + height * part, bubbles: true, cancelable: true });
      return !target.dispatchEvent(event);
    };
    const [source, target] = [need(from), need(to)];
    tell(source, "dragstart");
    if (tell(target, "dragover")) tell(target, "drop");
    tell(source, "dragend");
  }, from, to, part);

test("a shape dragged while the sidebar is closed lies where it was dropped, and the shapes are at hand", async () => {
  ({ page } = await openNew(run, "Card", [[shape("a", 50)]]));
  await run.click(".shut");
  // The page moves to the middle of the wider board.
  await page(({ find, until }) => until(() => !find(".shut")));
  const at = (x: number, y: number) => page(({ canvas, atRest }, x, y) => atRest(() => {
    const { left, top } = canvas().upperCanvasEl.getBoundingClientRect();
    return { x: left + x * canvas().getZoom(), y: top + y * canvas().getZoom() };
  }), x, y);
  const from = await at(100, 350);
  const to = await at(300, 150);
  const { input } = run.window;
  await input.mouse({ type: "move", ...from });
  await input.mouse({ type: "down", ...from });
  for (const part of [0.4, 1]) await input.mouse({ type: "move", x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part });
  await input.mouse({ type: "up", ...to });
  await vi.waitFor(async () => expect(await page(({ find }) => Boolean(find("wenu-shapes")))).toBe(true));
  const centre = await page(({ canvas }) => canvas().getObjects()[0]!.getCenterPoint());
  expect([centre.x, centre.y]).toEqual([expect.closeTo(300, -1), expect.closeTo(150, -1)]);
});

test("beside the page, a wide design's preview stays on its card, and its pages are counted again after a save", async () => {
  ({ page } = await openNew(run, "Banner", [[label("Sale")]], { width: 1600, height: 400 }));
  await openTool("Designs");
  const [preview, card] = await page(async ({ until, find }) => {
    const open = (await until(() => find("wenu-designs .here")))!;
    return [open.querySelector(".thumb")!, open].map((element) => element.getBoundingClientRect().toJSON() as DOMRect);
  });
  expect([preview!.right < card!.right, preview!.width / preview!.height]).toEqual([true, expect.closeTo(4, 1)]);
  await page(({ need }) => need("[title='Add a blank page']").click());
  await run.click("header .save");
  await vi.waitFor(async () => expect(await page(({ need }) => need("wenu-designs .here .size").textContent)).toBe("1600×400 · 2p"));
});

test("the bottom layer is dragged to the top, and one undo takes it back", async () => {
  ({ page } = await openNew(run, "Stack", [[shape("a", 20), shape("b", 60), shape("c", 100)]]));
  await openTool("Layers");
  const order = () => page(({ all }) => all("wenu-layers li").map((row) => row.dataset["id"]).join(""));
  expect(await order()).toBe("cba");
  await dragAndDrop("wenu-layers li:last-child", "wenu-layers li:first-child", 0.2);
  await vi.waitFor(async () => expect(await order()).toBe("acb"));
  await run.window.input.key("KeyZ", ["control"]);
  await vi.waitFor(async () => expect(await order()).toBe("cba"));
});

test("a layer stays where it is let go, also the moment that it gets there", async () => {
  ({ page } = await openNew(run, "Thrown", [[shape("a", 20), shape("b", 60), shape("c", 100)]]));
  await openTool("Layers");
  const places = await page(({ all, atRest }) => atRest(() => all("wenu-layers li").map((row) => {
    const { left, top, width, height } = row.getBoundingClientRect();
    return [left + width / 3, top + height * 0.7].map((place) => `${Math.round(place)}`);
  })));
  await page(() => {
    document.title = "";
    addEventListener("dragover", () => (document.title = "carried"));
  });
  const moveTo = (row: number) => ["getactivewindow", "mousemove", "--window", "%1", ...places[row]!];
  execFileSync("xdotool", [...moveTo(0), "mousedown", "1"]);
  await vi.waitFor(async () => {
    execFileSync("xdotool", ["mousemove_relative", "1", "0"]);
    expect(await page(() => document.title)).toBe("carried");
  });
  execFileSync("xdotool", [...moveTo(2), "mouseup", "1"]);
  await vi.waitFor(async () => expect(await page(({ all }) => all("wenu-layers li").map((row) => row.dataset["id"]).join(""))).toBe("bac"));
});

test("a hand that shakes clicks a layer all the same, and what it clicked can be dragged at once", async () => {
  ({ page } = await openNew(run, "Shaken", [[shape("a", 20), shape("b", 60)]]));
  await openTool("Layers");
  const { x, y } = await page(({ need, atRest }) => atRest(() => {
    const { left, top, width, height } = need('wenu-layers [data-id="a"] .pick').getBoundingClientRect();
    return { x: Math.round(left + width / 2), y: Math.round(top + height / 2) };
  }));
  await pressQuickly(page);
  await page(() => {
    document.title = "";
    for (const type of ["dragstart", "dragend"]) addEventListener(type, () => (document.title += ` ${type}`));
  });
  for (const [from, heard] of [[x, "dragstart dragend"], [x + 4, "dragstart dragend dragstart dragend"]] as const) {
    execFileSync("xdotool", ["getactivewindow", "mousemove", "--window", "%1", `${from}`, `${y}`, "mousedown", "1", "mousemove_relative", "4", "1", "mouseup", "1"]);
    await vi.waitFor(async () => expect(await page(() => document.title)).toBe(heard));
    expect(await page(({ canvas, idOf }) => canvas().getActiveObjects().map(idOf))).toEqual(["a"]);
  }
});

test("a layer that was carried away and is brought back isn't clicked", async () => {
  ({ page } = await openNew(run, "Brought back", [[shape("a", 20), shape("b", 60)]]));
  await openTool("Layers");
  const places = await page(({ all, atRest }) => atRest(() => Object.fromEntries(all("wenu-layers li").map((row) => {
    const { left, top, width, height } = row.getBoundingClientRect();
    return [row.dataset["id"]!, [left + width / 3, top + height / 2].map((place) => `${Math.round(place)}`)];
  }))));
  await page(() => {
    document.title = "";
    addEventListener("dragover", ({ target }) => (document.title = (target as Element).closest("li")!.dataset["id"]!));
    addEventListener("dragend", () => (document.title = "end"));
  });
  const moveTo = (row: string) => ["getactivewindow", "mousemove", "--window", "%1", ...places[row]!];
  execFileSync("xdotool", [...moveTo("a"), "mousedown", "1"]);
  for (const row of ["b", "a"]) {
    await vi.waitFor(async () => {
      // Again and again: while a drag only begins, moves are lost.
      execFileSync("xdotool", [...moveTo(row), "mousemove_relative", "1", "0"]);
      expect(await page(() => document.title)).toBe(row);
    });
  }
  execFileSync("xdotool", ["mouseup", "1"]);
  await vi.waitFor(async () => expect(await page(() => document.title)).toBe("end"));
  expect(await page(({ canvas }) => canvas().getActiveObjects().length)).toBe(0);
});

test("a layer can come forward while any element lies in front of it, also beyond the print edge", async () => {
  ({ page } = await openNew(run, "Printed", [[shape("a", 20)]], { bleed: true, bleed_value: 0.125 }));
  await openTool("Layers");
  const rows = () => page(({ all }) => all("wenu-layers li").map((row) =>
    [row.querySelector(".label")!.textContent, ...["Bring forward", "Send backward"].filter((title) => !row.querySelector<HTMLButtonElement>(`[title="${title}"]`)!.disabled)]));
  expect(await rows()).toEqual([["Print edge"], ["a"]]);
  await run.click('header button[title^="Add a text box"]');
  await vi.waitFor(async () => expect(await rows()).toEqual([["New text", "Send backward"], ["Print edge"], ["a", "Bring forward"]]));
  await run.click('wenu-layers [data-id="a"] [title="Bring forward"]');
  await vi.waitFor(async () => expect(await rows()).toEqual([["Print edge"], ["a", "Send backward"], ["New text", "Bring forward"]]));
});

test("a picture is dragged onto the page; once its file was removed all the same, the design saves and tells of it", async () => {
  ({ page } = await openNew(run, "Party", [[label("Ana")]]));
  run.app.seams.forcedImagePath = join(run.folder, "rose.png");
  writeFileSync(run.app.seams.forcedImagePath, picture(1));
  await openTool("Images");
  await run.click(".add-picture");
  await vi.waitFor(async () => expect(await page(({ count }) => count())).toBe(2));
  await vi.waitFor(async () => expect(await page(({ find }) => find(".picture .caption")?.textContent)).toBe("rose.png"));

  await dragAndDrop(".picture", "wenu-canvas .canvas-container");
  await vi.waitFor(async () => expect(await page(({ count }) => count())).toBe(3));
  expect(await page(({ canvas }) => canvas().getObjects().map((object) => object.zunName))).toEqual([undefined, "rose.png", "rose.png"]);
  const saved = () => page(async ({ need, until, find }) => {
    need("header .save").click();
    return until(() => find("header .status")!.textContent!.startsWith("Saved"));
  });
  expect(await saved()).toBe(true);

  await page(async ({ need, until, find, buttons }) => {
    const press = (within: string, text: string) => buttons(within).find((button) => button.textContent === text)!.click();
    need(".picture .more").click();
    await until(() => find("wenu-asset-actions .menu"));
    press("wenu-asset-actions .menu", "Delete");
    await until(() => find("wenu-asset-actions .sheet"));
    press("wenu-asset-actions .sheet", "Remove anyway");
    await until(() => !find(".picture"));
  });
  await run.click('header button[title^="Add an ellipse"]');
  await vi.waitFor(async () => expect(await page(({ find }) => Boolean(find(".save.dirty")))).toBe(true));
  expect(await saved()).toBe(true);
  await run.window.reload();
  await open(page, "Party");
  await vi.waitFor(async () => expect(await page(({ find }) => find("wenu-missing-pictures")?.textContent)).toMatch(/picture/i));
});

test("photos that are dropped onto the page are among the images at once, which are read once for all of them", async () => {
  ({ page } = await openNew(run, "Drop", [[label("Ana")]]));
  await openTool("Images");
  await page(({ until, need }) => until(() => need("wenu-pictures .note").textContent !== "Loading…"));
  const photos = [11, 12, 13].map(picture);
  const read = vi.spyOn(run.app.vault, "newestAssets");
  await page(async ({ need }, photos) => {
    const dataTransfer = new DataTransfer();
    for (const photo of photos) dataTransfer.items.add(new File([await (await fetch(photo)).blob()], "photo.png"));
    need("wenu-canvas .stage").dispatchEvent(new DragEvent("drop", { dataTransfer, bubbles: true, cancelable: true }));
  }, photos.map((photo) => `data:image/png;base64,${photo.toString("base64")}`));
  await vi.waitFor(async () => expect(await page(({ all }) => all(".picture").map(({ dataset }) => dataset["hash"]))).toEqual(expect.arrayContaining(photos.map(hashOf))));
  expect(read).toHaveBeenCalledOnce();
});

test("a double click adds a photo once, though its tile is disabled meanwhile; once it is renamed, Enter adds none", async () => {
  const { input } = run.window;
  const card = await openNew(run, "Twice", [[label("Ana")]]);
  ({ page } = card);
  await run.app.vault.addAsset(card.id, picture(1), { ext: "png", source: "upload" });
  await openTool("Images");
  await run.click(".picture");
  await vi.waitFor(async () => expect(await page(({ count, find }) => [count(), Boolean(find(".picture:disabled"))])).toEqual([2, false]));
  const disable = (on: boolean) => page(({ need }, on) => {
    const tile = need<HTMLButtonElement>(".picture");
    tile.disabled = on;
    const { left, top, width, height } = tile.getBoundingClientRect();
    return { x: left + width / 2, y: top + height / 2, clickCount: 2 };
  }, on);
  await input.mouse({ type: "down", ...(await disable(true)) });
  await input.mouse({ type: "up", ...(await disable(false)) });

  await run.click(".picture .more");
  await run.click("wenu-asset-actions .menu button:nth-child(2)");
  await page(({ until }) => until(() => document.activeElement!.matches(".rename-field")));
  await input.text("Rose");
  await input.key("Enter");
  await vi.waitFor(async () => expect(await page(({ find }) => find(".picture .caption")?.textContent)).toBe("Rose"));
  expect(await page(({ count }) => [count(), document.activeElement!.tagName])).toEqual([2, "BODY"]);

  // Somebody who came to a picture by keys stays there.
  await page(({ need }) => need(".picture").focus());
  await input.key("Slash", ["shift"]);
  await page(({ until, find }) => until(() => find("[role=dialog]")));
  await input.key("Escape");
  await vi.waitFor(async () => expect(await page(() => document.activeElement!.className)).toBe("picture"));
});

test.each<[string, () => Promise<void>]>([
  ["chosen", () => run.click(".picture")],
  ["dropped", () => dragAndDrop(".picture", "wenu-canvas .stage")],
  ["added from the computer", () => {
    writeFileSync(run.app.seams.forcedImagePath = join(run.folder, "rose.png"), picture(1));
    return run.click(".add-picture");
  }],
])("a picture that is %s while a text is open takes the keys: Backspace removes it, and no letter behind it", async (_how, add) => {
  const card = await openNew(run, "Wrong photo", [[label("Ana")]]);
  ({ page } = card);
  await run.app.vault.addAsset(card.id, picture(2), { ext: "png", source: "upload" });
  await openTool("Images");
  await page(({ canvas }) => {
    const text = canvas().getObjects()[0] as model.Textbox;
    canvas().setActiveObject(text);
    text.enterEditing();
  });
  await page(({ until, find }) => until(() => find(".picture")));
  await add();
  await vi.waitFor(async () => expect(await page(({ count }) => count())).toBe(2));
  await run.window.input.key("Backspace");
  await vi.waitFor(async () => expect(await page(({ canvas }) => canvas().getObjects().map((object) => (object as model.Textbox).text))).toEqual(["Ana"]));
});

test("of many pictures only those near the view are held, and they come back, also beyond broken ones", async () => {
  const album = await openNew(run, "Album", [[label("Summer")]]);
  ({ page } = album);
  for (let number = 0; number < 200; number += 1) {
    const isBroken = number > 180 && number < 190;
    await run.app.vault.addAsset(album.id, isBroken ? Buffer.from(`broken ${number}`) : picture(number), { ext: "png", source: "upload" });
  }
  await openTool("Images");
  const held = (end: "start" | "end") => page(async ({ all, until }, end) => {
    const pictures = () => all<HTMLImageElement>(".picture img");
    const shown = () => pictures().at(end === "start" ? 0 : -1);
    await until(() => pictures().length > 0);
    // The list grows as its end comes near.
    await until(() => (shown()!.scrollIntoView(), (end === "start" || pictures().length >= 200) && shown()!.naturalWidth > 0));
    await until(() => pictures().filter(({ src }) => src).length < 60);
    return [shown()!.naturalWidth, pictures().filter(({ src }) => src).length < 60];
  }, end);
  for (const end of ["start", "end", "start"] as const) expect([end, ...(await held(end))]).toEqual([end, 1, true]);
});

test("the open design keeps a new name through a save, and goes with its deletion", async () => {
  const { id } = ({ page } = await openNew(run, "Draft", [[label("Ana")]]));
  await openTool("Designs");
  await page(async ({ need, until, find, buttons, enter }) => {
    await until(() => find("wenu-designs .row.here"));
    need(".row.here .more").click();
    await until(() => find("wenu-designs .menu"));
    buttons("wenu-designs .menu")[0]!.click();
    const field = (await until(() => find<HTMLInputElement>("wenu-designs .rename")))!;
    enter(field, "Summer party");
    field.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true }));
    await until(() => find("header .title")!.textContent === "Summer party");
  });
  await run.click('header button[title^="Add an ellipse"]');
  await vi.waitFor(async () => expect(await page(({ find }) => Boolean(find(".save.dirty")))).toBe(true));
  await run.click("header .save");
  await vi.waitFor(() => expect(run.app.vault.get(id)!.document).toMatchObject({ name: "Summer party", pages: [{ elements: [{}, { type: "ellipse" }] }] }));
  expect(run.app.vault.list().find((row) => row.id === id)!.name).toBe("Summer party");

  // A further shape would open Shapes, perhaps after Designs.
  await run.click('.pagebar [title="Add a blank page"]');
  await vi.waitFor(async () => expect(await page(({ find }) => Boolean(find(".save.dirty")))).toBe(true));
  const asked = vi.spyOn(run.window, "messageBox").mockResolvedValue(1);
  await openTool("Designs");
  await run.click("wenu-designs .row.here .more");
  await run.click("wenu-designs .menu .danger");
  await vi.waitFor(async () => expect(await page(({ find }) => Boolean(find("wenu-library")))).toBe(true));
  expect(asked.mock.calls.map(([{ message }]) => message)).toEqual(["Delete “Summer party”?"]);
  asked.mockRestore();
});

test("a clip that can't be read is told of beside the clips, and no longer once the music is opened", async () => {
  const file = join(run.folder, "holiday.mp4");
  writeFileSync(file, "no clip");
  run.app.seams.forcedVideoPath = file;
  ({ page } = await openNew(run, "Film", [[]], { video: true }));
  const errors = () => page(({ all }) => all("wenu-sidebar .error").map(({ textContent }) => textContent));
  await page(({ showTool, find }) => showTool("Clips", () => find(".add-clip")));
  await run.click(".add-clip");
  await vi.waitFor(async () => expect(await errors()).toEqual(["Could not add the clip: could not read holiday.mp4"]), 5000);
  await page(({ showTool, find }) => showTool("Music", () => find(".add-music")));
  expect(await errors()).toEqual([]);
});

test("a font that is pressed is the selected text's", async () => {
  ({ page } = await openNew(run, "Words", [[label("Ana")]]));
  await openTool("Text");
  run.app.seams.forcedFontPaths = [resolve("apps/desktop/fixtures/fonts/Roboto-Regular-6.ttf")];
  await run.click("wenu-fonts .upload");
  await page(({ canvas, select }) => select(canvas().getObjects()[0]!));
  await run.click('wenu-fonts .font[title^="Use Roboto"]');
  const added = run.app.vault.listFonts()[0]!.family;
  await vi.waitFor(async () => expect(await page(({ texts }) => texts().map((text) => text.fontFamily))).toEqual([added]));
});

test("a code with accents and an emoji is read from the exported picture", async () => {
  // On a dark page, a code without its light rim is none.
  ({ page } = await openNew(run, "Answer", [[{ ...shape("night", 0), top: 0, width: 500, height: 700, fill: "#000000" }]]));
  const text = "https://example.org/réponse?für=Zoë 🎈";
  await run.click(".add-qr");
  await run.click(".qr-text");
  await run.window.input.text(text);
  await vi.waitFor(async () => expect(await page(({ find }) => find<HTMLButtonElement>(".qr-add")!.disabled)).toBe(false));
  await run.click(".qr-add");
  await vi.waitFor(async () => expect(await page(({ count }) => count())).toBe(2));
  run.app.seams.forcedExportDir = run.folder;
  const { files } = await page(async ({ wenu, need, until, find }, id) => {
    need("header .save").click();
    await until(() => find("header .status")!.textContent!.startsWith("Saved"));
    return (await wenu.exportImage(id, { format: "png" }))!;
  }, "wenu_Answer");
  const { width, height, rgba } = (await run.app.shell.images.decode(readFileSync(files[0]!)))!;
  expect(jsQR(new Uint8ClampedArray(rgba), width, height)?.data).toBe(text);
});

test("a new key for a command works once the settings close, and after a restart of the page, which keeps the theme", async () => {
  ({ page } = await openNew(run, "Keys", [[shape("a", 50)]]));
  await run.click(".settings-open");
  await run.click(".tab-look");
  const theme = () => page(() => document.documentElement.dataset["theme"]);
  const other = (await theme()) === "dark" ? "light" : "dark";
  await run.click(`[data-theme-choice=${other}]`);
  await run.click(".tab-keys");
  await run.click('[data-shortcut="duplicate"]');
  await run.window.input.key("KeyJ", ["control"]);
  const keys = () => page(({ find }) => find('[data-shortcut="duplicate"]')!.textContent);
  await vi.waitFor(async () => expect(await keys()).toBe("Ctrl+J"));
  // The old keys go to another command: they don't come back from it unasked.
  await run.click('[data-shortcut="copy"]');
  await run.window.input.key("KeyD", ["control"]);
  await run.click('.key-row:has([data-shortcut="duplicate"]) .reset');
  await vi.waitFor(async () => expect(await page(({ find }) => find("wenu-settings-dialog .refused")?.textContent)).toMatch(/^Ctrl\+D is already “Copy”/));
  expect(await keys()).toBe("Ctrl+J");
  await run.click("wenu-settings-dialog .primary");

  const duplicateWith = async (code: string) => {
    await page(({ canvas, select }) => select(canvas().getObjects()[0]!));
    await run.window.input.key(code, ["control"]);
  };
  await duplicateWith("KeyD");
  await duplicateWith("KeyJ");
  await vi.waitFor(async () => expect(await page(({ count }) => count())).toBe(2));
  await run.window.reload();
  expect(await theme()).toBe(other);
  await open(page, "Keys");
  await duplicateWith("KeyJ");
  await vi.waitFor(async () => expect(await page(({ count }) => count())).toBe(2));
});
