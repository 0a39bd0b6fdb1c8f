/** What the editor page may ask of the main process, and what it is told: the page's global `wenu`. */
export * from "./addresses";
export * from "./bridge";
export * from "./channels";
export * from "./designs";
export * from "./exports";
export * from "./media";
export * from "./menu";
export * from "./packages";
export * from "./recovery";
export * from "./updates";
