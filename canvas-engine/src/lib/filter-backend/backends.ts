import { Canvas2dFilterBackend, config, type getFilterBackend, WebGLFilterBackend } from "../../model";

type Backend = ReturnType<typeof getFilterBackend>;

const SMALLEST = 256;

const bySide = new Map<number, WebGLFilterBackend>();
export const withoutUnit = new Canvas2dFilterBackend();

/** What filters a picture whose larger side is this long. */
export function backendFor(side: number, usual: Backend): Backend {
  // The graphics unit would cut it off.
  if (side > config.textureSize) return withoutUnit;
  if (!(usual instanceof WebGLFilterBackend)) return usual;
  // The unit's whole surface is copied for each picture: on one that fits, a clip's frames take a fraction of the time.
  const fitting = Math.min(usual.tileSize, Math.max(SMALLEST, 2 ** Math.ceil(Math.log2(side))));
  // None outlasts a restart of the graphics driver, and after several the browser gives no new ones.
  const known = [bySide.get(fitting), usual].find((backend) => backend?.tileSize === fitting && !backend.gl.isContextLost());
  if (known) return known;
  const made = new WebGLFilterBackend({ tileSize: fitting });
  if (!made.gl) return withoutUnit;
  bySide.set(fitting, made);
  return made;
}

/** Whether the graphics unit is gone: what it drew last is empty. The browser says so only later, but until then it answers nothing. */
export function isLost(backend: Backend): boolean {
  if (!(backend instanceof WebGLFilterBackend)) return false;
  const { gl } = backend;
  const question = gl.createShader(gl.VERTEX_SHADER);
  const isThere = gl.isShader(question);
  gl.deleteShader(question);
  return !isThere;
}
