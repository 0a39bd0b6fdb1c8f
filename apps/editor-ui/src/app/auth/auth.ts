import { Injectable, computed, inject, signal } from "@angular/core";
import type { LocalProfile } from "@wenucraft/bridge";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { messageOf } from "../ui/message-of";

/** Who sits at this computer: a name kept by the main process, no account. */
@Injectable({ providedIn: "root" })
export class AuthStore {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly profile = signal<LocalProfile | null>(null);
  private readonly known = signal(false);
  private readonly working = signal(false);
  private readonly failure = signal<string | null>(null);

  readonly session = this.profile.asReadonly();
  /** Until the first look at the stored profile has ended, nobody is asked for a name. */
  readonly checked = this.known.asReadonly();
  readonly busy = this.working.asReadonly();
  readonly error = this.failure.asReadonly();
  readonly signedIn = computed(() => this.profile() !== null);
  readonly displayName = computed(() => this.profile()?.displayName ?? "");

  async check(): Promise<void> {
    try {
      if (this.platform.currentSession) this.profile.set(await this.platform.currentSession());
    } catch (error) {
      this.failure.set(messageOf(error));
    } finally {
      this.known.set(true);
    }
  }

  async signIn(displayName: string): Promise<boolean> {
    if (!this.platform.signIn) return false;
    this.working.set(true);
    this.failure.set(null);
    try {
      this.profile.set(await this.platform.signIn(displayName));
      return true;
    } catch (error) {
      this.failure.set(messageOf(error));
      return false;
    } finally {
      this.working.set(false);
    }
  }

  async signOut(): Promise<void> {
    if (!this.platform.signOut) return;
    await this.platform.signOut();
    this.profile.set(null);
  }
}
