import "./util/animation-frame";

export { Canvas, type CanvasData, type EngineConfig, type LibraryItem } from "./page/canvas";
export type { PageSize } from "./page/part-in-sight";
export { registerHooks } from "./page/install";
export { CanvasHelper, type PageContent } from "./loading/canvas-helper";
export { Fonts } from "./loading/fonts";

export { AlignToPageCommand, type AlignType } from "./commands/align-to-page-command";
export { ContextMenu } from "./other-hosts/context-menu";
export { OrderCommand, type OrderType } from "./commands/order-command";
export { tellLeader } from "./editing/flow-copies";
export { FormatText } from "./editing/format-text";
export { uncoversPage } from "./editing/guide-lines";
export { inForcedCase } from "./editing/typed-text";
export { readAsLeft } from "./editing/text-edit";
export { CanvasService } from "./elements/canvas-service";
export { CanvasThumb } from "./elements/canvas-thumb";
export { type ElementKind, ElementManager } from "./elements/element-manager";
export type { ElementOptions } from "./elements/element2";
export { NEW_TEXT } from "./elements/text-box";

export { type Area, blendsAlone, drawAlone, LARGE_SURFACES } from "./canvas/draw-alone";
export { type StylePass, stylePasses } from "./canvas/layered-style";
export { reachOf } from "./canvas/reach";
export { layersOf } from "./canvas/style-layers";
export { CurvedText } from "./lib/curved-text/curved-text";
export { filterAsShown } from "./lib/filter-backend/as-shown";
export { pictureScale, withDots } from "./lib/filter-backend/picture-scale";
export { ImageStroke } from "./lib/image-stroke/image-stroke";
export { sourceSize } from "./lib/picture-window/picture-window";
export { isPattern, proportionOf } from "./lib/patterns/pattern";
export { effectsOf, type PictureEffects, pictureEffects } from "./lib/picture-effects/picture-effects";
export { copyOfText } from "./lib/text-forms/conversions";
export { keepMiddle, keepPlace, seenPartsOf } from "./lib/text-forms/middle";
export type { TextPathOption } from "./lib/text-forms/path-data";
export { sizeSvg } from "./lib/svg-intrinsic-size/size-svg";
export { svgText } from "./lib/svg-intrinsic-size/svg-text";
export { EffectFactory } from "./motion/page-effects";
export { readTiming } from "./motion/timing";
export { caretEnds } from "./objects/caret";
export { changedLetters, placesInOtherCase } from "./objects/changed-letters";
export { fade } from "./objects/fade";
export { growAsNeeded, startingSide } from "./objects/grown-box";
export { type LetterPlace, letterPlaces } from "./objects/letter-styles";
export { MathCanvas } from "./objects/math-canvas";
export { renewTwins } from "./objects/new-ids";
export { tidyPastedText } from "./objects/pasted-text";
export { rewriteText, tellKeyboard } from "./objects/rewrite-text";
export { ELEMENT_FIELDS } from "./objects/to-object";
export { isMaskedBy, maskAmong, seenBox } from "./objects/seen-box";
export { withMembers } from "./objects/with-members";

export { getControlIconBase, SELECTION_BORDER, setControlIconBase } from "./util/control-icons";
export { DeviceDetect } from "./util/device-detect";
export { mongoObjectId } from "./util/element-id";
export { jpegOf } from "./util/jpeg/jpeg";
export { timesEmptied } from "./util/kept-drawings";
export { isPicture, isSvgUrl, isText, TEXT_TYPES } from "./util/kinds";
export { paintedIn } from "./util/painted-in";
export { inQuietFrame } from "./util/quiet-frame";
export { directionsOf, inOrderOfSight, readsRightToLeft } from "./util/reading-order";
export { shadowOffset } from "./util/shadow-offset";
export { canvasOf, layPaperBeneath, MAX_SIDE, strokeOutward } from "./util/surface";
export { withProps } from "./util/with-props";

/** The canvas object model, whose classes carry the engine's extensions once its hooks are registered. */
export * as model from "./model";
export type { ElementFields, ElementRecord, ElementStyles } from "./model";
