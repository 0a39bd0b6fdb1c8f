import { timesEmptied } from "@wenucraft/canvas-engine";

/** A graphics driver that restarted so often in one film does so in the next try, too. */
const MOST_TRIES = 5;

/** Makes a film anew if a graphics driver has restarted meanwhile, as when a computer wakes up: seconds of it would be black. */
export async function inOnePiece<T>(make: (isBroken: () => boolean) => Promise<T>): Promise<T> {
  for (let tries = 0; tries < MOST_TRIES; tries += 1) {
    const before = timesEmptied();
    const isBroken = () => timesEmptied() !== before;
    const made = await make(isBroken);
    if (!isBroken()) return made;
    console.warn("the graphics driver has restarted, filming anew");
  }
  throw new Error("The graphics driver keeps restarting. Restart the computer, then try again.");
}
