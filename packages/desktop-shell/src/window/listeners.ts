/** Those who want to hear of something; adding one answers the way to take it back. */
export class Listeners<Args extends unknown[]> {
  private readonly entries = new Set<{ listener: (...args: Args) => void }>();

  readonly add = (listener: (...args: Args) => void): (() => void) => {
    const entry = { listener };
    this.entries.add(entry);
    return () => void this.entries.delete(entry);
  };

  call(...args: Args): void {
    for (const { listener } of [...this.entries]) listener(...args);
  }
}
