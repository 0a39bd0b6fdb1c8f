import { Line, loadSVGFromURL, util, type FabricObject } from "../model";
import { mongoObjectId } from "../util/element-id";
import { Element2, type ElementOptions } from "./element2";
import { colorAgainst } from "./generate-the-opposite-color";

/** Beyond this many characters a drawing slows every save down. */
const LARGEST_RECORD = 200 * 1024;

/** Shapes from SVG files; the one called "Line" is a straight line. */
export class Shape extends Element2 {
  /** Answers before the file has been read. */
  async add(options: ElementOptions): Promise<void> {
    if (nameOf(options) === "Line") this.addLine(options);
    else void this.addDrawing(options).catch((reason) => console.warn("shape not added, it did not load:", reason));
  }

  private addLine(options: ElementOptions) {
    const color = colorAgainst(this.canvas);
    const line = new Line([0, 0, this.targetSize(options).width, 0], { strokeWidth: 5, stroke: color, paintFirst: "stroke" });
    line.set({ ...shapeFields(options), zunStyles: { strokeChecked: true, strokeValue: 5, strokeColor: color } });
    this.finish(line, options);
  }

  private async addDrawing(options: ElementOptions) {
    const { objects, options: document } = await loadSVGFromURL(options.src!);
    const parts = objects.filter((part) => !!part);
    if (parts.length === 0) throw new Error("The file has no shapes in it.");
    const drawing = util.groupSVGElements(parts, document);
    if (JSON.stringify(drawing.toObject()).length > LARGEST_RECORD) {
      alert("Large Shape! Please Using It is Photo");
      return;
    }
    const { width = drawing.width, height = drawing.height } = options;
    const target = this.targetSize({ width, height });
    drawing.set({
      ...shapeFields(options),
      ...{ width, height, scaleX: target.width / width, scaleY: target.height / height },
      fill: colorAgainst(this.canvas),
      strokeWidth: 0,
    });
    this.finish(drawing, options);
  }

  private finish(shape: FabricObject, options: ElementOptions) {
    this.place(shape, options, false);
    this.canvas.zunDataChanged();
  }

  /** A shape larger than this on both sides comes in smaller. */
  private targetSize({ width = 0, height = 0 }: ElementOptions) {
    const { zun_canvas_width, zun_canvas_height } = this.canvas;
    const limit = Math.max(zun_canvas_width, zun_canvas_height) - 100 < 150 ? 50 : 150;
    return width > limit && height > limit ? { width: limit, height: (height * limit) / width } : { width, height };
  }
}

const nameOf = ({ src = "" }: ElementOptions) => src.split(/[/\\]/).at(-1)!.replace(".svg", "");

const shapeFields = (options: ElementOptions) => ({
  id: mongoObjectId(),
  ...{ left: options.left, top: options.top, zunElementId: options.zunElementId, zunMineType: options.zunMineType },
  zunElementType: "shape",
  zunStyles: {},
  perPixelTargetFind: true,
  zunName: nameOf(options),
  zunColors: [],
  zunShapeSrc: options.src,
});
