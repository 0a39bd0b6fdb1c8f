import { CanvasOverlay } from "../canvas/canvas-overlay";
import { drawAgainAfterRestart } from "../canvas/driver-restart";
import type { ElementOptions } from "../elements/element2";
import { type ElementKind, ElementManager } from "../elements/element-manager";
import { TextBox } from "../elements/text-box";
import { CanvasHelper, type PageContent } from "../loading/canvas-helper";
import { Fonts } from "../loading/fonts";
import { putBack } from "../loading/put-back";
import { ActiveSelection, Canvas as ObjectCanvas, type ElementRecord, FabricImage, filters, Pattern, Rect, Textbox } from "../model";
import { type BackgroundChoice, CanvasBackground } from "../other-hosts/canvas-background";
import { ContextMenu } from "../other-hosts/context-menu";
import { Events } from "../other-hosts/events";
import { Bleed } from "./bleed";
import { installOnCanvas, registerHooks } from "./install";
import { isOutOfSight, isSharp, layOut, type PageSize } from "./part-in-sight";
import { initSeamlessPattern } from "./seamless-pattern";

declare module "../model" {
  interface StaticCanvas {
    /** The page's size in design units. */
    zun_canvas_width: number;
    zun_canvas_height: number;
  }
}

/** What a host hands over to draw a page. */
export interface CanvasData extends PageSize, PageContent {
  bleed?: boolean;
  /** Design units. */
  bleedValue?: number;
  is_watermarks?: boolean;
  use_background_watermark?: boolean;
  /** A selected object is drawn above all others. */
  elements_selected_on_top?: boolean;
  /** "seamless_pattern" edits the page as a tile that repeats without a seam. */
  type?: string;
}

export interface EngineConfig {
  /** The engine's own menu on the canvas; hosts with a menu of theirs switch it off. */
  enableContextMenu: boolean;
  /** For the board on which a person edits: marks what could not be loaded, and draws large photos from small copies. */
  isForEditing: boolean;
  /** The element in which the page scrolls: of a very large page, only what it shows is drawn. */
  board: HTMLElement | null;
}

/** What a host's library of elements offers. */
export interface LibraryItem extends ElementOptions {
  type: ElementKind;
  /** Where within the item it was taken hold of. */
  offsetX?: number;
  offsetY?: number;
}

/** The engine: draws a page of a design on a canvas element and keeps it editable there. */
export class Canvas {
  readonly config: EngineConfig = { enableContextMenu: true, isForEditing: false, board: null };
  readonly contextMenu = new ContextMenu();
  readonly events = new Events();
  readonly canvasBackground = new CanvasBackground();
  readonly bleed = new Bleed();
  /** What scripts in the page make objects with: they have no other way to the object model. */
  readonly classes = { ActiveSelection, FabricImage, Pattern, Rect, Textbox, filters };
  canvasData: CanvasData | undefined;
  canvas: ObjectCanvas | undefined;

  static registerHooks = registerHooks;

  setConfig(config: Partial<EngineConfig>): void {
    Object.assign(this.config, config);
  }

  async draw(id: string, canvasData: CanvasData): Promise<ObjectCanvas> {
    const element = document.getElementById(id);
    if (!(element instanceof HTMLCanvasElement)) throw new Error(`There is no canvas "${id}" on this page.`);
    this.canvasData = canvasData;
    await Fonts.awaitFontsLoaded(canvasData.objects);
    registerHooks();
    const canvas = new ObjectCanvas(element, {
      preserveObjectStacking: !canvasData.elements_selected_on_top,
      targetFindTolerance: 10,
      hoverCursor: "default",
      selection: !this.isMobile(),
    });
    this.canvas = canvas;
    drawAgainAfterRestart(canvas);
    try {
      if (canvasData.type === "seamless_pattern") initSeamlessPattern(canvas);
      canvas.isForEditing = this.config.isForEditing;
      globalThis.orvaneCanvas = canvas;
      globalThis.orvaneEngine = this;
      this.setDimensions(canvasData);
      await this.load(canvasData);
      installOnCanvas(canvas);
      if (this.config.enableContextMenu) this.contextMenu.register(canvas);
      this.events.register({ canvas, contextMenu: this.contextMenu });
    } catch (reason) {
      // The element can't be drawn on again while a canvas holds it.
      await canvas.dispose();
      this.canvas = undefined;
      globalThis.orvaneCanvas = undefined;
      throw reason;
    }
    return canvas;
  }

  /** Shows another page, or the same one again, on the canvas that `draw` made. */
  async update(canvasData: CanvasData): Promise<void> {
    this.setPreserveObjectStacking(!canvasData.elements_selected_on_top);
    this.canvasData = canvasData;
    await Fonts.awaitFontsLoaded(canvasData.objects);
    this.setDimensions(canvasData);
    await this.load(canvasData);
  }

  /** Puts back a page as it was serialised, for undo and redo. */
  async reloadCanvas(json: PageContent): Promise<void> {
    await Fonts.awaitFontsLoaded(json.objects);
    const { canvas, data } = this.drawn();
    canvas.discardActiveObject();
    await putBack(canvas, json);
    await this.dress(data);
  }

  private async load(data: CanvasData): Promise<void> {
    const { objects, background, backgroundImage } = data;
    await CanvasHelper.loadFromJSONWithVideos(this.drawn().canvas, { objects, background, backgroundImage });
    await this.dress(data);
  }

  /** What belongs to no design: watermarks and the bleed's lines. */
  private async dress(data: CanvasData): Promise<void> {
    const { canvas } = this.drawn();
    const { bleed = false, bleedValue = 0 } = data;
    await CanvasOverlay.setOverlayImage(data.is_watermarks ?? false, data.use_background_watermark ?? false, canvas);
    this.bleed.setBleedOptions({ bleed, bleedValue });
    this.bleed.toggle(canvas);
  }

  /** `settle` runs once the page element has its new size: a host may scroll it into place before it is drawn. */
  setDimensions({ width, height, zoom }: PageSize, settle?: () => void): void {
    const { canvas } = this.drawn();
    canvas.zun_canvas_width = width;
    canvas.zun_canvas_height = height;
    layOut(canvas, { width, height, zoom }, this.config.board, settle);
    // Resizing wipes the pixels: drawn in the same task, the page never shows blank.
    canvas.renderAll();
  }

  /** After the board has scrolled, changed its size or come to another screen. */
  followSight(): void {
    const { canvas } = this;
    const { board } = this.config;
    if (!canvas || !board || (isSharp() && !isOutOfSight(canvas, board))) return;
    this.setDimensions({ width: canvas.zun_canvas_width, height: canvas.zun_canvas_height, zoom: canvas.getZoom() });
  }

  setZoom(zoom: number): void {
    const { canvas } = this.drawn();
    const factor = zoom / canvas.getZoom();
    canvas.setDimensions({ width: canvas.getWidth() * factor, height: canvas.getHeight() * factor });
    canvas.setZoom(zoom);
  }

  setPreserveObjectStacking(value: boolean): void {
    if (this.canvas) this.canvas.preserveObjectStacking = value;
  }

  elements(): ElementManager {
    return new ElementManager(this.drawn().canvas);
  }

  /** Adds an item of a library: where it was dropped, or else in the middle of the page. */
  addNewElement({ type, offsetX = 0, offsetY = 0, ...options }: LibraryItem, event?: MouseEvent): void {
    const { canvas } = this.drawn();
    const { left, top } = canvas.getElement().getBoundingClientRect();
    const zoom = canvas.getZoom();
    const place = event && { left: (event.clientX - left - offsetX) / zoom, top: (event.clientY - top - offsetY) / zoom, isCenter: false };
    void this.elements().add(type, { ...options, ...(place ?? { left: 0, top: 0, isCenter: true }) });
  }

  addCopyTextElements(elements: ElementRecord[]): void {
    void new TextBox(this.drawn().canvas).addCopyText(elements);
  }

  setBackground(background: BackgroundChoice): void {
    void this.canvasBackground.setBackground(this.drawn().canvas, background);
  }

  async deleteWatermark(): Promise<void> {
    await CanvasOverlay.setOverlayImage(false, false, this.drawn().canvas);
  }

  clear(): void {
    this.drawn().canvas.clear();
  }

  getObjectCanvas(): ObjectCanvas | undefined {
    return this.canvas;
  }

  isMobile(): boolean {
    return globalThis.isMobile ?? false;
  }

  private drawn(): { canvas: ObjectCanvas; data: CanvasData } {
    if (!this.canvas || !this.canvasData) throw new Error("The page has to be drawn first.");
    return { canvas: this.canvas, data: this.canvasData };
  }
}
