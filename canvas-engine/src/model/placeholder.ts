import { FabricObject } from "fabric";
import type { ElementRecord } from "./element-record";
import { isOnBoard } from "./on-board";

const COLOUR = "rgba(120, 120, 130, 0.55)";

/** Stands in for an element that can't be drawn (its file or its kind is missing) and keeps its record. */
export class Placeholder extends FabricObject {
  static override type = "placeholder";

  declare readonly record: ElementRecord;
  /** The properties as they were loaded: only what a person changed since is written over the record. */
  declare private readonly loaded: Record<string, unknown>;

  constructor(record: ElementRecord) {
    const { type: _type, clipPath: _clipPath, fill: _fill, stroke: _stroke, shadow: _shadow, objects: _objects, ...settings } = record;
    super({ ...settings, perPixelTargetFind: false, strokeWidth: 0, width: record.width || 100, height: record.height || 100 });
    this.record = structuredClone(record);
    this.loaded = this.settings();
  }

  private settings(): Record<string, unknown> {
    return super.toObject();
  }

  override toObject(): ReturnType<FabricObject["toObject"]> {
    const changes = Object.entries(this.settings()).filter(([name, value]) => !equal(value, this.loaded[name]));
    return { ...structuredClone(this.record), ...Object.fromEntries(changes) } as ReturnType<FabricObject["toObject"]>;
  }

  override drawObject(ctx: CanvasRenderingContext2D, forClipping: boolean | undefined): void {
    const { width, height } = this;
    if (forClipping) {
      // What a missing mask held stays visible within the mask's box.
      ctx.fillStyle = "#000";
      ctx.fillRect(-width / 2, -height / 2, width, height);
    } else if (isOnBoard(this)) {
      drawMark(ctx, width, height, this.getTotalObjectScaling());
    }
  }

  override shouldCache(): boolean {
    return false;
  }

  override _toSVG(): string[] {
    const { width, height } = this;
    return ["<rect ", "COMMON_PARTS", `x="${-width / 2}" y="${-height / 2}" width="${width}" height="${height}" />\n`];
  }

  override toSVG(): string {
    return "";
  }

  static override async fromObject(record: object): Promise<never> {
    return new this(record as ElementRecord) as never;
  }
}

const equal = (a: unknown, b: unknown) => a === b || JSON.stringify(a) === JSON.stringify(b);

/** A thin dashed box with a cross, equally thin at every scale. */
function drawMark(ctx: CanvasRenderingContext2D, width: number, height: number, scale: { x: number; y: number }) {
  const w = width * scale.x;
  const h = height * scale.y;
  ctx.save();
  ctx.scale(1 / scale.x, 1 / scale.y);
  ctx.strokeStyle = COLOUR;
  ctx.fillStyle = "rgba(120, 120, 130, 0.08)";
  ctx.lineWidth = 1;
  ctx.setLineDash([6, 4]);
  ctx.fillRect(-w / 2, -h / 2, w, h);
  ctx.strokeRect(-w / 2, -h / 2, w, h);
  const arm = Math.min(w, h, 24) / 4;
  ctx.setLineDash([]);
  ctx.beginPath();
  ctx.moveTo(-arm, -arm);
  ctx.lineTo(arm, arm);
  ctx.moveTo(arm, -arm);
  ctx.lineTo(-arm, arm);
  ctx.stroke();
  ctx.restore();
}
