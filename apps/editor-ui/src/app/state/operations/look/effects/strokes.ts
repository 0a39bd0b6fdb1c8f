import { fade, isText, keepMiddle, model, strokeOutward } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../../../editing/editing";
import { numberOf, writeZun } from "../../../editing/element-styles";
import { layerList } from "./layer-list";
import { canHaveStroke, isOutlinedAsPicture, outlineScale, readEffects, type StrokeLayer, type StrokeSummary } from "./summary";

/** Of a stroke that is switched on without one. */
const LEAST_WIDTH = 2;
/** By which a new stroke shows around the widest one. */
const STEP = 4;

export const strokes = (editing: Editing) => {
  const target = () => {
    const object = editing.active();
    return object && canHaveStroke(object) ? object : null;
  };

  /** `keepsPaint`: the first stroke is the same as before, with the picture that may paint it. */
  function write(object: PageObject, list: StrokeLayer[], commit: boolean, keepsPaint: boolean): void {
    editing.change([object], () => writeStrokes(object, list, keepsPaint), commit);
  }

  return {
    setStroke(patch: Partial<Pick<StrokeSummary, "on" | "width" | "color">>, commit = true): void {
      const object = target();
      if (object) editing.change([object], () => writeStroke(object, patch), commit);
    },

    setStrokeAt(index: number, patch: Partial<StrokeLayer>, commit = true): void {
      const object = target();
      if (object) write(object, layerList(readEffects(object).strokes).with(index, patch), commit, index > 0 || patch.color === undefined);
    },

    addStroke(): void {
      const object = target();
      if (!object) return;
      const { strokes } = readEffects(object);
      const widest = Math.max(0, ...strokes.map(({ width }) => width));
      const added = { color: strokes.length === 0 ? "#000000" : "#ffffff", width: widest ? widest + STEP : LEAST_WIDTH, opacity: 1, enabled: true };
      write(object, [...strokes, added], true, strokes.length > 0);
    },

    removeStroke(index: number): void {
      const object = target();
      if (object) write(object, layerList(readEffects(object).strokes).without(index), true, index > 0);
    },

    moveStroke(index: number, by: number): void {
      const object = target();
      const moved = object && layerList(readEffects(object).strokes).moved(index, by);
      if (moved) write(object, moved, true, Math.min(index, index + by) > 0);
    },

    /** Paints the first stroke with a picture, repeated, or with its colour again. */
    async setStrokePattern(url?: string | null): Promise<void> {
      const object = target();
      if (!object) return;
      if (url) await editing.landing(paintWith(object, url));
      else editing.change([object], () => writeStroke(object, { color: readEffects(object).stroke!.color }));
    },
  };

  async function paintWith(chosen: PageObject, url: string): Promise<void> {
    const picture = await model.util.loadImage(url, { crossOrigin: "anonymous" }).catch(() => null);
    // Undone meanwhile, the page holds another object for the same element.
    const object = editing.canvas()?.getObjects().includes(chosen) ? chosen : chosen.id ? editing.find(chosen.id) : null;
    if (!picture?.width || !object) return;
    editing.change([object], () => {
      const width = numberOf(object.zunStyles?.strokeValue) || object.strokeWidth || 4;
      writeStroke(object, { on: true, width }, new model.Pattern({ source: picture, repeat: "repeat", crossOrigin: "anonymous" }));
    });
  }
};

export function writeStrokes(object: PageObject, list: StrokeLayer[], keepsPaint = false): void {
  const [first, ...further] = list;
  const scale = outlineScale(object);
  writeZun(object, { strokeLayers: further.map((layer) => ({ ...layer, width: layer.width / scale })), strokeOpacity: first?.opacity ?? 1 });
  if (!first) return writeStroke(object, { on: false });
  const { color, width, enabled: on } = first;
  writeZun(object, { strokeColor: color, strokeValue: width / scale });
  writeStroke(object, on ? { on, width, ...(!keepsPaint && { color }) } : { on });
}

/** The element's own stroke. Its middle stays where it is, however wide the stroke grows. */
function writeStroke(object: PageObject, patch: Partial<StrokeSummary>, paint?: model.Pattern): void {
  const { on, width: asked, color, pattern } = { ...readEffects(object).stroke!, ...patch };
  const width = patch.on && !asked ? LEAST_WIDTH : asked;
  const own = width / outlineScale(object);
  writeZun(object, { strokeChecked: on, strokeValue: own, strokeColor: color });
  const kept = pattern && patch.color === undefined ? (object.stroke as model.Pattern) : undefined;
  const looks = isOutlinedAsPicture(object)
    ? // The outline is drawn from the settings alone, scaled with the picture; the box makes room for it.
      { stroke: null, strokeWidth: on ? 2 * strokeOutward(own) : 0, strokeUniform: false, paintFirst: "fill" as const }
    : on
      ? { stroke: paint ?? kept ?? fade(color, numberOf(object.zunStyles?.strokeOpacity)), strokeWidth: width, paintFirst: "stroke" as const, strokeLineJoin: isText(object) ? ("round" as const) : ("miter" as const) }
      : { stroke: null, strokeWidth: 0, paintFirst: "fill" as const, strokeLineJoin: "miter" as const };
  keepMiddle(object, () => object.set({ ...looks, dirty: true }));
  object.canvas?.fire("zun_after_object_update_stroke" as never, {} as never);
}
