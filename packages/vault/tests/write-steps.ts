import fs from "node:fs";
import { syncBuiltinESMExports } from "node:module";

type Change = (...args: never[]) => unknown;

/** Every call that changes the disk, from now on until the returned function is called, is announced before and after it. */
export function watchWrites(onStep: (step: number, moment: "before" | "after", name: string) => void): () => void {
  const names = ["mkdirSync", "writeFileSync", "renameSync", "rmSync", "rmdirSync"] as const;
  const originals = names.map((name) => [name, fs[name] as Change] as const);
  let step = 0;
  const replace = (name: string, change: Change): void => {
    (fs as unknown as Record<string, Change>)[name] = change;
  };
  for (const [name, original] of originals) {
    replace(name, (...args) => {
      step += 1;
      const current = step;
      onStep(current, "before", name);
      const answer = original(...args);
      onStep(current, "after", name);
      return answer;
    });
  }
  syncBuiltinESMExports();
  return () => {
    for (const [name, original] of originals) replace(name, original);
    syncBuiltinESMExports();
  };
}
