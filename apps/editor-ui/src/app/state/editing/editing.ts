import type { Canvas as Engine, model } from "@wenucraft/canvas-engine";
import type { DesignStore } from "../design-store";
import type { FontRegistry } from "../fonts/font-registry";
import type { PlatformBridge } from "../platform-bridge";

export type PageCanvas = model.Canvas;
export type PageObject = model.FabricObject;
export type PageEngine = Engine;
export type PageEvents = model.CanvasEvents;

/**
 * Whether a change is an undo step. One on the way, as while a slider drags, is none: it shows and counts as unsaved.
 * Those of a run, as nudges are, are one step together, once nothing has followed for a moment; so are letters that are typed in one go.
 */
export type Commit = boolean | "run" | "typed";

/**
 * Everything that an operation on the page may call.
 *
 * Operations live in `operations`, an area to a module: the record that panels read of it, its reader, and
 * `export const someArea = (editing: Editing) => ({ …operations })`, which `canvas-bridge.ts` lists. An operation takes its
 * objects from here and changes them inside `change`; without a page or without the object it needs it does nothing.
 */
export interface Editing {
  readonly store: DesignStore;
  readonly fonts: FontRegistry;
  readonly platform: PlatformBridge;

  /** The live canvas while it holds the open page whole; null while a page or an undo step loads. */
  canvas(): PageCanvas | null;
  engine(): PageEngine | null;
  /**
   * For what adds to the page: the canvas once the page is on it, null when no design is open.
   * Rejects when another page was opened instead; `page` is the store's key of the page that the addition is meant for.
   */
  ready(page?: number | null): Promise<PageCanvas | null>;
  /** Keeps the page on the canvas until something that arrives late has landed there, and not on the next page. */
  landing<T>(arrival: Promise<T>): Promise<T>;

  /** The object under the selection's handles: one element, or the wrapper of several. */
  active(): PageObject | null;
  /** The elements that a change reaches: never the wrapper of several, whose own properties aren't saved. */
  eachTarget(): PageObject[];
  find(id: string): PageObject | null;
  /** Chooses these objects, as a person would on the canvas; none lets go of the selection. */
  select(objects: PageObject[]): void;

  /**
   * The frame around every change of elements on the page. What belongs to them follows `work`: a bought pattern's rectangle,
   * the pictures that they mask, the texts that repeat them. Then as `changed`.
   */
  change(objects: PageObject[], work: () => void, commit?: Commit): void;
  /** For what was added, removed or restacked: the page is drawn, counts as unsaved, and with `commit` the change is one undo step. */
  changed(commit?: Commit): void;
  /** Before a change that isn't made inside `change`: what was typed or nudged until then is an undo step of its own. */
  finishStep(): void;
  /** Brings what belongs to these elements in line with them; only a look that isn't kept needs it apart from `change`. */
  bringAlong(objects: PageObject[]): void;
  /** Publishes selection and layers anew, where an operation changed neither page nor design. */
  refresh(): void;

  /** Hears an event of every canvas that the editor draws on. */
  on<K extends keyof PageEvents>(event: K, handler: (event: PageEvents[K], canvas: PageCanvas) => void): void;
  /** Something shown but not kept, such as a font under the pointer: it is off whenever the page is read. */
  tryOn(trial: Trial | null): void;
}

export interface Trial {
  show(): void;
  putBack(): void;
}
