/** Designs that move. Loaded when one is to be played: nothing that starts the app needs it. */
export { CanvasMedia } from "./canvas-media";
export { type Clip, type OpenClip, placeInClip } from "./clips";
export { play } from "./play";
export type { TimelineData } from "./timeline-data";
