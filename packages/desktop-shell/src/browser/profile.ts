import { existsSync, mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";

/** An application's window offers to store no passwords or addresses and to translate nothing. */
const PREFERENCES = {
  autofill: { profile_enabled: false, credit_card_enabled: false },
  credentials_enable_service: false,
  translate: { enabled: false },
};

export function prepareProfile(folder: string): void {
  const file = join(folder, "Default", "Preferences");
  if (existsSync(file)) return;
  mkdirSync(join(folder, "Default"), { recursive: true });
  writeFileSync(file, JSON.stringify(PREFERENCES));
}
