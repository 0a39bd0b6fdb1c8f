import { classRegistry, type DrawContext, FabricText, fillInFrame, type Point, readingDirection, type TextProps, type TSVGReviver, util } from "../../model";
import { letterPlaces } from "../../objects/letter-styles";
import { type Piece, piecesInSight } from "../../util/reading-order";
import { withProps } from "../../util/with-props";
import { fontSizeOf, placesOf } from "./layouts";

const curveDefaults = {
  radius: 50,
  spacing: 20,
  disableCaching: false,
  reverse: false,
  effect: "curved",
  range: 5,
  smallFont: 10,
  largeFont: 30,
  distortLean: 0,
  distortSlant: 0,
};

const CURVE = Object.keys(curveDefaults);
const FONT: (keyof FabricText)[] = ["fontFamily", "fontWeight", "fontSize", "fontStyle", "lineHeight", "textAlign"];
const PAINT: (keyof FabricText)[] = ["fill", "stroke", "strokeWidth", "strokeLineJoin", "paintFirst", "backgroundColor", "textBackgroundColor", "shadow"];

/** A text of single letters that stand around a circle, or on a line along which they change size or shape. */
export class CurvedText extends FabricText {
  static override type = "curvedText";
  /** Stored beside what every text stores. */
  static override customProperties = CURVE;
  static override textLayoutProperties = [...FabricText.textLayoutProperties, ...CURVE, "strokeWidth", "width", "height"];

  declare radius: number;
  declare spacing: number;
  declare disableCaching: boolean;
  declare reverse: boolean;
  declare effect: string;
  declare range: number;
  declare smallFont: number;
  declare largeFont: number;
  declare distortLean: number;
  declare distortSlant: number;

  /** One text for each UTF-16 unit of `text`, as `styles` counts characters; placed around this text's centre. */
  declare letters: FabricText[];
  /** Those that show something, as they are seen from left to right. */
  declare private pieces: Piece[];

  constructor(text: string, options: Partial<TextProps & typeof curveDefaults> = {}) {
    super(text, { ...curveDefaults, ...options });
    this.setText(text);
  }

  /** Designs from before such letters stayed together hold texts of another size: these keep their middle. */
  static override async fromObject<T extends Parameters<typeof FabricText.fromObject>[0], S extends FabricText>(record: T): Promise<S> {
    const text = await super.fromObject<T, S>(record);
    const { width = 0, height = 0 } = record as { width?: number; height?: number };
    const hasOtherSize = Math.max(Math.abs(width - text.width), Math.abs(height - text.height)) > 1;
    if (hasOtherSize && (text as unknown as CurvedText).pieces.some(({ shown }) => [...shown].length > 1)) {
      const middle = withProps<FabricText, Point>(text, { width, height }, () => text.getRelativeCenterPoint());
      text.setPositionByOrigin(middle, "center", "center");
    }
    return text;
  }

  static override getDefaults(): Record<string, unknown> {
    return { ...super.getDefaults(), ...curveDefaults };
  }

  /** Changes the text and its letters; setting `text` alone leaves the letters as they are. */
  setText(text: string): void {
    const characters = charactersOf(text, this.graphemeSplit);
    this.pieces = piecesInSight(characters, readingDirection(this, text));
    // New ones: an old letter that shows nothing any more would still be drawn.
    this.letters = characters.map(() => new FabricText("", { selectable: false }));
    for (const { at, shown } of this.pieces) this.letters[at].text = shown;
    this.set("text", text);
  }

  /** Measures the letters and places them anew. */
  override initDimensions(): void {
    this.letters ??= [];
    this.pieces ??= [];
    this._splitText();
    this._clearCache();
    this.dirty = true;
    if (this.disableCaching) this.objectCaching = false;

    const letters = this.pieces.map(({ at }) => this.letters[at]);
    this.dressLetters();
    letters.forEach((letter, i) => {
      Object.assign(letter, util.pick(this, FONT));
      letter.fontSize = fontSizeOf(i, letters.length, this) ?? this.fontSize;
      letter.initDimensions();
    });
    // Only now are all letters measured in the font that they are placed in.
    const measured = letters.map(({ width, height, fontSize, text }, i) => ({ width, height, fontSize, isWord: this.pieces[i].isWord, isBlank: !text.trim() }));
    const places = placesOf(measured, this);
    letters.forEach((letter, i) => Object.assign(letter, places[i]));
    Object.assign(this, centre(letters));
  }

  /** Gives the letters the text's colours; `styles` may hold a fill for each. */
  private dressLetters() {
    const paint = util.pick(this, PAINT);
    this.letters.forEach((letter, i) => {
      const middle = letter.getRelativeCenterPoint();
      const isWider = letter.strokeWidth !== this.strokeWidth;
      Object.assign(letter, paint, { fill: this.styles?.[0]?.[i]?.fill ?? fillInFrame(this, letter.calcOwnMatrix(), letter) });
      if (isWider) letter.setPositionByOrigin(middle, "center", "center");
    });
    this.colourWords();
  }

  /** Words that stay whole have letters in colours of their own, too. */
  private colourWords() {
    for (const { at, isWord } of this.pieces) {
      if (!isWord) continue;
      const word = this.letters[at];
      const own = letterPlaces(word).flatMap(({ unit, column }) => {
        const fill = this.styles?.[0]?.[at + unit]?.fill;
        return fill ? [[column, { fill }]] : [];
      });
      Object.assign(word, { fill: fillInFrame(this, word.calcOwnMatrix(), word), styles: { 0: Object.fromEntries(own) } });
    }
  }

  override _render(ctx: CanvasRenderingContext2D): void {
    // Further outlines and shadows are drawn with colours that the text has only for that moment.
    this.dressLetters();
    for (const layer of this.layers()) {
      for (const letter of this.letters) {
        ctx.save();
        ctx.transform(...letter.calcOwnMatrix());
        withProps(letter, layer, () => letter.drawObject(ctx, false, {} as DrawContext));
        ctx.restore();
      }
    }
  }

  /** Outlines behind the letters are drawn before all of them: none lies on the letter beside it. */
  layers(): Partial<FabricText>[] {
    const isBehind = this.paintFirst === "stroke" && this.hasStroke() && this.hasFill();
    return isBehind ? [{ fill: "", styles: {} }, { stroke: null, backgroundColor: "", textBackgroundColor: "" }] : [{}];
  }

  /** Each letter has a background of its own. */
  override _renderBackground(): void {}

  override toSVG(reviver?: TSVGReviver): string {
    if (!this.visible) return "";
    this.dressLetters();
    const shown = this.letters.filter(({ text }) => text);
    // All letters cast one shadow: none falls on the letter beside it.
    const letters = this.layers().flatMap((layer) => shown.map((letter) => withProps(letter, { ...layer, shadow: null }, () => letter.toSVG(reviver))));
    const opacity = this.opacity === 1 ? "" : ` opacity="${Number(this.opacity)}"`;
    const shadow = this.shadow ? ` style="${this.getSvgFilter()}"` : "";
    const markup = ["<g ", "COMMON_PARTS", `${opacity}${shadow}>${this.shadow?.toSVG(this) ?? ""}`, ...letters, "</g>"];
    return withProps<FabricText, string>(this, { fill: "", stroke: null, shadow: null }, () => this._createBaseSVGMarkup(markup, { noStyle: true, reviver }));
  }

  /** The letters as a group would store its members, each placed from this text's centre. */
  toLetters(): { type: "group"; objects: ReturnType<FabricText["toObject"]>[] } {
    this.dressLetters();
    return { type: "group", objects: this.letters.map((letter) => letter.toObject()) };
  }
}

classRegistry.setClass(CurvedText);

/** What people see as one character stands at the first of its units, and nothing at the others. A line break counts as a blank. */
const charactersOf = (text: string, split: FabricText["graphemeSplit"]) =>
  split(text.replaceAll("\n", " ")).flatMap((character) => [character, ...Array<string>(character.length - 1).fill("")]);

/** Moves letters so that their common box lies around the origin, and answers its size. */
function centre(letters: FabricText[]): { width: number; height: number } {
  if (letters.length === 0) return { width: 0, height: 0 };
  const corners = letters.flatMap((letter) => Object.values(letter.calcACoords()));
  const { left, top, width, height } = util.makeBoundingBoxFromPoints(corners);
  for (const letter of letters) {
    letter.left -= left + width / 2;
    letter.top -= top + height / 2;
  }
  return { width, height };
}
