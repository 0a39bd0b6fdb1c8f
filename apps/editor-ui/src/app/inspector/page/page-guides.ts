import { Injectable, computed, inject } from "@angular/core";
import { printInches } from "@wenucraft/design-format";
import { CanvasBridge } from "../../state/canvas-bridge";
import { DesignStore } from "../../state/design-store";

type Axis = "v" | "h";

/** The design's guide lines, as the page panel sets them. They are no undo step, but unsaved work. */
@Injectable()
export class PageGuides {
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);

  readonly settings = this.bridge.guides;
  /** Canvas pixels; none for a design that isn't made for print. */
  private readonly pxPerInch = computed(() => {
    const document = this.store.document();
    const inches = document && printInches(document);
    return inches ? document.width / inches.width : null;
  });
  readonly marginLabel = computed(() => (this.pxPerInch() ? "0.25 in" : "5%"));
  readonly centreX = computed(() => Math.round((this.store.document()?.width ?? 0) / 2));

  set(v: number[], h: number[]): void {
    this.store.setGrid({ v, h });
    const { v: x = [], h: y = [] } = this.store.document()?.grid ?? {};
    this.bridge.setGuides({ v: x, h: y });
  }

  add(axis: Axis, position: number): void {
    const document = this.store.document();
    if (!document || !Number.isFinite(position)) return;
    const most = axis === "v" ? document.width : document.height;
    const lines = this.settings();
    this.change({ [axis]: [...lines[axis], Math.min(Math.max(position, 0), most)] });
  }

  remove(axis: Axis, position: number): void {
    this.change({ [axis]: this.settings()[axis].filter((other) => other !== position) });
  }

  addCentre(): void {
    const document = this.store.document();
    if (document) this.append([document.width / 2], [document.height / 2]);
  }

  addMargins(): void {
    const document = this.store.document();
    if (!document) return;
    const { width, height } = document;
    const inch = this.pxPerInch();
    const [x, y] = inch ? [inch / 4, inch / 4] : [width * 0.05, height * 0.05];
    this.append([x, width - x], [y, height - y]);
  }

  private append(v: number[], h: number[]): void {
    const lines = this.settings();
    this.change({ v: [...lines.v, ...v], h: [...lines.h, ...h] });
  }

  private change(patch: Partial<Record<Axis, number[]>>): void {
    const { v, h } = { ...this.settings(), ...patch };
    this.set(v, h);
  }
}
