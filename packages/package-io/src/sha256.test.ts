/*
 * Checks both hash functions on a window into a larger buffer.
 */
import { expect, test } from "vitest";
import { sha256Hex, sha256HexSync } from "./sha256";

test("the digest covers exactly the bytes given, whatever buffer they lie in", async () => {
  // The window covers "abc" alone; hashing the memory behind it would take in the x's too and give
  // another digest.
  const abc = new Uint8Array(Buffer.from("xxabcxx")).subarray(2, 5);
  const published = "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad";
  expect(await sha256Hex(abc)).toBe(published);
  expect(sha256HexSync(abc)).toBe(published);
});
