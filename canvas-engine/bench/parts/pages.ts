/** Pages of records for the measurements. Every record says all that the two sides would else take from their defaults. */
type Record = { type: string; [key: string]: unknown };

/**
 * Everything follows from the index, so two calls give equal pages: index 150 gets left 5550 % 900
 * = 150, top 7950 % 700 = 250 and angle 1050 % 90 = 60. `more` is spread last and so wins over
 * these values.
 */
const base = (index: number, more: object): Record => ({
  type: "rect",
  originX: "left",
  originY: "top",
  left: (index * 37) % 900,
  top: (index * 53) % 700,
  width: 80,
  height: 50,
  scaleX: 1,
  scaleY: 1,
  angle: (index * 7) % 90,
  strokeWidth: 0,
  strokeUniform: false,
  fill: `hsl(${(index * 47) % 360}, 60%, 55%)`,
  id: `object-${index}`,
  zunElementType: "shape",
  zunName: `Object ${index}`,
  zunStyles: {},
  selectable: true,
  evented: true,
  ...more,
});

/**
 * A data URL spares the measurements a network request. The SVG has to be encoded, because the
 * bare # of its colour would start a URL fragment.
 */
const picture = (() => {
  const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="80" height="50"><rect width="80" height="50" fill="#c60"/></svg>';
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
})();

const kinds = [
  (index: number) => base(index, {}),
  (index: number) => base(index, { type: "textbox", text: "Hello there", fontSize: 18, fontFamily: "sans-serif", styles: {}, zunElementType: "text" }),
  (index: number) => base(index, { type: "image", src: picture, filters: [], zunElementType: "image" }),
  (index: number) => base(index, { type: "group", objects: [base(0, { left: -40, top: -25 }), base(1, { type: "ellipse", rx: 20, ry: 20, left: -20, top: -20 })] }),
];

/**
 * Kinds take turns by index, so the object at 150 is 150 % 4 = 2, a picture.
 */
export const mixed = (count: number): Record[] => Array.from({ length: count }, (_, index) => kinds[index % kinds.length](index));

export const shadowed = (count: number): Record[] =>
  Array.from({ length: count }, (_, index) => base(index, { shadow: { color: "rgba(0,0,0,0.5)", blur: 15, offsetX: 5, offsetY: 5 } }));
