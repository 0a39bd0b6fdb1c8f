/** The border of a selected element's frame. */
export const SELECTION_BORDER = "#69b814";
/** What lies under the rubber band and under selected letters. */
export const SELECTION_TINT = "rgb(105 184 20 / .28)";

let controlIconBase = "";

/** Sets the folder of the icons that the selection's handles draw; hosts do it before they draw a design. */
export function setControlIconBase(base?: string): void {
  controlIconBase = (base ?? "").replace(/\/+$/, "");
}

export const getControlIconBase = (): string => controlIconBase;
