import { classRegistry, Color, filters, isWebGLPipelineState, type T2DPipelineState, type TWebGLPipelineState } from "../../model";
import { keptDrawings } from "../../util/kept-drawings";
import { canvasOf } from "../../util/surface";
import { OUTLINE, PAD } from "./shaders";

type Settings = { stroke: string; strokeWidth: number };

const PASSES = { ClipScale: PAD, ImageStroke: OUTLINE };

/** How many of the picture's copies lie within the circle, the others being around it, and the angle from one to the next. */
const AROUND: [number, number] = [1, 1];
const WITHIN: [number, number] = [180, 2.4];

/** Draws an outline around the opaque pixels of a picture, and fits the outlined picture into its old size. */
export class ImageStroke extends filters.BaseFilter<"ImageStroke", Settings> {
  static override type = "ImageStroke";
  static override defaults: Settings = { stroke: "rgb(0, 0, 0)", strokeWidth: 1 };
  static override uniformLocations = ["uColor", "uThickness", "uSpread"];

  declare stroke: string;
  declare strokeWidth: number;
  /** For icons: around parts that are thinner than the outline is wide, copies on a circle would leave gaps. */
  isFilled = false;

  /** The pass that runs, and the outline's width as a share of the padded picture. */
  declare private step: keyof typeof PASSES;
  declare private normalizedThickness: [number, number];

  override isNeutralState(): boolean {
    return !(this.strokeWidth > 0);
  }

  override applyTo(state: TWebGLPipelineState | T2DPipelineState): void {
    if (isWebGLPipelineState(state)) this.applyOnGraphicsUnit(state);
    else this.applyTo2d(state);
  }

  private applyOnGraphicsUnit(state: TWebGLPipelineState) {
    const { sourceWidth: width, sourceHeight: height, context: gl } = state;
    const padded = paddedSize(width, height, this.strokeWidth);
    this.normalizedThickness = [this.strokeWidth / padded.width, this.strokeWidth / padded.height];

    // The pipeline counted one pass for this filter, which runs two.
    state.passes++;
    this.run("ClipScale", state, padded);
    smooth(gl, state.sourceTexture);
    this.run("ImageStroke", state, { width, height });
    if (state.passes > 0) {
      gl.deleteTexture(state.targetTexture);
      state.targetTexture = state.filterBackend.createTexture(gl, width, height);
    }
  }

  private run(step: keyof typeof PASSES, state: TWebGLPipelineState, { width, height }: Size) {
    this.step = step;
    state.destinationWidth = width;
    state.destinationHeight = height;
    super.applyTo(state);
    state.sourceWidth = width;
    state.sourceHeight = height;
  }

  override getCacheKey(): string {
    return `${this.type}_${this.step}`;
  }

  protected override getFragmentSource(): string {
    return PASSES[this.step];
  }

  override sendUniformData(gl: WebGLRenderingContext, { uColor, uThickness, uSpread }: Record<string, WebGLUniformLocation | null>): void {
    const [red, green, blue, alpha] = new Color(this.stroke).getSource();
    gl.uniform4f(uColor, red / 255, green / 255, blue / 255, alpha);
    gl.uniform2fv(uThickness, this.normalizedThickness);
    gl.uniform2fv(uSpread, this.isFilled ? WITHIN : AROUND);
  }

  override applyTo2d(state: T2DPipelineState): void {
    const { width, height } = state.imageData;
    const padded = paddedSize(width, height, this.strokeWidth);
    const [picture, layer] = layersOf({ width, height }, padded);
    const s = this.strokeWidth;
    picture.putImageData(state.imageData, 0, 0);

    const [within, angle] = this.isFilled ? WITHIN : AROUND;
    for (let i = 0; i < 360; i++) {
      const reach = s * Math.min(1, Math.sqrt((i + 1) / within));
      layer.drawImage(picture.canvas, s + reach * Math.cos(i * angle), s + reach * Math.sin(i * angle));
    }
    layer.globalCompositeOperation = "source-in";
    layer.fillStyle = this.stroke;
    layer.fillRect(0, 0, padded.width, padded.height);
    layer.globalCompositeOperation = "source-over";
    layer.drawImage(picture.canvas, s, s);

    picture.clearRect(0, 0, width, height);
    picture.drawImage(layer.canvas, 0, 0, width, height);
    state.imageData = picture.getImageData(0, 0, width, height);
  }
}

classRegistry.setClass(ImageStroke);

interface Size {
  width: number;
  height: number;
}

const paddedSize = (width: number, height: number, by: number): Size => ({
  width: Math.round(width + 2 * by),
  height: Math.round(height + 2 * by),
});

/** Between its pixels, a texture that is drawn smaller takes the mean instead of the nearest. */
function smooth(gl: WebGLRenderingContext, texture: WebGLTexture | null) {
  gl.bindTexture(gl.TEXTURE_2D, texture);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR);
}

/** Two work surfaces, for every run. */
const layers = keptDrawings(() => [canvasOf(1, 1)[1], canvasOf(1, 1)[1]]);

/** Empty, and of these sizes. */
function layersOf(...sizes: [Size, Size]): CanvasRenderingContext2D[] {
  return sizes.map(({ width, height }, index) => {
    const ctx = layers()[index]!;
    const { canvas } = ctx;
    if (canvas.width === width && canvas.height === height) ctx.reset();
    else Object.assign(canvas, { width, height });
    return ctx;
  });
}
