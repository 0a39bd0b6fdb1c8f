/** Settings of a curved text that say where its letters go. */
export interface Curve {
  effect: string;
  radius: number;
  spacing: number;
  reverse: boolean;
  smallFont: number;
  largeFont: number;
  distortLean: number;
  distortSlant: number;
  textAlign: string;
}

/** A measured letter. */
export interface Letter {
  width: number;
  height: number;
  fontSize: number;
  /** Letters that join, in one piece. */
  isWord: boolean;
  isBlank: boolean;
}

/** Where a letter's top-left corner goes, and how the letter is turned and warped there. */
export interface Place {
  left: number;
  top: number;
  angle: number;
  scaleY: number;
  skewX: number;
}

interface Layout {
  /** The size of letter `i` of `n`, where the layout sets it. */
  fontSize?(i: number, n: number, small: number, large: number): number;
  place(letters: Letter[], curve: Curve): Partial<Place>[];
}

/** An effect that isn't known leaves every letter at the start of the line. */
const layoutOf = (effect: string): Layout => (Object.hasOwn(layouts, effect) ? layouts[effect] : { place: (letters) => letters.map(() => ({})) });

export function fontSizeOf(i: number, n: number, { effect, smallFont, largeFont }: Curve): number | undefined {
  return layoutOf(effect).fontSize?.(i, n, whole(smallFont), whole(largeFont));
}

export function placesOf(letters: Letter[], curve: Curve): Place[] {
  const start: Place = { left: 0, top: 0, angle: 0, scaleY: 1, skewX: 0 };
  return layoutOf(curve.effect).place(letters, curve).map((place) => ({ ...start, ...place }));
}

const layouts: Record<string, Layout> = {
  /** Around a circle, each letter turned along it and followed by its own width. */
  curved: {
    place(letters, curve) {
      const steps = letters.map((letter) => roomOf(letter, curve) + whole(curve.spacing));
      const length = sum(steps) - whole(curve.spacing);
      let along = 0;
      return letters.map((letter, i) => {
        const place = letter.isWord ? byMiddle(letter, onCircle(curve, length, along + roomOf(letter, curve) / 2)) : onCircle(curve, length, along);
        along += steps[i];
        return place;
      });
    },
  },

  /** Around a circle in even steps, each letter upright. */
  arc: {
    place(letters, curve) {
      const step = (letters[0]?.fontSize ?? 0) + whole(curve.spacing);
      const hasWords = letters.some(({ isWord }) => isWord);
      const steps = letters.map(({ isWord, isBlank, width }) => (isWord || (hasWords && isBlank) ? width + whole(curve.spacing) : step));
      const start = letters[0]?.isWord ? whole(curve.spacing) : step;
      const length = start + sum(steps);
      let along = start;
      return letters.map((letter, i) => {
        const place = { ...onCircle(curve, length, along + (letter.isWord ? letter.width / 2 : 0)), angle: 0 };
        along += steps[i];
        return letter.isWord ? byMiddle(letter, place) : place;
      });
    },
  },

  /** On a line that recedes towards one of its ends. */
  distort: {
    place(letters, { distortLean, distortSlant }) {
      const lean = Number(distortLean) || 0;
      const last = Math.max(1, letters.length - 1);
      const heights = letters.map((_, i) => {
        const along = lean >= 0 ? i / last : 1 - i / last;
        return Math.max(0.05, 1 - (Math.abs(lean) / 100) * along);
      });
      return inRow(letters, ({ fontSize }, i) => -fontSize * heights[i]).map((place, i) => ({
        ...place,
        scaleY: heights[i],
        skewX: Number(distortSlant) || 0,
      }));
    },
  },

  smallToLarge: {
    fontSize: (i, n, small, large) => small + (i * (large - small)) / n,
    place: (letters) => inRow(letters, ({ fontSize }, i) => i - fontSize),
  },

  largeToSmallTop: {
    fontSize: (i, n, small, large) => large + (i * (small - large)) / n,
    place: (letters) => inRow(letters, ({ fontSize }, i) => i / letters.length - fontSize),
  },

  largeToSmallBottom: {
    fontSize: (i, n, small, large) => large + (i * (small - large)) / n,
    place: (letters) => inRow(letters, ({ fontSize }, i) => -i - fontSize),
  },

  /** Growing to the middle letter, and shrinking after it. */
  bulge: {
    fontSize(i, n, small, large) {
      const middle = Math.ceil(n / 2);
      const step = (large - small) / Math.max(1, n - middle);
      return i < middle ? small + i * step : large - (i - middle + 1) * step;
    },
    place: (letters) => inRow(letters, ({ height }) => -height / 2),
  },

  STRAIGHT: { place: (letters) => inRow(letters, () => 0) },
};

/** The place `along` the way of a text of that `length`, which its alignment centres on the top or on a side. */
function onCircle({ radius, reverse, textAlign }: Curve, length: number, along: number): Pick<Place, "left" | "top" | "angle"> {
  const r = Number(radius) || 1;
  const side = { left: -Math.PI / 2, right: Math.PI / 2 }[textAlign] ?? 0;
  const way = reverse ? -1 : 1;
  const angle = way * (side - length / 2 / r + along / r);
  return { left: way * r * Math.sin(angle), top: -way * r * Math.cos(angle), angle: (angle * 180) / Math.PI };
}

/** How much of the circle a letter takes. A word is so wide that it needs more on its inner side. */
function roomOf({ isWord, width, height }: Letter, { radius, reverse }: Curve): number {
  if (!isWord) return width;
  const r = Number(radius) || 1;
  return 2 * r * Math.atan(width / 2 / Math.max(1, reverse ? r : r - height));
}

/** Puts a word's middle where a letter's corner would stand. */
function byMiddle({ width }: Letter, { left, top, angle }: Pick<Place, "left" | "top" | "angle">): Partial<Place> {
  const turn = (angle * Math.PI) / 180;
  return { left: left - (width / 2) * Math.cos(turn), top: top - (width / 2) * Math.sin(turn), angle };
}

function inRow(letters: Letter[], topOf: (letter: Letter, i: number) => number): Partial<Place>[] {
  let left = 0;
  return letters.map((letter, i) => {
    const place = { left, top: topOf(letter, i) };
    left += letter.width;
    return place;
  });
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);

const whole = (value: number) => Math.trunc(Number(value)) || 0;
