import type { FabricObject } from "../model";
import { Action } from "./action";
import type { Command } from "./command";
import { CopyCommand } from "./copy-command";
import { DeleteCommand } from "./delete-command";
import { PasteCommand, PasteHereCommand } from "./paste-command";

export class Copy extends Action {
  protected perform() {
    return this.run(new CopyCommand(this.canvas));
  }
}

export class Cut extends Action {
  protected async perform() {
    // The copy is made from the record of this moment, so the selection can go at once.
    const copied = this.run(new CopyCommand(this.canvas));
    await this.run(new DeleteCommand(this.canvas));
    await copied;
  }
}

export class Paste extends Action {
  protected override isPossible() {
    return true;
  }

  protected async perform() {
    await this.invoker.copied();
    const copied = this.invoker.getCopyItems();
    if (!copied) return;
    await this.run(this.command(copied));
    this.canvas.zunDataChanged();
  }

  protected command(copied: FabricObject): Command {
    return new PasteCommand(this.canvas, copied);
  }
}

export class PasteHere extends Paste {
  protected override command(copied: FabricObject) {
    return new PasteHereCommand(this.canvas, copied);
  }
}

export class Duplicate extends Action {
  protected async perform() {
    await this.run(new CopyCommand(this.canvas));
    await new Paste(this.canvas, this.invoker).execute();
  }
}

export class Delete extends Action {
  protected perform() {
    return this.run(new DeleteCommand(this.canvas));
  }
}
