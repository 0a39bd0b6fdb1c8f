import { classRegistry, FabricText, type GraphemeBBox, type Path, Point, type TextStyleDeclaration, util } from "fabric";
import { piecesInSight } from "../util/reading-order";
import { pointAlong } from "./along-path";
import { type BesideLetters, hasBesideLetters } from "./beside-letters";
import { fillInFrame, frameOf } from "./letter-gradient";
import { baselineBelowPath, onBaseline } from "./path-baseline";
import { readingDirection } from "./reading-direction";

export interface LettersBox {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/**
 * A text that runs along its `path`, as one line: a break counts as a blank. It isn't typed into on the canvas.
 * Its box is the path's own, and the letters stand beyond it.
 */
export class TextPath extends FabricText {
  static override type = "textPath";

  /** Line and column in `text`, by which its characters are styled, of each letter that is drawn. */
  declare private places: [number, number][];
  declare private measuredBox?: LettersBox;

  override initDimensions(): void {
    this.measuredBox = undefined;
    super.initDimensions();
  }

  override _splitTextIntoLines(text: string): ReturnType<FabricText["_splitTextIntoLines"]> {
    const split = super._splitTextIntoLines(text);
    this.places = [];
    if (!this.path) return split;
    const ends = split.graphemeLines.length - 1;
    const written = split.graphemeLines.flatMap((line, row) =>
      (row < ends ? [...line, " "] : line).map((letter, column) => ({ letter, place: [row, column] as [number, number] })),
    );
    const pieces = piecesInSight(written.map(({ letter }) => letter), readingDirection(this, text));
    this.places = pieces.map(({ at }) => written[at]!.place);
    const letters = pieces.map(({ shown }) => shown);
    return { lines: [letters.join("")], graphemeLines: [letters], _unwrappedLines: [letters], graphemeText: letters };
  }

  private placeInText(line: number, letter: number): [number, number] {
    return this.places[letter] ?? [line, letter];
  }

  override _getStyleDeclaration(line: number, letter: number): TextStyleDeclaration {
    return super._getStyleDeclaration(...this.placeInText(line, letter));
  }

  override _setStyleDeclaration(line: number, letter: number, style: object): void {
    const [row, column] = this.placeInText(line, letter);
    (this.styles[row] ??= {})[column] = style;
  }

  /** The one line has the styles of all. */
  override isEmptyStyles(): boolean {
    return super.isEmptyStyles();
  }

  override styleHas(name: keyof TextStyleDeclaration): boolean {
    return super.styleHas(name);
  }

  override _measureLine(line: number): ReturnType<FabricText["_measureLine"]> {
    const { path } = this;
    if (!path?.segmentsInfo) return super._measureLine(line);
    this.path = undefined;
    try {
      const measured = super._measureLine(line);
      this.placeLetters(path, this.__charBounds[line]!.slice(0, -1), measured.width);
      return measured;
    } finally {
      this.path = path;
    }
  }

  private placeLetters(path: Path, letters: GraphemeBBox[], width: number): void {
    const isReversed = this.pathSide === "right";
    const room = path.segmentsInfo!.at(-1)!.length - width;
    const starts: Record<string, number> = { left: isReversed ? room : 0, center: room / 2, right: isReversed ? 0 : room };
    let along = (starts[this.textAlign] ?? 0) + this.pathStartOffset * (isReversed ? -1 : 1);
    for (const letter of isReversed ? letters.toReversed() : letters) {
      const { x, y, angle } = pointAlong(path, along + letter.kernedWidth / 2);
      letter.renderLeft = x - path.pathOffset.x;
      letter.renderTop = y - path.pathOffset.y;
      letter.angle = angle + (isReversed ? Math.PI : 0);
      along += letter.kernedWidth;
    }
  }

  override _renderChar(...letter: Parameters<FabricText["_renderChar"]>): void {
    const { fill } = this;
    const place = this.__charBounds[letter[2]]?.[letter[3]];
    if (!this.path || !place || typeof fill === "string") return super._renderChar(...letter);
    this.fill = fillInFrame(this, frameOf(place));
    try {
      super._renderChar(...letter);
    } finally {
      this.fill = fill;
    }
  }

  override _renderTextLinesBackground(ctx: CanvasRenderingContext2D): void {
    if (hasBesideLetters(this, "textBackgroundColor")) super._renderTextLinesBackground.call(this.byBaseline("textBackgroundColor"), ctx);
  }

  override _renderTextDecoration(ctx: CanvasRenderingContext2D, line: "underline" | "linethrough" | "overline"): void {
    if (hasBesideLetters(this, line)) super._renderTextDecoration.call(this.byBaseline(line), ctx, line);
  }

  /** The text as lines under its letters, and colours behind them, are to see it: they go with the letters, wherever these stand on the path. */
  private byBaseline(look: BesideLetters): this {
    // Measured only now, its letters would stand there alone, and not in this text: a mask is drawn before anything else asks for them.
    this.getLineWidth(0);
    const placed = (letter: GraphemeBBox, row: number, column: number): GraphemeBBox => {
      const place = onBaseline(this, letter, this._getStyleDeclaration(row, column));
      // The object model adds up the letters between two lines, and may draw a straight one as long as these.
      return this.getValueOfPropertyAt(row, column, look) ? place : { ...place, kernedWidth: 0 };
    };
    return Object.create(this, {
      __charBounds: { value: this.__charBounds.map((line, row) => line.map((letter, column) => placed(letter, row, column))) },
      // Each letter has its own piece of a line; room after the last one would be drawn as a further piece.
      _getWidthOfCharSpacing: { value: () => 0 },
    }) as this;
  }

  /** The room that the letters take, measured from the text's centre in its own units. */
  get lettersBox(): LettersBox {
    return (this.measuredBox ??= this.measureLetters());
  }

  private measureLetters(): LettersBox {
    this.getLineWidth(0);
    const corners = (this.__charBounds[0] ?? []).flatMap(({ renderLeft, renderTop, angle = 0, width }, letter) => {
      if (renderLeft === undefined || renderTop === undefined || width === 0) return [];
      const height = this.getHeightOfChar(0, letter) * this._fontSizeMult;
      const top = -height * this.shareAbovePath();
      return [-width / 2, width / 2].flatMap((x) => [top, top + height].map((y) => new Point(x, y).rotate(angle).add(new Point(renderLeft, renderTop))));
    });
    if (corners.length === 0) return { left: -this.width / 2, top: -this.height / 2, right: this.width / 2, bottom: this.height / 2 };
    const { left, top, width, height } = util.makeBoundingBoxFromPoints(corners);
    return { left, top, right: left + width, bottom: top + height };
  }

  /** How much of a letter stands above the line. */
  private shareAbovePath(): number {
    return { center: 0.5, ascender: 0, descender: 1 }[this.pathAlign as string] ?? 1 - this._fontSizeFraction;
  }

  /** How far a straight text's letters stand from where that room has them: each font has a middle of its own, and no spacing follows the last letter. */
  get lettersAside(): Point {
    const height = this.fontSize * this._fontSizeMult;
    const down = baselineBelowPath(this) - height * (1 - this._fontSizeFraction - this.shareAbovePath());
    return new Point(-this._getWidthOfCharSpacing() / 2, down);
  }

  /** Also on letters that stand beyond the path's box, which may have no height at all. */
  override containsPoint(point: Point): boolean {
    if (super.containsPoint(point)) return true;
    const { x, y } = point.transform(util.invertTransform(this.calcTransformMatrix()));
    const { left, top, right, bottom } = this.lettersBox;
    return x >= left && x <= right && y >= top && y <= bottom;
  }

  override isOnScreen(): boolean {
    if (super.isOnScreen()) return true;
    if (!this.canvas) return false;
    const { left, top, right, bottom } = this.lettersBox;
    const matrix = this.calcTransformMatrix();
    const corners = [left, right].flatMap((x) => [top, bottom].map((y) => new Point(x, y).transform(matrix)));
    const box = util.makeBoundingBoxFromPoints(corners);
    const { tl, br } = this.canvas.vptCoords;
    return box.left <= br.x && box.left + box.width >= tl.x && box.top <= br.y && box.top + box.height >= tl.y;
  }
}

classRegistry.setClass(TextPath);
