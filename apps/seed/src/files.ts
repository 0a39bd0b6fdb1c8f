/** The files that a design brings along, each once under its hash. */
import { createHash } from "node:crypto";

export class Files {
  readonly assets = new Map<string, Uint8Array>();

  image(bytes: Uint8Array, extension: string): string {
    const ref = `assets/images/${createHash("sha256").update(bytes).digest("hex")}.${extension}`;
    this.assets.set(ref, bytes);
    return ref;
  }
}
