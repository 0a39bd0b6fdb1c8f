import { Injectable, signal } from "@angular/core";
import { messageOf } from "../ui/message-of";

/** The window's one line about what is under way and how it ended. The last writer wins. */
@Injectable({ providedIn: "root" })
export class StatusLine {
  private readonly line = signal("");
  readonly text = this.line.asReadonly();

  tell(text: string): void {
    this.line.set(text);
  }

  failed(what: string, error: unknown): void {
    this.line.set(`${what}: ${messageOf(error)}`);
  }

  /** Runs an operation whose failure is told here. */
  async attempt(failed: string, run: () => Promise<void>): Promise<void> {
    try {
      await run();
    } catch (error) {
      this.failed(failed, error);
    }
  }
}
