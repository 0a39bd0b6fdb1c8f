import type { FabricObject } from "../model";
import type { Command } from "./command";
import { CopyCommand } from "./copy-command";

/** The copy that is on its way to the clipboard: its pictures take a moment to load. */
let arriving: Promise<unknown> = Promise.resolve();

/** Runs commands, and puts what they copy on the clipboard of the page. */
export class Invoker {
  private command: Command | undefined;

  setCommand(command: Command): void {
    this.command = command;
  }

  getCopyItems(): FabricObject | null | undefined {
    return globalThis.zunCopyObject;
  }

  /** Settles once the clipboard holds what was copied last. */
  async copied(): Promise<void> {
    await arriving;
  }

  async execute(): Promise<void> {
    const { command } = this;
    if (command instanceof CopyCommand) {
      arriving = this.keep(command.execute(), arriving);
      await arriving;
    } else {
      await command?.execute();
    }
  }

  private async keep(copying: Promise<FabricObject | undefined>, earlier: Promise<unknown>) {
    const copy = await copying;
    await earlier;
    if (copy) globalThis.zunCopyObject = copy;
  }
}
