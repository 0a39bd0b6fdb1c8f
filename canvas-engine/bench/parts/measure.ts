/** One promised figure: how many times as long something takes as what it is compared with, or a number of something. */
export interface Figure {
  name: string;
  ratio: number;
  limit: number;
  /** What is counted, where it is no ratio. */
  unit?: string;
}

/** Times two pieces of work in turn, so that whatever else the machine does slows both, and compares their medians. `before` isn't counted. */
export async function compare(work: () => unknown, reference: () => unknown, rounds = 25, before: () => unknown = () => {}): Promise<number> {
  const times = { work: [] as number[], reference: [] as number[] };
  const time = async (piece: () => unknown) => {
    const start = performance.now();
    await piece();
    return performance.now() - start;
  };
  await work();
  await reference();
  for (let round = 0; round < rounds; round += 1) {
    await before();
    times.work.push(await time(work));
    times.reference.push(await time(reference));
  }
  return median(times.work) / median(times.reference);
}

export const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)];
