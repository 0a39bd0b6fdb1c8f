import { GUIDES_BASE, SUPPORT_EMAIL } from "@wenucraft/bridge";
import { afterEach, expect, test, vi } from "vitest";
import type { App } from "./app";
import { openLink } from "./links";

afterEach(() => void vi.restoreAllMocks());

const UPDATES = "https://updates.example/app";

test.each([
  [`${GUIDES_BASE}/printing?page=2#trim`, true],
  [`mailto:${SUPPORT_EMAIL}?subject=Help`, true],
  [`${UPDATES}/wenucraft.dmg`, true],
  [`${GUIDES_BASE}-of-others`, false],
  [`${GUIDES_BASE}/../shop`, false],
  [`mailto:${SUPPORT_EMAIL}.example.org`, false],
  ["https://example.org/", false],
  ["file:///etc/passwd", false],
  ["no address", false],
])("%s is opened: %s", async (url, opens) => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const openAddress = vi.fn();
  await openLink({ description: { wenuUpdates: { url: `${UPDATES}/` } }, shell: { desktop: { openAddress } } } as unknown as App, url);
  expect(openAddress.mock.calls).toEqual(opens ? [[url]] : []);
});

test("a missing program is told of, with the address", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const messageBox = vi.fn();
  const desktop = { openAddress: () => Promise.reject(new Error("no program")) };
  await openLink({ description: {}, mainWindow: { messageBox }, shell: { desktop } } as unknown as App, `mailto:${SUPPORT_EMAIL}?subject=Help`);
  expect(messageBox).toHaveBeenCalledWith(expect.objectContaining({ detail: expect.stringContaining(SUPPORT_EMAIL) }));
});
