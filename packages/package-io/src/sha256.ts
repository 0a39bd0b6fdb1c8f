import { createHash, webcrypto } from "node:crypto";

/** The SHA-256 of exactly these bytes as 64 lower-case hexadecimal digits; worked out beside the main thread. */
export async function sha256Hex(bytes: Uint8Array): Promise<string> {
  return Buffer.from(await webcrypto.subtle.digest("SHA-256", bytes)).toString("hex");
}

/** The same, at once. */
export function sha256HexSync(bytes: Uint8Array): string {
  return createHash("sha256").update(bytes).digest("hex");
}
