import { fade, model, shadowOffset } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../../../editing/editing";
import { numberOf, writeZun } from "../../../editing/element-styles";
import { layerList } from "./layer-list";
import { readEffects, type ShadowLayer, type ShadowSummary } from "./summary";

export const shadows = (editing: Editing) => {
  function change(work: (object: PageObject, list: ShadowLayer[]) => ShadowLayer[] | null, commit: boolean): void {
    const object = editing.active();
    const list = object && work(object, readEffects(object).shadows);
    if (list) editing.change([object], () => writeShadows(object, list), commit);
  }

  return {
    setShadow(patch: Partial<ShadowSummary>, commit = true): void {
      const object = editing.active();
      if (object) editing.change([object], () => writeShadow(object, patch), commit);
    },

    setShadowAt: (index: number, patch: Partial<ShadowLayer>, commit = true): void => change((_object, list) => layerList(list).with(index, patch), commit),

    addShadow: (): void =>
      change((_object, list) => {
        const offset = 6 + 4 * list.length;
        return [...list, { color: "#000000", x: offset, y: offset, blur: 6, opacity: 1, enabled: true }];
      }, true),

    removeShadow: (index: number): void => change((_object, list) => layerList(list).without(index), true),

    moveShadow: (index: number, by: number): void => change((_object, list) => layerList(list).moved(index, by), true),
  };
};

export function writeShadows(object: PageObject, list: ShadowLayer[]): void {
  const [first, ...further] = list;
  writeZun(object, { shadowLayers: further.map((layer) => ({ ...layer })), shadowOpacity: first?.opacity ?? 1 });
  if (!first) return writeShadow(object, { on: false });
  const { x, y, color, blur, enabled: on } = first;
  // The element's own shadow is stored by whole degrees and pixels.
  const angle = Math.round((Math.atan2(y, x) * 180) / Math.PI);
  writeShadow(object, { on, color, blur, angle, distance: Math.round(Math.hypot(x, y)) });
}

function writeShadow(object: PageObject, patch: Partial<ShadowSummary>): void {
  const { on, color, angle, distance, blur } = { ...readEffects(object).shadow, ...patch };
  writeZun(object, { shadowChecked: on, shadowColor: color, shadowAngle: angle, shadowDistance: distance, shadowBlur: blur });
  const { x: offsetX, y: offsetY } = shadowOffset({ angle, distance });
  object.set({ shadow: on ? new model.Shadow({ color: fade(color, numberOf(object.zunStyles?.shadowOpacity)), blur, offsetX, offsetY }) : null, dirty: true });
}
