import { CommandKey, type EditedPage } from "./command-key";
import { MoveByArrowKey } from "./move-by-arrow-key";

/** The engine's own keys, for hosts without shortcuts of theirs. */
export class Events {
  private page: EditedPage | undefined;

  register(page: EditedPage): void {
    this.page = page;
    page.canvas.on("zun_zoom_fit", ({ zoom }) => MoveByArrowKey.setZoomFit(zoom));
    document.body.addEventListener("keydown", this.onKey);
  }

  remove(): void {
    document.body.removeEventListener("keydown", this.onKey);
  }

  private readonly onKey = (event: KeyboardEvent) => {
    if (!this.page || isTyping(event.target)) return;
    CommandKey.execute(this.page, event);
    MoveByArrowKey.execute(this.page.canvas, event);
  };
}

const isTyping = (target: EventTarget | null) =>
  !(target instanceof Element) || target.matches("textarea, input:not([type=checkbox])");
