import { InjectionToken, type Signal } from "@angular/core";
import type { SerialisedPage } from "./design-store";

/** The live canvas object; screens only pass it on (quick export renders it). */
export type CanvasObject = object;

export interface TextStyleSummary {
  /** The whole font stack. */
  fontFamily: string;
  bold: boolean;
  italic: boolean;
  underline: boolean;
  textAlign: string;
  lineHeight: number;
  charSpacing: number;
  /** The characters selected while a text is edited. */
  range: { start: number; end: number } | null;
  color: string | null;
  mixedColor: boolean;
}

export interface LayerOption {
  id: string;
  name: string;
}

export interface SelectionSummary {
  id: string;
  type: string;
  zunType: string;
  text: string | null;
  fontSize: number | null;
  fontFamily: string | null;
  fill: string | null;
  fillKind: "none" | "color" | "pattern" | "gradient";
  opacity: number;
  angle: number;
  left: number;
  top: number;
  width: number;
  height: number;
  locked: boolean;
  /** Names of the elements that this one masks. */
  masks: string[];
  textStyle: TextStyleSummary | null;
  motion: { type: string | null; textAnimations: boolean };
  flipX: boolean;
  flipY: boolean;
  follow: { leaderId: string | null; percent: number; leaders: LayerOption[] } | null;
  blend: { op: string; download: string | null };
  count: number;
  /** The properties on which several selected elements differ. */
  mixed: string[];
  textCount: number;
}

export interface LayerRow {
  id: string;
  label: string;
  type: string;
  zunType: string;
  locked: boolean;
  visible: boolean;
  /** 0 is the bottom of the stack. */
  index: number;
  selected: boolean;
  video: boolean;
}

export interface ClipRow {
  id: string;
  label: string;
  index: number;
  selected: boolean;
}

export interface GuideSettings {
  v: number[];
  h: number[];
  show: boolean;
  snap: boolean;
}

export interface PageBackground {
  color: string | null;
  image: string | null;
}

export interface BuiltInShape {
  name: string;
  d: string;
  evenOdd?: boolean;
  faces?: string[];
}

export interface PagePoint {
  x: number;
  y: number;
}

export type OrderType = "bring_to_front" | "bring_forward" | "bring_backward" | "send_to_back";
export type PageAlignment = "center_both" | "horizontal_center" | "vertical_center" | "top" | "bottom" | "left" | "right";

/** The editor's façade over the live canvas: screens read its signals and change the page through its methods only. */
export interface CanvasBridge {
  readonly selection: Signal<SelectionSummary | null>;
  readonly layers: Signal<LayerRow[]>;
  readonly guides: Signal<GuideSettings>;
  readonly background: Signal<PageBackground>;
  readonly dirty: Signal<boolean>;
  readonly canUndo: Signal<boolean>;
  readonly canRedo: Signal<boolean>;

  /**
   * The canvas host's calls. `pageLoading` comes before every draw, in the same step that reads the page from the store,
   * and makes the canvas deaf. Then follows one of: `attach` after the first draw, `pageLoaded` after a later one,
   * `pageFailed` after one that failed.
   */
  pageLoading(): void;
  attach(canvas: unknown, engine: unknown): void;
  pageLoaded(): void;
  pageFailed(): void;
  detach(): void;

  markDirty(): void;
  /** How many changes there have been; a save reads it at its capture and hands it to `markClean`. */
  changeCount(): number;
  /** With a count, changes made since then stay unsaved. */
  markClean(changeCount?: number): void;
  /** The open page as the canvas last held it whole; null when the canvas doesn't hold it, and the document's own record is right. */
  serialisePage(): SerialisedPage | null;

  /** Both wait for a load that is under way, and reject when the page can't be brought back; the page is then as before. */
  undo(): Promise<void>;
  redo(): Promise<void>;

  labelFor(object: CanvasObject): string;
  activeObject(): CanvasObject | null;
  selectLayer(id: string): void;
  selectAt(index: number): void;
  takeSelectedFromPanel(): boolean;
  clearSelection(): void;
  toggleLayerVisible(id: string): void;
  toggleLayerLock(id: string): void;
  moveLayer(id: string, up: boolean): void;
  moveLayerTo(id: string, index: number): void;
  videoClips(): ClipRow[];
  canFitTextBox(): boolean;
  fitTextBox(): boolean;
  copy(): void;
  cut(): void;
  paste(): Promise<void>;
  duplicate(): Promise<void>;
  order(type: OrderType): void;

  flip(axis: "x" | "y"): void;
  rotateBy(degrees: number): void;
  setSize(patch: { width?: number; height?: number }, keepRatio: boolean): void;
  alignSelected(edge: "left" | "center" | "right" | "top" | "middle" | "bottom"): void;
  distributeSelected(axis: "horizontal" | "vertical"): void;
  distributeCentres(axis: "horizontal" | "vertical"): void;
  setTextCase(mode: "upper" | "lower" | "title"): void;
  isEditingText(): boolean;
  selectAll(): void;
  deselect(): void;
  selectNext(step: 1 | -1): void;
  nudge(dx: number, dy: number): void;
  toggleSelectedVisible(): void;
  toggleSelectedLock(): void;
  unlockAll(): number;
  showAll(): number;
  group(): boolean;
  ungroup(): boolean;
  deleteSelected(): void;

  setGuides(patch: Partial<GuideSettings>): void;
  setBackgroundColor(color: string | null, commit?: boolean): void;
  setBackgroundImage(url: string, mode?: "fill" | "fit"): Promise<boolean>;
  removeBackgroundImage(): void;

  /**
   * Adding waits for a page that is loading, and rejects when the page it was meant for is no longer the open one.
   * Where a file is chosen first, read the store's `pageKey` before the dialog opens and hand it over as `page`.
   */
  addText(text?: string, fontFamily?: string): Promise<void>;
  addImage(url: string, name: string, mime: string, at?: PagePoint | null, page?: number | null): Promise<void>;
  addShape(kind: "rect" | "ellipse" | "line"): Promise<void>;
  addSvgShape(url: string, name: string, page?: number | null): Promise<void>;
  addBuiltInShape(shape: BuiltInShape): Promise<void>;
  replaceShape(shape: BuiltInShape): Promise<boolean>;
  pagePoint(clientX: number, clientY: number): PagePoint | null;
  alignToPage(type: PageAlignment): void;

  /** `commit` is false while a slider drags: only a committed change is an undo step. */
  apply(patch: { text?: string; fill?: string; left?: number; top?: number; angle?: number; opacity?: number }, commit?: boolean): void;
  applyEach(patch: { fill?: string; opacity?: number; fontSize?: number }, commit?: boolean): void;
  setTextStyle(name: "fontFamily" | "fontWeight" | "fontStyle" | "underline", value: string | boolean, commit?: boolean): void;
  /** Shows a font on the selected texts without keeping it; null puts back what each text and character had. */
  tryFont(family: string | null): void;
  /** Keeps a font: each text's fallbacks stay behind it. One undo step, however many were tried. */
  pickFont(family: string): void;
  toggleBold(): void;
  toggleItalic(): void;
  toggleUnderline(): void;
  setParagraph(patch: { textAlign?: string; lineHeight?: number; charSpacing?: number }, commit?: boolean): void;
  insertText(characters: string): void;

  /** The open page's colours, most used first. */
  palette(limit?: number): string[];

  setBlendMode(op: string | null, commit?: boolean): void;
  setDownloadBlendMode(op: string | null, commit?: boolean): void;
}

export const CanvasBridge = new InjectionToken<CanvasBridge>("CanvasBridge");

