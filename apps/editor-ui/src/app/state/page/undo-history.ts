import { computed, signal } from "@angular/core";

const MAX_STEPS = 40;
/** Characters of snapshot text in all the steps that undo can take back. */
export const MAX_CHARACTERS = 48 * 1024 * 1024;

interface Steps {
  /** Oldest first. */
  past: readonly string[];
  /** The page as of the last step. */
  current: string | null;
  /** The most recently undone last. */
  future: readonly string[];
}

interface SnapshotPage {
  read(): string;
  /** Brings the page to a snapshot; when it rejects, the canvas may hold anything. */
  show(snapshot: string): Promise<void>;
}

const NOTHING: Steps = { past: [], current: null, future: [] };

/** Undo and redo for one page, as snapshots of the whole of it. */
export function createUndoHistory(page: SnapshotPage) {
  const steps = signal(NOTHING);
  /** The steps that the canvas shows: behind `steps` while a snapshot loads. */
  let shown = NOTHING;
  let loading: Promise<void> | null = null;

  function begin(current: string | null): void {
    shown = { ...NOTHING, current };
    steps.set(shown);
  }

  /** Makes a step of what has changed since the last one, if anything has. */
  function record(): void {
    const { past, current } = steps();
    const now = page.read();
    if (now === current) return;
    shown = { past: current === null ? past : withinLimits([...past, current]), current: now, future: [] };
    steps.set(shown);
  }

  function undo(): Promise<void> {
    const { past, current, future } = steps();
    if (past.length === 0 || current === null) return settled();
    return goTo({ past: past.slice(0, -1), current: past.at(-1)!, future: [...future, current] });
  }

  function redo(): Promise<void> {
    const { past, current, future } = steps();
    if (future.length === 0 || current === null) return settled();
    return goTo({ past: [...past, current], current: future.at(-1)!, future: future.slice(0, -1) });
  }

  /** Whether the page went back by itself to where it was before the last step, as a text does letter by letter. That counts as undone. */
  function wentBack(): boolean {
    const { past, current, future } = steps();
    if (current === null || page.read() !== past.at(-1)) return false;
    shown = { past: past.slice(0, -1), current: past.at(-1)!, future: [...future, current] };
    steps.set(shown);
    return true;
  }

  /** The page as the last step left it, which it may be still. */
  function showAgain(): Promise<void> {
    const { current } = steps();
    return current === null || current === page.read() ? settled() : goTo({ ...steps() });
  }

  /** Steps taken while a snapshot loads are followed by one more load, of where they lead. */
  function goTo(wanted: Steps): Promise<void> {
    steps.set(wanted);
    loading ??= catchUp().finally(() => (loading = null));
    return loading;
  }

  async function catchUp(): Promise<void> {
    while (shown !== steps()) {
      const wanted = steps();
      try {
        await page.show(wanted.current!);
      } catch (error) {
        steps.set(shown);
        await page.show(shown.current!);
        throw error;
      }
      shown = wanted;
    }
  }

  const settled = () => loading ?? Promise.resolve();

  return {
    canUndo: computed(() => steps().past.length > 0),
    canRedo: computed(() => steps().future.length > 0),
    begin,
    record,
    undo,
    redo,
    showAgain,
    wentBack,
    /** Settles with the load that is under way. */
    settled,
    /** The page as the canvas last held it whole. */
    lastWhole: () => shown.current,
  };
}

function withinLimits(past: string[]): string[] {
  let characters = past.reduce((sum, snapshot) => sum + snapshot.length, 0);
  while (past.length > MAX_STEPS || characters > MAX_CHARACTERS) characters -= past.shift()!.length;
  return past;
}
