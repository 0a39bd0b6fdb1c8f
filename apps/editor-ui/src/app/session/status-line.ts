import { Injectable, signal } from "@angular/core";
import { messageOf } from "../ui/message-of";

/** The window's one line about what is under way and how it ended. The last writer wins. */
@Injectable({ providedIn: "root" })
export class StatusLine {
  private readonly line = signal("");
  readonly text = this.line.asReadonly();

  /** Whether it tells of something that went wrong. */
  readonly isFailure = signal(false);

  tell(text: string, isFailure = false): void {
    this.line.set(text);
    this.isFailure.set(isFailure);
  }

  failed(what: string, error: unknown): void {
    this.tell(`${what}: ${messageOf(error)}`, true);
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
