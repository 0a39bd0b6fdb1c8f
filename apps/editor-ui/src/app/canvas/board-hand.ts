import { DOCUMENT, Directive, ElementRef, inject, signal } from "@angular/core";
import { CanvasBridge } from "../state/canvas-bridge";
import { isField } from "../ui/is-field";

interface Grip {
  x: number;
  y: number;
  left: number;
  top: number;
}

/** While the space bar is held, the board is dragged instead of what is on it. */
@Directive({
  selector: "[wenuBoardHand]",
  host: {
    "[class.hand]": "ready()",
    "[class.grabbing]": "grip() !== null",
    "(document:keydown)": "pressed($event)",
    "(document:keyup)": "$event.code === 'Space' && letGo()",
    "(window:blur)": "letGo()",
  },
})
export class BoardHand {
  private readonly page = inject(DOCUMENT);
  private readonly bridge = inject(CanvasBridge);
  private readonly board = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly ready = signal(false);
  protected readonly grip = signal<Grip | null>(null);

  constructor() {
    // Before the canvas hears of it: nothing on the page is chosen or moved by a drag of the board.
    this.board.addEventListener("pointerdown", (event) => this.take(event), true);
    this.board.addEventListener("pointermove", (event) => this.drag(event), true);
    for (const end of ["pointerup", "pointercancel"] as const) this.board.addEventListener(end, (event) => this.drop(event), true);
  }

  protected pressed(event: KeyboardEvent): void {
    if (event.code !== "Space") return;
    // Each repeat of the held key would scroll the board a page down.
    if (event.repeat && this.ready()) event.preventDefault();
    if (event.repeat) return;
    if (isField(event.target) || event.target instanceof HTMLButtonElement || this.bridge.isEditingText() || this.page.querySelector("[role=dialog]")) return;
    event.preventDefault();
    this.ready.set(true);
  }

  protected letGo(): void {
    this.ready.set(false);
    this.grip.set(null);
  }

  private take(event: PointerEvent): void {
    if (!this.ready()) return;
    hold(event);
    this.grip.set({ x: event.clientX, y: event.clientY, left: this.board.scrollLeft, top: this.board.scrollTop });
    try {
      this.board.setPointerCapture(event.pointerId);
    } catch {
      // A scripted press has no pointer to capture.
    }
  }

  private drag(event: PointerEvent): void {
    const grip = this.grip();
    if (!grip) return;
    hold(event);
    this.board.scrollLeft = grip.left - (event.clientX - grip.x);
    this.board.scrollTop = grip.top - (event.clientY - grip.y);
  }

  private drop(event: PointerEvent): void {
    if (!this.grip()) return;
    hold(event);
    this.grip.set(null);
    if (this.board.hasPointerCapture(event.pointerId)) this.board.releasePointerCapture(event.pointerId);
  }
}

function hold(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
