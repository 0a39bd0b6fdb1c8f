import { userEvent } from "vitest/browser";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { addText, openBoard } from "../canvas/test-board";
import { ActiveSelection, type Canvas, type Textbox } from "../model";
import { ContextMenu } from "./context-menu";
import type { MenuItem, PageMenus } from "./page-menus";

type Menu = Parameters<PageMenus["bind"]>[0];

let canvas: Canvas;
let menu: Menu;
let text: Textbox;
const contextMenu = new ContextMenu();

beforeEach(async () => {
  canvas = await openBoard({ zoom: 0.5 });
  text = addText(canvas, "HHHH", { id: "text" });
  globalThis.zunPageMenus = { unbind: () => {}, bind: (bound) => void (menu = bound) };
  contextMenu.register(canvas);
  globalThis.zunCopyObject = undefined;
});

afterEach(() => {
  globalThis.zunPageMenus = undefined;
  globalThis.fakerOrvane = undefined;
});

const names = (items: Record<string, MenuItem>) =>
  Object.values(items).filter(({ visible = () => true, disabled = () => false }) => visible() && !disabled()).map(({ name }) => name);

it("offers what can be done with the selection", () => {
  expect(names(menu.items)).toEqual([]);
  canvas.setActiveObject(text);
  expect(names(menu.items)).toEqual(["Cut", "Copy", "Duplicate", "Delete", "Rotate", "Order"]);
  globalThis.fakerOrvane = { jobTitle: "Baker" };
  text.zunActivateCalendar = true;
  expect(names(menu.items).slice(-3)).toEqual(["Order", "Faker", "Set Calendar"]);
  canvas.setActiveObject(new ActiveSelection([text, addText(canvas, "b")], { canvas }));
  expect(names(menu.items)).toEqual(["Cut", "Copy", "Duplicate", "Delete", "Rotate"]);
});

it("pastes where it was opened", async () => {
  canvas.setActiveObject(text);
  menu.choose("copy");
  await vi.waitFor(() => expect(globalThis.zunCopyObject).toBeTruthy());
  await userEvent.click(canvas.upperCanvasEl, { button: "right", position: { x: 100.5, y: 50.5 } } as object);
  menu.choose("paste_here");
  await vi.waitFor(() => expect(canvas.getObjects()).toHaveLength(2));
  expect(canvas.item(1)).toMatchObject({ left: 200, top: 100 });
});

it("turns, restacks and fills in what is selected", async () => {
  const above = addText(canvas, "b");
  canvas.setActiveObject(text);
  globalThis.fakerOrvane = { jobTitle: "Baker" };
  for (const key of ["rotate_270_degrees", "order_bring_to_front", "faker_to_page_job_title"]) menu.choose(key);
  await vi.waitFor(() => expect(text).toMatchObject({ angle: 270, text: "Baker" }));
  expect(text.width).toBeGreaterThan(text.calcTextWidth());
  expect(text.textLines).toEqual(["Baker"]);
  expect(canvas.getObjects()).toEqual([above, text]);
});
