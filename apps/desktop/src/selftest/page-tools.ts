import type { WenuBridge } from "@wenucraft/bridge";
import type { model } from "@wenucraft/canvas-engine";
import type { ShellWindow } from "@wenucraft/desktop-shell";

/** Helpers for scripts in the editor page. It is sent there as text, so it may use nothing from around it. */
function pageTools() {
  const { wenu } = globalThis as unknown as { wenu: WenuBridge };
  const wait = (ms: number) => new Promise<void>((done) => setTimeout(done, ms));
  const tidy = (text: string | null | undefined) => (text ?? "").replace(/\s+/g, " ").trim();

  /** Waits at least `shortest`, then until the condition holds: a busy machine takes longer. Answers its last value. */
  async function until<T>(condition: () => T, shortest = 0, limit = 15_000): Promise<T> {
    await wait(shortest);
    const end = Date.now() + limit;
    let value = condition();
    while (!value && Date.now() < end) {
      await wait(50);
      value = condition();
    }
    return value;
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

  /** As a click on the canvas does it. */
  async function select(object: model.FabricObject): Promise<void> {
    canvas().discardActiveObject();
    canvas().setActiveObject(object);
    canvas().fire("selection:created", { target: object } as never);
    canvas().requestRenderAll();
    await wait(250);
  }
  async function selectById(id: string): Promise<boolean> {
    const object = canvas().getObjects().find((other) => idOf(other) === id);
    if (object) await select(object);
    return Boolean(object);
  }

  function enter(field: HTMLInputElement | HTMLTextAreaElement, value: string, event: "input" | "change" = "input"): void {
    field.value = value;
    field.dispatchEvent(new Event(event, { bubbles: true }));
  }

  /** With the modifier that this platform's shortcuts use. */
  function shortcut(code: string, { shift = false } = {}): void {
    const mac = /mac/i.test(navigator.platform);
    const key = code.replace(/^Key/, "").toLowerCase();
    document.dispatchEvent(new KeyboardEvent("keydown", { code, key, shiftKey: shift, metaKey: mac, ctrlKey: !mac, bubbles: true, cancelable: true }));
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
    wenu, wait, tidy, until, find, all, need, buttons, headerButton, canvas, count, idOf, select, selectById, enter, shortcut,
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
