import type { App } from "../app";
import type { Seams } from "../seams";

/** Answers the app's questions in a person's place while `work` runs; the answers from before are then back. */
export async function answering<T>({ seams }: App, answers: Partial<Seams>, work: () => Promise<T>): Promise<T> {
  const before = { ...seams };
  Object.assign(seams, answers);
  try {
    return await work();
  } finally {
    for (const name of Object.keys(answers)) Object.assign(seams, { [name]: before[name as keyof Seams] });
  }
}
