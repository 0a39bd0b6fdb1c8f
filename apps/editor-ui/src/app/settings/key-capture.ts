import { Injectable, type OnDestroy, inject, signal } from "@angular/core";
import { comboFromEvent, comboLabel, formatCombo } from "../shortcuts/key-combo";
import { ShortcutService } from "../shortcuts/shortcuts.service";

/** Waits for the keys that a command is to have from now on. */
@Injectable()
export class KeyCapture implements OnDestroy {
  private readonly shortcuts = inject(ShortcutService);
  private readonly command = signal<string | null>(null);
  private readonly said = signal<string | null>(null);

  /** The command that waits. */
  readonly editing = this.command.asReadonly();
  readonly message = this.said.asReadonly();

  start(id: string): void {
    this.said.set(null);
    this.command.set(id);
    window.addEventListener("keydown", this.onKey, true);
  }

  ngOnDestroy(): void {
    this.end();
  }

  private end(): void {
    this.command.set(null);
    window.removeEventListener("keydown", this.onKey, true);
  }

  /** Hears the keys before anything else does: no command runs, and Escape closes nothing. */
  private readonly onKey = (event: KeyboardEvent): void => {
    event.preventDefault();
    event.stopImmediatePropagation();
    if (event.key === "Escape") return this.end();
    const combo = comboFromEvent(event);
    if (combo) this.bind(this.command()!, combo);
  };

  private bind(id: string, combo: string): void {
    const keys = comboLabel(combo);
    const other = this.shortcuts.conflict(id, combo);
    if (other) {
      this.said.set(`${keys} is already “${other.label}”. Pick another, or change that one first.`);
    } else {
      const command = this.shortcuts.defaults.find((candidate) => candidate.id === id)!;
      const isBuiltIn = formatCombo({ ...command, code: command.codes[0]! }) === combo;
      this.shortcuts.rebind(id, isBuiltIn ? null : combo);
      this.said.set(`${command.label} is now ${keys}.`);
    }
    this.end();
  }
}
