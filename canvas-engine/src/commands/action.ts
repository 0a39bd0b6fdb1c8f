import type { Canvas } from "../model";
import type { Command } from "./command";
import type { Invoker } from "./invoker";

/** What a person asks for: one or two commands, and the announcements that follow them. */
export abstract class Action {
  constructor(protected readonly canvas: Canvas, protected readonly invoker: Invoker) {}

  /** Does nothing where there is nothing to act on. */
  async execute(): Promise<void> {
    if (this.isPossible()) await this.perform();
  }

  protected isPossible(): boolean {
    return !!this.canvas.getActiveObject();
  }

  protected abstract perform(): Promise<void>;

  protected run(command: Command): Promise<void> {
    this.invoker.setCommand(command);
    return this.invoker.execute();
  }
}
