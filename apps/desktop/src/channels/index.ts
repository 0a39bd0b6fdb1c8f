import { statSync } from "node:fs";
import { dirname } from "node:path";
import type { RequestChannel } from "@wenucraft/bridge";
import { isDiskFull } from "@wenucraft/vault";
import type { App } from "../app";
import type { Updater } from "../updates/updater";
import { addedFileChannels } from "./added-files";
import { assetChannels } from "./assets";
import { contextMenuChannels } from "./context-menu";
import { designChannels } from "./designs";
import { exportChannels } from "./exports";
import { fontChannels } from "./fonts";
import type { Handlers } from "./handlers";
import { inWords } from "./in-words";
import { lostFileChannels } from "./lost-files";
import { packageChannels } from "./packages";
import { pictureChannels } from "./pictures";
import { profileChannels } from "./profile";
import { systemChannels } from "./system";
import { unsavedWorkChannels } from "./unsaved-work";
import { updateChannels } from "./updates";

/** Answers every request of the editor page. */
export function registerIpc(app: App, updater: Updater): (channel: string, args: unknown[]) => unknown {
  const handlers: Handlers = {
    ...profileChannels(app),
    ...designChannels(app),
    ...assetChannels(app),
    ...pictureChannels(app),
    ...addedFileChannels(app),
    ...fontChannels(app),
    ...lostFileChannels(app),
    ...packageChannels(app),
    ...exportChannels(app),
    ...unsavedWorkChannels(app),
    ...contextMenuChannels(app),
    ...systemChannels(app),
    ...updateChannels(app, updater),
  };
  return async (channel, args) => {
    app.vault.followDisk();
    try {
      return await handlers[channel as RequestChannel](...args);
    } catch (error) {
      // What failed for want of the disk may say anything else.
      app.vault.requireDisk();
      // Who has deleted designs to free space, and tries again, finds it free.
      if (isDiskFull(error) && isOnLibrarysDisk(app, error)) app.vault.clearAside();
      throw inWords(error);
    }
  };
}

/** What is kept aside makes no room on a full stick. */
function isOnLibrarysDisk({ vault }: App, error: unknown): boolean {
  const { path } = error as NodeJS.ErrnoException;
  return path === undefined || statSync(dirname(path), { throwIfNoEntry: false })?.dev === statSync(vault.root).dev;
}
