import { ChangeDetectionStrategy, Component, DestroyRef, inject, signal } from "@angular/core";
import type { UpdateState } from "@wenucraft/bridge";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";

const NOTE_MS = 3000;

/** The version that runs, and the way to the next one. */
@Component({
  selector: "wenu-update-chip",
  template: `
    @if (state(); as now) {
      @switch (now.status) {
        @case ("ready") { <button type="button" class="primary" [title]="'Restart to finish updating to ' + now.version" (click)="platform.installUpdate?.()">Restart to update to {{ now.version }}</button> }
        @case ("available") { <button type="button" class="primary" title="This build cannot update itself; download the new installer" (click)="platform.downloadUpdate?.()">Download {{ now.version }}</button> }
        @case ("downloading") { <span class="note">Downloading {{ now.version }}… {{ now.progress ?? 0 }}%</span> }
        @default { <button type="button" class="version link" title="Check for updates" [disabled]="checking()" (click)="check()">{{ checking() ? "Checking…" : note() || "v" + now.current }}</button> }
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UpdateChip {
  protected readonly platform = inject(PLATFORM_BRIDGE);
  protected readonly state = signal<UpdateState | null>(null);
  protected readonly checking = signal(false);
  protected readonly note = signal("");
  private noteTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    const show = (state: UpdateState) => this.state.set(state);
    this.platform.updateState?.().then(show, () => undefined);
    const detach = this.platform.onUpdateState?.(show);
    inject(DestroyRef).onDestroy(() => {
      detach?.();
      clearTimeout(this.noteTimer);
    });
  }

  protected async check(): Promise<void> {
    const { checkForUpdate } = this.platform;
    if (!checkForUpdate) return;
    this.checking.set(true);
    try {
      const state = await checkForUpdate();
      this.state.set(state);
      // A check that failed leaves the checker idle, too.
      if (state.status === "idle") this.flash(state.error ? "Could not check" : "Up to date");
    } catch {
      this.flash("Could not check");
    } finally {
      this.checking.set(false);
    }
  }

  private flash(text: string): void {
    this.note.set(text);
    clearTimeout(this.noteTimer);
    this.noteTimer = setTimeout(() => this.note.set(""), NOTE_MS);
  }
}
