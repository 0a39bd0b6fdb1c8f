import { expect, test } from "vitest";
import { storageSummary } from "./storage-summary";

test("sizes are told in megabytes", () => {
  const mib = 1024 * 1024;
  expect(storageSummary({ files: 4, bytes: 4 * mib, uses: 5, saved: 1.25 * mib })).toBe("4 file(s) · 4.0MB on disk · 5 reference(s) · 1.3MB saved by sharing");
});
