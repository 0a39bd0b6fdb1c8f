import { Command } from "./command";

export class DeleteCommand extends Command<void> {
  execute() {
    this.canvas.deleteActiveObjects();
  }
}
