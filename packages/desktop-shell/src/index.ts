export { claimInstance } from "./instance";
export { systemPaths } from "./platform/paths";
export { createShell } from "./shell";
export type * from "./types";
