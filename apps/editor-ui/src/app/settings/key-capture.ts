import { Injectable, type OnDestroy, inject, signal } from "@angular/core";
import type { Shortcut } from "../shortcuts/commands";
import { comboFromEvent, comboLabel, formatCombo } from "../shortcuts/key-combo";
import { ShortcutService } from "../shortcuts/shortcuts.service";

/** Waits for the keys that a command is to have from now on. */
@Injectable()
export class KeyCapture implements OnDestroy {
  private readonly shortcuts = inject(ShortcutService);
  private readonly waiting = signal<string | null>(null);
  private readonly said = signal<{ text: string; refused: boolean } | null>(null);

  /** The command that waits. */
  readonly editing = this.waiting.asReadonly();
  readonly message = this.said.asReadonly();

  start(id: string): void {
    this.said.set(null);
    this.waiting.set(id);
    window.addEventListener("keydown", this.onKey, true);
  }

  /** Back to the built-in keys, unless another command has them by now. */
  reset(id: string): void {
    this.bind(id, this.builtIn(id));
  }

  ngOnDestroy(): void {
    this.end();
  }

  private end(): void {
    this.waiting.set(null);
    window.removeEventListener("keydown", this.onKey, true);
  }

  /** Hears the keys before anything else does: no command runs, and Escape closes nothing. */
  private readonly onKey = (event: KeyboardEvent): void => {
    event.preventDefault();
    event.stopImmediatePropagation();
    if (event.key === "Escape") return this.end();
    // The key that started this may still be held.
    if (event.repeat) return;
    const combo = comboFromEvent(event);
    if (combo) this.bind(this.waiting()!, combo);
  };

  private bind(id: string, combo: string): void {
    const keys = comboLabel(combo);
    const other = this.shortcuts.conflict(id, combo);
    if (other) {
      this.said.set({ text: `${keys} is already “${other.label}”. Pick another, or change that one first.`, refused: true });
    } else {
      this.shortcuts.rebind(id, combo === this.builtIn(id) ? null : combo);
      this.said.set({ text: `${this.command(id).label} is now ${keys}.`, refused: false });
    }
    this.end();
  }

  private builtIn(id: string): string {
    const command = this.command(id);
    return formatCombo({ ...command, code: command.codes[0]! });
  }

  private command(id: string): Shortcut {
    return this.shortcuts.defaults.find((candidate) => candidate.id === id)!;
  }
}
