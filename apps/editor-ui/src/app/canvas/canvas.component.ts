import { ChangeDetectionStrategy, Component, DestroyRef, type ElementRef, effect, inject, signal, untracked, viewChild } from "@angular/core";
import { Canvas as Engine, setControlIconBase } from "@wenucraft/canvas-engine";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { FontRegistry } from "../state/fonts/font-registry";
import { messageOf } from "../ui/message-of";
import { finishEntry } from "../ui/mouse-and-keyboard";
import { BoardHand } from "./board-hand";
import { BoardMenu } from "./board-menu";
import { canvasData } from "./canvas-data";
import { holdPlace } from "./hold-place";
import { PictureDrop } from "./picture-drop";
import { WheelZoom } from "./wheel-zoom";

let hosts = 0;
/** The canvas of the host before this one: the engine shares globals, so the next page waits until it has gone. */
let former: Promise<unknown> = Promise.resolve();

/** The board on which the open page is drawn and edited. */
@Component({
  selector: "wenu-canvas",
  imports: [BoardHand, BoardMenu, PictureDrop, WheelZoom],
  template: `
    <div #board class="stage" wenuBoardHand wenuWheelZoom wenuBoardMenu wenuPictureDrop (failed)="error.set($event)" (pointerdown)="press($event)">
      @if (error(); as text) { <p class="error" role="alert">{{ text }}</p> }
      <canvas [id]="canvasId"></canvas>
    </div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CanvasHost {
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);
  private readonly fonts = inject(FontRegistry);
  private readonly board = viewChild.required<ElementRef<HTMLElement>>("board");

  protected readonly canvasId = `wenu-canvas-${++hosts}`;
  protected readonly error = signal<string | null>(null);

  private engine: Engine | null = null;
  private drawing: Promise<void> | null = null;
  private queued = false;
  private gone = false;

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
    inject(DestroyRef).onDestroy(() => this.leave());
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
    await former;
    if (this.gone) return;
    const engine = new Engine();
    engine.setConfig({ enableContextMenu: false, showPlaceholders: true });
    const canvas = await engine.draw(this.canvasId, { ...page, zoom: this.store.zoom() });
    // The editor has keys of its own, which know of fields and dialogs.
    engine.events.remove();
    this.engine = engine;
    if (!this.gone) this.bridge.attach(canvas, engine);
  }

  private applyZoom(): void {
    const design = this.store.document();
    const canvas = this.engine?.getObjectCanvas();
    if (!design || !canvas || this.drawing || canvas.getZoom() === this.store.zoom()) return;
    const board = this.board().nativeElement;
    const { left, top } = board.getBoundingClientRect();
    const putBack = holdPlace(board, canvas.lowerCanvasEl, left + board.clientWidth / 2, top + board.clientHeight / 2);
    try {
      this.engine!.setDimensions({ width: design.width, height: design.height, zoom: this.store.zoom() });
      putBack();
    } catch (error) {
      this.error.set(`Zoom failed: ${messageOf(error)}`);
    }
  }

  protected press(event: PointerEvent): void {
    finishEntry(document);
    // A press beside the page lets go of the selection; one on the scroll bars doesn't.
    const board = this.board().nativeElement;
    if (event.target === board && event.offsetX < board.clientWidth && event.offsetY < board.clientHeight) this.bridge.clearSelection();
  }

  private leave(): void {
    this.gone = true;
    this.bridge.detach();
    former = Promise.resolve(this.drawing).then(async () => {
      await this.engine?.getObjectCanvas()?.dispose();
      globalThis.orvaneCanvas = null;
    }).catch(() => undefined);
  }
}
