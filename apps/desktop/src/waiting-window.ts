import type { Shell, ShellWindow } from "@wenucraft/desktop-shell";

/** An invisible window that waits for its next use, one for each shell: opening one takes longer than most uses. */
export class WaitingWindow {
  private readonly waiting = new WeakMap<Shell, Promise<ShellWindow | null>>();

  /** After so many milliseconds without a use it closes. */
  constructor(private readonly patience: number) {}

  /** Opens one ahead, unless one waits already. */
  prepare(shell: Shell, open: () => Promise<ShellWindow>): void {
    if (this.waiting.has(shell)) return;
    const ready = open().catch(() => null);
    const end = () => void (this.waiting.get(shell) === ready && this.close(shell));
    this.waiting.set(shell, ready);
    setTimeout(end, this.patience).unref();
    void ready.then((window) => window?.onCrashed(end));
  }

  /** Takes back one that was used. */
  async keep(shell: Shell, window: ShellWindow): Promise<void> {
    if (this.waiting.has(shell)) await window.destroy();
    else this.prepare(shell, async () => window);
  }

  async take(shell: Shell): Promise<ShellWindow | null> {
    const ready = this.waiting.get(shell);
    this.waiting.delete(shell);
    const window = await ready;
    return window && !window.closed ? window : null;
  }

  async close(shell: Shell): Promise<void> {
    await (await this.take(shell))?.destroy();
  }
}
