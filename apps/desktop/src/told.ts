/** An error that is a sentence for the person: its message says it all. */
export class Told extends Error {}
