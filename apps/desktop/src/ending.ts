/** Closes what a start has opened, the last first, however the run ends. */
export function ending(exit: (code: number) => void) {
  const steps: (() => unknown)[] = [];
  let ended: Promise<void> | null = null;
  return {
    atEnd: (step: () => unknown) => void steps.push(step),
    end: (code: number): Promise<void> =>
      (ended ??= (async () => {
        for (const step of steps.reverse()) {
          try {
            await step();
          } catch (error) {
            console.error(error);
          }
        }
        exit(code);
      })()),
  };
}
