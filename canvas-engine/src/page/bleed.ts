import { type Canvas, Group, Line } from "../model";

export interface BleedOptions {
  bleed: boolean;
  /** How far inside each page edge the lines stand, in design units. */
  bleedValue: number;
}

/** Four thin dashed lines at the bleed distance inside the page's edges. They are on the canvas, and in no design. */
export class Bleed {
  private options: BleedOptions = { bleed: false, bleedValue: 0 };
  private guide: Group | undefined;

  setBleedOptions(options: BleedOptions): void {
    this.options = options;
  }

  toggle(canvas: Canvas): void {
    if (this.guide) canvas.remove(this.guide);
    this.guide = undefined;
    if (this.options.bleed) this.draw(canvas);
  }

  draw(canvas: Canvas): void {
    const { zun_canvas_width: width, zun_canvas_height: height } = canvas;
    const b = this.options.bleedValue;
    const line = (...ends: [number, number, number, number]) => new Line(ends, { stroke: "#000", strokeDashArray: [6, 4] });
    const lines = [line(b, 0, b, height), line(width - b, 0, width - b, height), line(0, b, width, b), line(0, height - b, width, height - b)];
    this.guide = new Group(lines, { selectable: false, evented: false, excludeFromExport: true, objectCaching: false });
    // Elements snap to its box: with the lines' own width, it would reach beyond the page.
    this.guide.set({ left: 0, top: 0, width, height });
    this.guide.id = "bleed-line-group";
    canvas.add(this.guide);
  }

  bringToFront(): void {
    this.guide?.canvas?.bringObjectToFront(this.guide);
  }
}
