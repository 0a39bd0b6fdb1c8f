export { claimInstance } from "./instance";
export { systemPaths } from "./platform/paths";
export { createShell } from "./shell";
export { temporaryFolder } from "./temporary-folder";
export type * from "./types";
