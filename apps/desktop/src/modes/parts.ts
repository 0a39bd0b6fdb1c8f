/** What several unattended runs need. */
import { mkdirSync } from "node:fs";
import { join, resolve } from "node:path";
import type { DesignRow } from "@wenucraft/vault";
import type { App } from "../app";
import { valueOf } from "../arguments";
import { benchOut } from "../page-driver/bench-out";

/** The newest design whose name contains the option's text, in any case. */
export function designNamed(app: App, flag: string): DesignRow | undefined {
  const part = (valueOf(app.launch.args, flag) ?? "").toLowerCase();
  return app.vault.list({ limit: 200 }).find(({ name }) => name.toLowerCase().includes(part));
}

/** Where pictures of the app go. */
export function pressFolder(app: App, flag: string): string {
  const folder = resolve(valueOf(app.launch.args, flag) || join(benchOut(app), "press"));
  mkdirSync(folder, { recursive: true });
  return folder;
}
