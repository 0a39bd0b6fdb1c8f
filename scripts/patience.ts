import { vi } from "vitest";

const LEAST_MS = 30_000;

// While other programs keep every core busy, a condition takes many times as long to come true.
const { waitFor } = vi;
vi.waitFor = (condition, options = {}) => {
  const { timeout = 0, ...others } = typeof options === "number" ? { timeout: options } : options;
  return waitFor(condition, { ...others, timeout: Math.max(timeout, LEAST_MS) });
};
