import { ChangeDetectionStrategy, Component, DestroyRef, type ElementRef, afterNextRender, effect, inject, signal, untracked, viewChild } from "@angular/core";
import { Canvas as Engine, filterAsShown, setControlIconBase } from "@wenucraft/canvas-engine";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { FontRegistry } from "../state/fonts/font-registry";
import { messageOf } from "../ui/message-of";
import { isOnScrollbar } from "../ui/scrollbar";
import { handOn, reachBeyondPage } from "./beyond-page";
import { BoardHand } from "./board-hand";
import { BoardMenu } from "./board-menu";
import { canvasData } from "./canvas-data";
import { keepCaretInSight } from "./caret-in-sight";
import { listenForHandles } from "./handle-presses";
import { createHandlesLayer, type HandlesLayer } from "./handles-layer";
import { HeldPlace } from "./hold-place";
import { PictureDrop } from "./picture-drop";
import { WheelZoom, type ZoomStep } from "./wheel-zoom";

let hosts = 0;
/** Settles once the canvases of all hosts that were left have gone: the engine shares globals. */
let former: Promise<unknown> = Promise.resolve();

/** The board on which the open page is drawn and edited. */
@Component({
  selector: "wenu-canvas",
  imports: [BoardHand, BoardMenu, PictureDrop, WheelZoom],
  template: `
    <div #board class="stage" [class.blank]="!drawn()" wenuBoardHand wenuWheelZoom wenuBoardMenu wenuPictureDrop (failed)="notAdded.set($event)" (zoomed)="zoomAt($event)"
      (pointerdown)="notAdded.set(null)" (mousedown)="press($event)" (mousemove)="point($event)" (scroll)="follow()">
      @if (error() ?? notAdded(); as text) { <p class="error" role="alert">{{ text }}</p> }
      <canvas [id]="canvasId"></canvas>
    </div>
    <canvas #handles class="handles"></canvas>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CanvasHost {
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);
  private readonly fonts = inject(FontRegistry);
  private readonly board = viewChild.required<ElementRef<HTMLElement>>("board");
  private readonly handles = viewChild.required<ElementRef<HTMLCanvasElement>>("handles");

  protected readonly canvasId = `wenu-canvas-${++hosts}`;
  protected readonly error = signal<string | null>(null);
  /** What became of the last drop. It lies over the page, so the next press takes it away. */
  protected readonly notAdded = signal<string | null>(null);
  /** The canvas shows a page. Before that, it is an empty box of any size. */
  protected readonly drawn = signal(false);

  private engine: Engine | null = null;
  private layer: HandlesLayer | null = null;
  /** Whether the pointer, beside the page, meets the selected element. */
  private reaches: (event: MouseEvent) => boolean = () => false;
  /** Where the next zoom holds the page; its middle in sight when nobody points. */
  private anchor: { x: number; y: number } | null = null;
  private readonly place = new HeldPlace();
  private drawing: Promise<void> | null = null;
  private queued = false;
  private gone = false;
  /** As it stood before this host, whose own end waits for its drawing. */
  private readonly former = former;

  constructor() {
    // A reload drops the selection and the undo steps, so only another page causes one: never a zoom or a saved change.
    effect(() => {
      const page = this.store.pageKey();
      if (page !== null) untracked(() => this.draw());
    });
    effect(() => {
      this.store.zoom();
      untracked(() => this.applyZoom());
    });
    const resized = new ResizeObserver(() => this.follow());
    afterNextRender(() => resized.observe(this.board().nativeElement, { box: "device-pixel-content-box" }));
    inject(DestroyRef).onDestroy(() => {
      resized.disconnect();
      this.leave();
    });
  }

  /** Draws the store's page. Asked again while it draws, it draws once more, whatever the store holds then. */
  private draw(): void {
    if (this.drawing) {
      this.queued = true;
      return;
    }
    this.drawing = this.drawPage().finally(() => {
      this.drawing = null;
      if (this.gone) return;
      if (this.queued && this.store.page()) this.draw();
      else this.applyZoom();
      this.queued = false;
    });
  }

  private async drawPage(): Promise<void> {
    const design = this.store.document()!;
    const page = canvasData(design, this.store.page()!);
    this.error.set(null);
    this.notAdded.set(null);
    try {
      await this.bridge.pageLoading();
      if (design.controlIconBase) setControlIconBase(design.controlIconBase);
      const { failed } = await this.fonts.register(design.fontUrls);
      if (failed.length) console.warn(`[canvas] ${failed.length} font(s) unavailable`);
      if (this.engine) {
        await this.engine.update({ ...page, zoom: this.store.zoom() });
        if (!this.gone) this.bridge.pageLoaded();
      } else {
        await this.drawFirst(page);
      }
    } catch (error) {
      if (this.gone) return;
      this.bridge.pageFailed();
      this.error.set(`Render failed: ${messageOf(error)}`);
    }
  }

  private async drawFirst(page: ReturnType<typeof canvasData>): Promise<void> {
    await this.former;
    if (this.gone) return;
    filterAsShown(true);
    const engine = new Engine();
    engine.setConfig({ enableContextMenu: false, isForEditing: true, board: this.board().nativeElement });
    const canvas = await engine.draw(this.canvasId, { ...page, zoom: this.store.zoom() });
    // The editor has keys of its own, which know of fields and dialogs.
    engine.events.remove();
    this.engine = engine;
    this.layer = createHandlesLayer(this.handles().nativeElement, this.board().nativeElement, canvas, this.bridge);
    listenForHandles(this.board().nativeElement, canvas, this.bridge);
    this.reaches = reachBeyondPage(canvas);
    keepCaretInSight(this.board().nativeElement, canvas);
    if (this.gone) return;
    this.drawn.set(true);
    this.bridge.attach(canvas, engine);
  }

  private applyZoom(): void {
    const design = this.store.document();
    const canvas = this.engine?.getObjectCanvas();
    if (!design || !canvas || this.drawing || canvas.getZoom() === this.store.zoom()) return;
    const board = this.board().nativeElement;
    const { left, top } = board.getBoundingClientRect();
    const { x, y } = this.anchor ?? { x: left + board.clientWidth / 2, y: top + board.clientHeight / 2 };
    // A button zooms to the middle in sight, whatever was there before.
    const place = this.anchor ? this.place : new HeldPlace();
    this.anchor = null;
    const putBack = place.hold(board, canvas.wrapperEl, x, y);
    try {
      this.engine!.setDimensions({ width: design.width, height: design.height, zoom: this.store.zoom() }, putBack);
    } catch (error) {
      this.error.set(`Zoom failed: ${messageOf(error)}`);
    }
  }

  protected zoomAt({ zoom, x, y }: ZoomStep): void {
    const before = this.store.zoom();
    this.store.setZoom(zoom);
    if (this.store.zoom() !== before) this.anchor = { x, y };
  }

  /** The board shows another part of the page, has another size, or is on another screen. */
  protected follow(): void {
    this.engine?.followSight();
    this.layer?.draw();
  }

  /** A press beside the page lets go of the selection, unless it takes hold of it. */
  protected press(event: MouseEvent): void {
    const canvas = this.engine?.canvas;
    if (!canvas || !this.isBesidePage(event)) return;
    if (this.reaches(event)) handOn(event, canvas);
    else if (!this.bridge.handleAt(canvas.getScenePoint(event))) this.bridge.clearSelection();
  }

  /** The canvas knows which pointer belongs to what it would take hold of. */
  protected point(event: MouseEvent): void {
    if (event.buttons !== 0) return;
    const reached = this.isBesidePage(event) && this.reaches(event);
    if (reached) handOn(event, this.engine!.canvas!);
    this.board().nativeElement.style.cursor = reached ? this.engine!.canvas!.upperCanvasEl.style.cursor : "";
  }

  private isBesidePage(event: MouseEvent): boolean {
    return event.target === this.board().nativeElement && !isOnScrollbar(event);
  }

  private leave(): void {
    this.gone = true;
    this.bridge.detach();
    former = Promise.all([this.former, this.drawing]).then(async () => {
      await this.engine?.getObjectCanvas()?.dispose();
      globalThis.orvaneCanvas = null;
    }).catch(() => undefined);
  }
}
