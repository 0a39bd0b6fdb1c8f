import type { EventChannel, EventPayload } from "@wenucraft/bridge";
import type { Shell, ShellWindow } from "@wenucraft/desktop-shell";
import type { Vault } from "@wenucraft/vault";
import type { LaunchOptions } from "./arguments";
import type { Exporters } from "./exports";
import type { AppDescription, Places } from "./places";
import type { CameIn } from "./recovery/came-in";
import type { Seams } from "./seams";

/** What the parts of the main process share: one for the whole run, used on its one event loop only. */
export interface App {
  readonly places: Places;
  readonly description: AppDescription;
  readonly launch: LaunchOptions;
  readonly shell: Shell;
  readonly vault: Vault;
  readonly exporters: Exporters;
  readonly seams: Seams;
  /** Null before the window is made and once it has closed. */
  mainWindow: ShellWindow | null;
  /** Web requests of pages that were refused. */
  readonly blockedRequests: number;
  /** The editor page holds unsaved work. */
  editorDirty: boolean;
  /** The editor page has agreed that the window may close. */
  allowClose: boolean;
  /** The folder that the person saved to last in this run. */
  lastExportDir: string | null;
  /** Where files were taken in from last. */
  lastOpenDir: string | null;
  /** Designs that wait for their cover; they are drawn one after another. */
  readonly covers: { waiting: Set<string>; isDrawing: boolean };
  readonly cameIn: CameIn;
  /** Start again once this run has ended: an update was installed. */
  restart: boolean;
  /** Closes everything and ends the process; asks nothing. */
  end(code: number): Promise<void>;
}

/** Events reach the main window's page only; without a listener there they are lost. */
export function sendToPage<C extends EventChannel>(app: App, channel: C, payload: EventPayload<C>): void {
  app.mainWindow?.send(channel, payload);
}
