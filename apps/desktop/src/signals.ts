const SIGNALS = ["SIGINT", "SIGTERM", "SIGHUP"] as const;

/** The system or a terminal asks the app to end: the person has their say first, unless it insists. Answers a function that undoes it. */
export function onSignal(first: () => unknown, again: () => unknown): () => void {
  let asked = false;
  const hear = () => {
    void (asked ? again() : first());
    asked = true;
  };
  for (const signal of SIGNALS) process.on(signal, hear);
  return () => SIGNALS.forEach((signal) => process.off(signal, hear));
}
