import type { Frame } from "./frame";

/** One area of checks: a file in `groups`, known by that file's name, with its checks listed on top. */
export interface Group {
  /** Each has to run, and no other can: none vanishes without anybody noticing. */
  checks: readonly string[];
  /** Brings the app, started on a fresh library, to where the group begins. */
  prepare?(frame: Frame): Promise<void>;
  run(frame: Frame): Promise<void>;
}

/** The frame of a group whose `check` takes these labels alone. */
export type FrameOf<Checks extends readonly string[]> = Frame<Checks[number]>;
