import { ChangeDetectionStrategy, Component, computed, inject, signal } from "@angular/core";
import { GUIDES_BASE, SUPPORT_EMAIL } from "@wenucraft/bridge";
import { ShortcutService } from "../../shortcuts/shortcuts.service";
import { PLATFORM_BRIDGE } from "../../state/platform-bridge";

const shopUrl = (path = "/") => `${GUIDES_BASE}${path}?from=app`;

/** The keys to look up, guides to read, and a way to ask for what is missing. */
@Component({
  selector: "wenu-help",
  templateUrl: "./help.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Help {
  private readonly shortcuts = inject(ShortcutService);

  protected readonly guide = shopUrl("/help/");
  protected readonly overview = shopUrl("/");
  protected readonly support = SUPPORT_EMAIL;
  protected readonly query = signal("");
  protected readonly wish = signal("");
  private readonly version = signal("");

  protected readonly found = computed(() => {
    const wanted = this.query().trim().toLowerCase();
    return this.shortcuts.help().map(({ group, rows }) => ({ group, rows: rows.filter(({ label }) => label.toLowerCase().includes(wanted)) })).filter(({ rows }) => rows.length);
  });
  protected readonly mailto = computed(() => {
    const body = `${this.wish()}\n\n---\nWenucraft${this.version()}, ${navigator.userAgent}`;
    return `mailto:${SUPPORT_EMAIL}?subject=${encodeURIComponent("Wenucraft: a request")}&body=${encodeURIComponent(body)}`;
  });

  constructor() {
    inject(PLATFORM_BRIDGE).updateState?.().then(({ current }) => this.version.set(` ${current}`), () => undefined);
  }
}
