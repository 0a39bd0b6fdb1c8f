import type { WenuBridge } from "@wenucraft/bridge";
import type { Canvas as Engine, model } from "@wenucraft/canvas-engine";
import type { ShellWindow } from "@wenucraft/desktop-shell";

/** Helpers for scripts in the editor page. It is sent there as text, so it may use nothing from around it. */
function pageTools() {
  const { wenu } = globalThis as unknown as { wenu: WenuBridge };
  const wait = (ms: number) => new Promise<void>((done) => setTimeout(done, ms));
  const tidy = (text: string | null | undefined) => (text ?? "").replace(/\s+/g, " ").trim();

  /** Waits at least `shortest`, then until the condition holds: a busy machine takes longer. Answers its last value. */
  async function until<T>(condition: () => T, shortest = 0, limit = 30_000): Promise<T> {
    await wait(shortest);
    const end = Date.now() + limit;
    let value = condition();
    while (!value && Date.now() < end) {
      await wait(50);
      value = condition();
    }
    return value;
  }

  /** Waits until there is an answer that stays the same for two frames: a press that is aimed at what still moves would miss it. */
  async function atRest<T>(read: () => T | undefined, limit = 30_000): Promise<T> {
    const end = Date.now() + limit;
    for (let before = "", still = 0; Date.now() < end; ) {
      await new Promise((drawn) => requestAnimationFrame(drawn));
      const value = read();
      const text = JSON.stringify(value) ?? "";
      still = text && text === before ? still + 1 : 0;
      if (still === 2) return value!;
      before = text;
    }
    throw new Error(`nothing stands still: ${read}`);
  }

  const find = <E extends HTMLElement = HTMLElement>(selector: string) => document.querySelector<E>(selector);
  const all = <E extends HTMLElement = HTMLElement>(selector: string) => [...document.querySelectorAll<E>(selector)];
  const need = <E extends HTMLElement = HTMLElement>(selector: string) => {
    const element = find<E>(selector);
    if (!element) throw new Error(`there is no ${selector}`);
    return element;
  };
  const buttons = (within: string) => all<HTMLButtonElement>(`${within} button`);
  const headerButton = (title: string) => buttons("header").find((button) => button.title.startsWith(title));

  const canvas = () => {
    if (!globalThis.orvaneCanvas) throw new Error("no design is open");
    return globalThis.orvaneCanvas;
  };
  const count = () => globalThis.orvaneCanvas?.getObjects().length ?? -1;
  const idOf = (object: object) => String((object as { id?: unknown }).id ?? "");

  const objects = () => canvas().getObjects();
  /** Undo may make an object anew: what is to be read after it is found by its id. */
  const byId = (id: string) => objects().find((other) => idOf(other) === id);
  const isFree = (object: model.FabricObject) => object.visible && !object.locked;
  const texts = () => objects().filter((object): object is model.Textbox => object.type === "textbox" && isFree(object));
  /** Without clips. */
  const pictures = () => objects().filter((object): object is model.FabricImage => object.type === "image" && isFree(object) && !object.videoSrc);
  /** Classes to make objects with. */
  const classes = () => (globalThis.orvaneEngine as Engine).classes;

  /** As a click on the canvas does it; nothing, one or several. */
  async function select(...chosen: model.FabricObject[]): Promise<void> {
    canvas().discardActiveObject();
    if (chosen.length > 0) {
      const target = chosen.length > 1 ? new (classes().ActiveSelection)(chosen, { canvas: canvas() }) : chosen[0]!;
      canvas().setActiveObject(target);
      canvas().fire("selection:created", { target } as never);
    } else {
      canvas().fire("selection:cleared", {} as never);
    }
    canvas().requestRenderAll();
    await wait(250);
  }
  async function selectById(id: string): Promise<boolean> {
    const object = byId(id);
    if (object) await select(object);
    return Boolean(object);
  }

  type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;
  function enter(field: Field, value: string, event: "input" | "change" = "input"): void {
    field.value = value;
    field.dispatchEvent(new Event(event, { bubbles: true }));
  }
  /** Sets a control of the inspector as a hand does it, once it is there, and lets the page follow. */
  async function set(selector: string, value: string): Promise<void> {
    await until(() => find(`wenu-inspector ${selector}`));
    const field = need<HTMLInputElement>(`wenu-inspector ${selector}`);
    if (field.type === "range") enter(field, value);
    enter(field, value, "change");
    await wait(300);
  }
  /** A button of the inspector, by the beginning of its title. */
  async function press(title: string): Promise<void> {
    const button = await until(() => buttons("wenu-inspector").find((other) => other.title.startsWith(title)));
    if (!button) throw new Error(`there is no button “${title}”`);
    button.click();
    await wait(300);
  }

  /** Adds an element by its button in the header. */
  async function add(title: string): Promise<model.FabricObject> {
    const before = count();
    buttons("header .add").find((button) => button.title.startsWith(title))!.click();
    await until(() => count() > before, 300);
    return objects().at(-1)!;
  }

  /** The open page as it would be stored: two of them tell whether anything has changed. Selecting an element only gives it handles. */
  const pageText = () => JSON.stringify(canvas().toJSON(), (key, value: unknown) => (key === "_controlsVisibility" ? undefined : value));
  /** Presses Undo, or takes the step back as `act` does it, and waits for the page that comes. */
  async function undo(act = () => headerButton("Undo")!.click()): Promise<void> {
    await select();
    const before = pageText();
    act();
    await until(() => pageText() !== before);
  }
  /** Undoes until the page is as it was; answers how many steps that took. */
  async function undoTo(page: string, most = 20): Promise<number> {
    let steps = 0;
    await select();
    for (; pageText() !== page && steps < most && !headerButton("Undo")!.disabled; steps += 1) await undo();
    return steps;
  }
  async function save(): Promise<void> {
    const button = () => buttons("header").find((other) => other.textContent?.includes("Save"));
    button()?.click();
    await until(() => button()?.textContent?.trim() === "Saved", 300);
  }

  const rail = () => buttons("wenu-sidebar .rail");
  const toolName = (button: HTMLElement | undefined) => tidy(button?.querySelector(".name")?.textContent);
  const openTool = () => toolName(rail().find((button) => button.ariaPressed === "true")) || "none";
  /** Opens a tool of the sidebar, or closes the open one by its own button; answers once its panel shows what was asked for. */
  async function pressTool(name: string, shows: () => unknown = () => true): Promise<void> {
    const button = rail().find((other) => toolName(other) === name);
    if (!button) throw new Error(`there is no tool “${name}”`);
    button.click();
    await until(shows, 300);
  }
  /** Opens a tool of the sidebar unless it is open already: the page remembers it from design to design. */
  async function showTool(name: string, shows: () => unknown = () => true): Promise<void> {
    if (openTool() === name) await until(shows);
    else await pressTool(name, shows);
  }

  /** With the modifier that this platform's shortcuts use. */
  function shortcut(code: string, { shift = false, alt = false } = {}): void {
    const mac = /mac/i.test(navigator.platform);
    pressKey(code, { shiftKey: shift, altKey: alt, metaKey: mac, ctrlKey: !mac });
  }
  function pressKey(code: string, held: KeyboardEventInit = {}, target: EventTarget = document.body): void {
    const key = code.startsWith("Key") ? code.slice(3).toLowerCase() : code.replace("Digit", "");
    target.dispatchEvent(new KeyboardEvent("keydown", { code, key, bubbles: true, cancelable: true, ...held }));
  }

  /** Clicks a button of the page bar and waits for what it does. */
  async function clickInPageBar(title: string, shortest: number, settled: () => unknown): Promise<void> {
    const button = buttons(".pagebar").find((other) => other.title === title);
    if (!button) throw new Error(`there is no button “${title}”`);
    button.click();
    await until(settled, shortest);
  }
  const pageLabel = () => tidy(find(".pagebar .pages")?.textContent);

  return {
    wenu, wait, tidy, until, atRest, find, all, need, buttons, headerButton, canvas, count, idOf, objects, byId, texts, pictures, classes,
    select, selectById, enter, set, press, add, shortcut, pressKey, pageText, undo, undoTo, save, rail, openTool, pressTool, showTool,
    clickInPageBar, pageLabel,
  };
}

export type PageTools = ReturnType<typeof pageTools>;

/** Runs a function in a page. It may use its arguments only, nothing from around it. */
export type InPage = <T, A extends unknown[]>(work: (tools: PageTools, ...args: A) => T | Promise<T>, ...args: A) => Promise<T>;

/** The text of a call that a page can evaluate. */
export const pageCall = (work: (...args: never[]) => unknown, args: unknown[]) =>
  `(${work})((${pageTools})()${args.map((arg) => `, ${JSON.stringify(arg)}`).join("")})`;

export const inPage = (win: ShellWindow): InPage => (work, ...args) => win.evaluate(pageCall(work, args));
