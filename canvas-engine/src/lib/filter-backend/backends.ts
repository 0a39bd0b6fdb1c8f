import { Canvas2dFilterBackend, config, type getFilterBackend, WebGLFilterBackend } from "../../model";

type Backend = ReturnType<typeof getFilterBackend>;

const SMALLEST = 256;

const bySide = new Map<number, WebGLFilterBackend>();
let withoutUnit: Canvas2dFilterBackend | undefined;

/** What filters a picture whose larger side is this long. */
export function backendFor(side: number, usual: Backend): Backend {
  // The graphics unit would cut it off.
  if (side > config.textureSize) return (withoutUnit ??= new Canvas2dFilterBackend());
  if (!(usual instanceof WebGLFilterBackend)) return usual;
  // The unit's whole surface is copied for each picture: on one that fits, a clip's frames take a fraction of the time.
  const fitting = Math.max(SMALLEST, 2 ** Math.ceil(Math.log2(side)));
  if (fitting >= usual.tileSize) return usual;
  const known = bySide.get(fitting) ?? new WebGLFilterBackend({ tileSize: fitting });
  bySide.set(fitting, known);
  return known;
}
