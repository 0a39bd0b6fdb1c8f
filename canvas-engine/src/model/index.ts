/**
 * The canvas object model, and the only door to its library: everything else imports from here.
 *
 * What differs from the library's own documentation:
 * - objects stand by their top-left corner, and records keep the form of stored designs;
 * - a record that can't be revived becomes a `Placeholder`, so `reviveObject` never loses one;
 * - pictures load through `pictures.load`;
 * - a member's place in its group is `getRelativeCenterPoint()`: `getCenterPoint()` is the page's.
 */
import "./globals";
import "./defaults";
import "./kind-names";
import "./records";
import "./revive-kinds";
import "./canvas-events";
import "./drawn-gradient";
import "./first-drawing";
import "./line-gradient";
import "./mirrored-members";

export * from "fabric";
export { isOnBoard } from "./on-board";
export { Placeholder } from "./placeholder";
export { TextPath } from "./text-path";
export { BESIDE_LETTERS, type BesideLetters, hasBesideLetters } from "./beside-letters";
export { onBaseline } from "./path-baseline";
export { fillInFrame } from "./letter-gradient";
export { readingDirection } from "./reading-direction";
export { noTextStyles } from "./text-styles";
export { pictures } from "./pictures";
export { type Abortable, reviveObject, reviveObjects, reviveFields } from "./revive";
export { revivePicture } from "./revive-picture";
export type * from "./element-record";
