/** An error that is a sentence for the person: its message says it all. */
export class Told extends Error {}

/** For work whose errors are such sentences already. */
export function told(error: Error): never {
  throw new Told(error.message);
}
