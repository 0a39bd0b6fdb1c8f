export { Canvas, type CanvasData, type EngineConfig, type PageSize } from "./page/canvas";
export { CanvasHelper, type PageContent } from "./page/canvas-helper";
export { Fonts } from "./page/fonts";
export { registerHooks } from "./page/install";
export { ImageStroke } from "./lib/image-stroke/image-stroke";
export { pictureEffects, type PictureEffects } from "./lib/picture-effects/picture-effects";
export { sizeSvg, type SizedSvg } from "./lib/svg-intrinsic-size/size-svg";
export { svgText } from "./lib/svg-intrinsic-size/svg-text";
export { fade } from "./objects/fade";
export { MathCanvas } from "./objects/math-canvas";
export { ELEMENT_FIELDS } from "./objects/to-object";
export { getControlIconBase, setControlIconBase, SELECTION_BORDER } from "./util/control-icons";
export { DeviceDetect } from "./util/device-detect";
export { mongoObjectId } from "./util/element-id";
export { isPicture, isSvgUrl, isText, TEXT_TYPES } from "./util/kinds";
export { shadowOffset } from "./util/shadow-offset";
export { canvasOf, MAX_SIDE, strokeOutward } from "./util/surface";
/** The canvas object model, whose classes carry the engine's extensions once its hooks are registered. */
export * as model from "./model";
