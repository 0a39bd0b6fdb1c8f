import { Point, type Canvas, type ElementRecord, type FabricObject } from "../model";

/** What a caller says of the element that it wants. */
export interface ElementOptions {
  left?: number;
  top?: number;
  /** In the middle of the page, wherever `left` and `top` are. */
  isCenter?: boolean;
  /** Where its middle is to lie instead. */
  centre?: { x: number; y: number };
  scaleX?: number;
  scaleY?: number;
  /** The source's natural size. */
  width?: number;
  height?: number;
  src?: string;
  /** A low-resolution preview of the picture. */
  review_src?: string;
  zunMineType?: string;
  zunElementId?: string;
  zunName?: string;
  zunColors?: string[];
  zunElementType2?: string;
  /** The strip of an animated picture's frames, and the milliseconds that each one shows. */
  spriteSrc?: string;
  frameTime?: number;
  canRemoveBg?: boolean;
  fontFamily?: string;
  text?: string;
  group?: { width: number; height: number; left: number; top: number; objects: ElementRecord[] };
  /** Called once a picture has loaded: `put` places it on the page, now or later. Without this, it is placed at once. */
  arrive?: (put: (isSelected: boolean) => FabricObject) => void;
}

/** Makes elements of one kind and puts them on the page. */
export abstract class Element2 {
  constructor(protected readonly canvas: Canvas) {}

  abstract add(options: ElementOptions): Promise<void>;

  setCenter(object: FabricObject, centre?: ElementOptions["centre"]): void {
    const { zun_canvas_width: width, zun_canvas_height: height } = this.canvas;
    object.setXY(new Point(centre ?? { x: width / 2, y: height / 2 }), "center", "center");
    object.setCoords();
  }

  protected place(object: FabricObject, { isCenter, centre }: ElementOptions, isSelected: boolean): void {
    this.canvas.add(object);
    if (isCenter || centre) this.setCenter(object, centre);
    if (isSelected) this.canvas.setActiveObject(object);
    this.canvas.renderAll();
  }
}
