import { join } from "node:path";
import { systemPaths } from "@wenucraft/desktop-shell";
import type { App } from "./app";
import type { Mode } from "./arguments";
import { perf } from "./modes/perf";
import { press } from "./modes/press";
import { probe } from "./modes/probe";
import { sheet } from "./modes/sheet";
import { smoke } from "./modes/smoke";
import { selfTest } from "./selftest/self-test";

/** Drives the app without a person and ends it. */
type Run = (app: App) => Promise<void>;

/** The unattended runs, by their flags. */
const UNATTENDED: Record<Mode | "selftest", Run> = { smoke, perf, probe, sheet, press, selftest: selfTest };

/** Starts the run that the flags ask for; nothing happens without one. */
export async function runUnattended(app: App): Promise<void> {
  const flag = app.launch.mode ?? (app.launch.selfTest ? "selftest" : null);
  if (!flag) return;
  if (flag === "selftest") {
    app.seams.forcedUnsavedChoice = "discard";
    app.seams.forcedRecoverChoice = "discard";
    app.seams.forcedExportDir = join(systemPaths().home, "Downloads", "Wenucraft");
    await app.mainWindow?.setBackgroundThrottling(false);
  }
  try {
    await UNATTENDED[flag](app);
  } catch (error) {
    // Nobody is there to close the window.
    console.error(error);
    await app.end(1);
  }
}
