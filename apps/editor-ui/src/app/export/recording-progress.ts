import type { VideoProgress } from "@wenucraft/bridge";

/** How far a recording has got, for its bar. */
export function recordingProgress({ phase, elapsed, total }: VideoProgress): { percent: number; text: string } {
  switch (phase) {
    case "preparing":
      return { percent: 3, text: "Getting the design ready…" };
    case "recording": {
      const percent = total ? Math.min(99, Math.round((elapsed / total) * 100)) : 10;
      const [played, length] = [Math.min(elapsed, total), total].map((seconds) => `${Math.round(seconds || 0)} s`);
      return { percent, text: `Recording the video — ${played} of ${length}. It plays through once, in real time.` };
    }
    case "encoding":
      return { percent: 99, text: "Finishing the video…" };
    default:
      return { percent: 100, text: "Saving the file…" };
  }
}
