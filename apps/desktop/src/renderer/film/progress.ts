import type { VideoProgress } from "@wenucraft/bridge";

let untold: VideoProgress[] = [];
let isOver = false;
let wake = () => {};

export function tell(phase: VideoProgress["phase"], elapsed = 0, total = 0): void {
  isOver = false;
  untold.push({ phase, elapsed, total });
  wake();
}

export function tellEnd(): void {
  isOver = true;
  wake();
}

/** What was told since the last call, as soon as there is something; null once the film has ended, well or not. */
export async function filmProgress(): Promise<VideoProgress[] | null> {
  if (untold.length === 0 && !isOver) await new Promise<void>((resolve) => (wake = resolve));
  const told = untold;
  untold = [];
  return told.length > 0 ? told : null;
}
