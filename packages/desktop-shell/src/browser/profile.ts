import { existsSync, mkdirSync, readFileSync, readlinkSync, rmSync, writeFileSync } from "node:fs";
import { hostname } from "node:os";
import { join } from "node:path";

/** An application's window offers to store no passwords or addresses and to translate nothing. */
const PREFERENCES = {
  autofill: { profile_enabled: false, credit_card_enabled: false },
  credentials_enable_service: false,
  translate: { enabled: false },
};

export function prepareProfile(folder: string): void {
  removeForeignLock(join(folder, "SingletonLock"));
  const file = join(folder, "Default", "Preferences");
  if (existsSync(file)) return forgetZoom(file);
  mkdirSync(join(folder, "Default"), { recursive: true });
  writeFileSync(file, JSON.stringify(PREFERENCES));
}

/** Until a page is there to hold them back, Control and Plus zoom the window as a browser's, which keeps that for good. No key leads back. */
function forgetZoom(preferences: string): void {
  const stored = readFileSync(preferences, "utf8");
  const unzoomed = stored.replace(/"zoom_level":[^,}]+/g, '"zoom_level":0');
  if (unzoomed !== stored) writeFileSync(preferences, unzoomed);
}

/** What a killed browser left behind holds the next one up if the computer was renamed since: it seems to be another's. */
function removeForeignLock(lock: string): void {
  try {
    if (!readlinkSync(lock).startsWith(`${hostname()}-`)) rmSync(lock);
  } catch {
    // No browser was killed.
  }
}
