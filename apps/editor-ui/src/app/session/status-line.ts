import { Injectable, signal } from "@angular/core";
import { messageOf } from "../ui/message-of";

/** The window's one line about what is under way and how it ended. The last writer wins. */
@Injectable({ providedIn: "root" })
export class StatusLine {
  private readonly line = signal("");
  readonly text = this.line.asReadonly();

  /** Whether it tells of something that went wrong. */
  readonly isFailure = signal(false);

  tell(text: string): void {
    this.line.set(text);
    this.isFailure.set(false);
  }

  failed(what: string, error: unknown): void {
    this.line.set(`${what}: ${messageOf(error)}`);
    this.isFailure.set(true);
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
