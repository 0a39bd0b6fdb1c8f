import { ChangeDetectionStrategy, Component, DestroyRef, computed, inject, input, output, signal } from "@angular/core";
import type { CropRect } from "../../../../state/canvas-bridge";
import { Entry } from "../../../../ui/entry.directive";
import { Sheet } from "../../../../ui/sheet.component";
import { HANDLES, type Handle, moved, RATIOS, resized, shaped, type Size, typed } from "./crop-frame";

/** What the sheet needs around the picture, so that its buttons stay in reach in a small window. */
const AROUND = { width: 80, height: 270 };

/** Shows the whole picture file; the person chooses the part that is seen on the page. */
@Component({
  selector: "wenu-crop-dialog",
  imports: [Entry, Sheet],
  templateUrl: "./crop-dialog.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CropDialog {
  readonly url = input.required<string>();
  readonly fullWidth = input.required<number>();
  readonly fullHeight = input.required<number>();
  readonly initial = input.required<CropRect>();

  readonly apply = output<CropRect>();
  readonly cancel = output();

  protected readonly ratios = RATIOS;
  protected readonly handles = HANDLES;
  protected readonly round = Math.round;
  protected readonly boxes: { label: string; member: keyof CropRect; cls: string }[] = [
    { label: "X", member: "x", cls: "crop-x" },
    { label: "Y", member: "y", cls: "crop-y" },
    { label: "W", member: "width", cls: "crop-w" },
    { label: "H", member: "height", cls: "crop-h" },
  ];

  protected readonly ratioIndex = signal(0);
  private readonly edited = signal<CropRect | null>(null);
  private readonly room = signal(roomNow());
  private readonly full = computed<Size>(() => ({ width: this.fullWidth(), height: this.fullHeight() }));
  private readonly ratio = computed(() => {
    const { ratio } = RATIOS[this.ratioIndex()]!;
    return ratio === "original" ? this.fullWidth() / this.fullHeight() : ratio;
  });

  protected readonly rect = computed<CropRect>(() => {
    const { x, y, width, height } = this.edited() ?? this.initial();
    return { x, y, width, height };
  });
  protected readonly view = computed(() => {
    const { width, height } = this.full();
    const room = this.room();
    const k = Math.min(room.width / width, room.height / height, 4);
    return { k, width: Math.round(width * k), height: Math.round(height * k) };
  });
  /** Everything but the frame. */
  protected readonly shade = computed(() => {
    const { k, width, height } = this.view();
    const { x, y, width: w, height: h } = this.rect();
    const [left, top, right, bottom] = [x * k, y * k, (x + w) * k, (y + h) * k].map((side) => `${side}px`);
    const corners = ["0 0", `${width}px 0`, `${width}px ${height}px`, `0 ${height}px`, "0 0"];
    const hole = [`${left} ${top}`, `${right} ${top}`, `${right} ${bottom}`, `${left} ${bottom}`, `${left} ${top}`];
    return `polygon(evenodd, ${[...corners, ...hole].join(", ")})`;
  });

  constructor() {
    const measure = () => this.room.set(roomNow());
    window.addEventListener("resize", measure);
    inject(DestroyRef).onDestroy(() => {
      window.removeEventListener("resize", measure);
      this.drag?.abort();
    });
  }

  protected setRatio(index: number): void {
    this.ratioIndex.set(index);
    const ratio = this.ratio();
    if (ratio) this.edited.set(shaped(this.rect(), ratio, this.full()));
  }

  protected type(member: keyof CropRect, text: string): void {
    this.edited.set(typed(this.rect(), member, text, this.ratio(), this.full()));
  }

  protected reset(): void {
    this.ratioIndex.set(0);
    this.edited.set({ x: 0, y: 0, ...this.full() });
  }

  private drag?: AbortController;

  /** Follows the pointer until it is released, wherever it goes. */
  protected start(event: PointerEvent, grip: "move" | Handle): void {
    event.preventDefault();
    event.stopPropagation();
    this.drag?.abort();
    const { signal } = (this.drag = new AbortController());
    const begun = { frame: this.rect(), ratio: this.ratio(), x: event.clientX, y: event.clientY };
    const follow = ({ clientX, clientY }: PointerEvent) => {
      const { k } = this.view();
      const [dx, dy] = [(clientX - begun.x) / k, (clientY - begun.y) / k];
      this.edited.set(grip === "move" ? moved(begun.frame, dx, dy, this.full()) : resized(begun.frame, grip, dx, dy, begun.ratio, this.full()));
    };
    window.addEventListener("pointermove", follow, { signal });
    for (const end of ["pointerup", "pointercancel"] as const) window.addEventListener(end, () => this.drag?.abort(), { signal });
  }
}

const roomNow = (): Size => ({ width: Math.min(560, innerWidth - AROUND.width), height: Math.min(420, innerHeight - AROUND.height) });
