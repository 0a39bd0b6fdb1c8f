import { expect, test } from "vitest";
import { storageSummary } from "./storage-summary";

test("shared files count once on the disk", () => {
  const mib = 1024 * 1024;
  expect(storageSummary([{ bytes: mib, usedBy: 1 }, { bytes: mib, usedBy: 1 }, { bytes: 2 * mib, usedBy: 3 }, { bytes: 0, usedBy: 0 }])).toBe(
    "4 file(s) · 4.0MB on disk · 5 reference(s) · 4.0MB saved by sharing",
  );
});
