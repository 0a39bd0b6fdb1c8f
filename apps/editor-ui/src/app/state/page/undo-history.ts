import { computed, signal } from "@angular/core";

const MAX_STEPS = 40;
/** Characters of snapshot text in all the steps that undo can take back. */
export const MAX_CHARACTERS = 48 * 1024 * 1024;

interface Step {
  /** The whole page as this step left it. */
  readonly page: string;
  /** Typed into a text that is open still: such steps fall together once it is left. */
  readonly typed: boolean;
}

interface Steps {
  /** Oldest first; the first one is the page as it was loaded. */
  readonly list: readonly Step[];
  readonly at: number;
}

export interface SnapshotPage {
  read(): string;
  /** Brings the page to a snapshot; when it rejects, the canvas may hold anything. */
  show(snapshot: string): Promise<void>;
}

/** Undo and redo for one page, as snapshots of the whole of it. */
export function createUndoHistory(page: SnapshotPage) {
  const steps = signal<Steps>({ list: [], at: -1 });
  const current = () => steps().list[steps().at];
  /** The step that the canvas shows: another than the current one while that loads. */
  let shown: Step | undefined;
  let loading: Promise<void> | null = null;

  function put(list: readonly Step[], at: number): void {
    shown = list[at];
    steps.set({ list, at });
  }

  /** What can't be stored doesn't stay on the page: no save would work again. */
  function read(): string {
    try {
      return page.read();
    } catch (error) {
      load().catch(() => {});
      throw error;
    }
  }

  /** Makes a step of what has changed since the last one, if anything has. */
  function record(typed = false): void {
    const { list, at } = steps();
    const now = read();
    if (list[at] && isSamePage(now, list[at].page)) return;
    const kept = withinLimits([...list.slice(0, at + 1), { page: now, typed }]);
    put(kept, kept.length - 1);
  }

  /** The text that was open is left: what was typed into it is one step, but for the state in which it is left. */
  function joinTyped(): void {
    const { list, at } = steps();
    if (loading || !list.some(({ typed }) => typed)) return;
    const joined: Step[] = [];
    let place = at;
    for (const [index, step] of list.entries()) {
      const before = joined.at(-1);
      const isPassed = index !== at && isBetween(list, index);
      const isNothing = step.typed && before !== undefined && isSamePage(step.page, before.page);
      if (!isPassed && !isNothing) joined.push({ page: step.page, typed: false });
      if (index === at) place = joined.length - 1;
    }
    put(joined, place);
  }

  const canGo = (by: number) => steps().list[steps().at + by] !== undefined;

  /** Steps taken while a snapshot loads are followed by one more load, of where they lead. */
  function go(by: -1 | 1): Promise<void> {
    if (!canGo(by)) return settled();
    steps.update(({ list, at }) => ({ list, at: at + by }));
    return load();
  }

  /** The page as the last step left it, which it may be still. */
  const showAgain = (): Promise<void> => (page.read() === current()?.page ? settled() : load());

  function load(): Promise<void> {
    loading ??= catchUp().finally(() => (loading = null));
    return loading;
  }

  async function catchUp(): Promise<void> {
    do {
      const wanted = current()!;
      try {
        await page.show(wanted.page);
      } catch (error) {
        const before = shown!;
        steps.update(({ list }) => ({ list, at: list.indexOf(before) }));
        await page.show(before.page);
        throw error;
      }
      shown = wanted;
    } while (shown !== current());
  }

  const settled = () => loading ?? Promise.resolve();

  return {
    canUndo: computed(() => canGo(-1)),
    canRedo: computed(() => canGo(1)),
    /** A page was loaded; null when it is left. */
    begin: (first: string | null): void => put(first === null ? [] : [{ page: first, typed: false }], first === null ? -1 : 0),
    record,
    joinTyped,
    undo: () => go(-1),
    redo: () => go(1),
    showAgain,
    /** Settles with the load that is under way. */
    settled,
    /** The page as the canvas last held it whole. */
    lastWhole: () => shown?.page ?? null,
  };
}

const isBetween = (list: readonly Step[], index: number) => list[index]!.typed && Boolean(list[index + 1]?.typed);

function withinLimits(list: Step[]): Step[] {
  let characters = list.reduce((sum, { page }) => sum + page.length, 0) - list.at(-1)!.page.length;
  // What will fall together takes no other step's place, and goes first where pages are large.
  const hasTooMany = () => list.filter((_step, index) => !isBetween(list, index)).length - 1 > MAX_STEPS;
  while (characters > MAX_CHARACTERS || hasTooMany()) {
    const between = characters > MAX_CHARACTERS ? list.findIndex((_step, index) => isBetween(list, index)) : -1;
    characters -= list.splice(Math.max(between, 0), 1)[0]!.page.length;
  }
  return list;
}

/** An element that is merely selected may get handles, which is no change that anybody made. */
const isSamePage = (a: string, b: string) => a === b || withoutHandles(a) === withoutHandles(b);
const withoutHandles = (page: string) => page.replace(/"_controlsVisibility":\{[^}]*\},?/g, "");
