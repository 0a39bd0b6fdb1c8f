import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, output } from "@angular/core";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { hex, lookalike } from "../ui/colour";
import { Entry } from "../ui/entry.directive";
import { Icon } from "../ui/icon.component";
import { Swatch } from "./swatch.directive";

interface Palette {
  /** The element, or the page, that is being coloured. */
  of: string;
  now: string[];
}

interface ScreenSampler {
  open(): Promise<{ sRGBHex: string }>;
}
declare const EyeDropper: (new () => ScreenSampler) | undefined;

/** The editor's one way to choose a colour. It applies nothing: `preview` is a colour being tried, `pick` a chosen one. */
@Component({
  selector: "wenu-color-field",
  imports: [Entry, Icon, Swatch],
  templateUrl: "./color-field.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ColorField {
  readonly value = input<string | null>("#000000");
  /** The value is one of several colours. */
  readonly mixed = input(false);
  readonly showPalette = input(true);
  /** The colour's own opacity, from 0 to 1; without it there is no box for one. */
  readonly alpha = input<number | null>(null);

  readonly preview = output<string>();
  readonly pick = output<string>();
  readonly alphaChange = output<number>();

  private readonly bridge = inject(CanvasBridge);
  private readonly store = inject(DesignStore);

  protected readonly canSample = typeof EyeDropper === "function";
  protected readonly seen = computed(() => hex(this.value()));
  protected readonly colour = computed(() => (this.mixed() ? null : this.seen()));
  /** Drawings may name their colours. */
  protected readonly inWords = computed(() => (this.mixed() ? "Mixed" : (/^[a-z]+$/.exec(this.value() ?? "")?.[0] ?? "None")));
  /** Where there is no one colour, every choice is a change. */
  protected readonly held = computed(() => this.colour() ?? lookalike(this.seen() ?? "#000000"));
  protected readonly alphaShown = computed(() => Math.round((this.alpha() ?? 1) * 100));
  /** While a page loads, the last colours stay: without them, all below would move up under the mouse, and back. */
  private readonly palette = linkedSignal<Palette | null, Palette>({
    source: () => {
      this.bridge.background();
      const now = this.bridge.palette();
      return now && { of: `${this.store.pageKey()} ${this.bridge.selection()?.id}`, now };
    },
    computation: (loaded, before) => loaded ?? before?.value ?? { of: "", now: [] },
  });
  /** A chip keeps its place while colours are being tried: a new colour takes the place of one that went, and the first one can be had again. */
  protected readonly colours = linkedSignal<Palette, string[]>({
    source: this.palette,
    computation: ({ of, now }, before) => {
      const shown = before?.value ?? [];
      const added = now.filter((colour) => !shown.includes(colour));
      const isTried = before?.source.of === of;
      return [...shown.map((colour) => (now.includes(colour) ? colour : (added.shift() ?? (isTried ? colour : undefined)))).filter((colour) => colour !== undefined), ...added];
    },
  });

  /** The box is full: what is typed or pasted beside its colour replaces it. */
  protected makeRoom({ target, inputType }: InputEvent): void {
    const box = target as HTMLInputElement;
    if (inputType.startsWith("insert") && box.value === this.colour() && box.selectionStart === box.selectionEnd) box.select();
  }

  protected typed(text: string): void {
    const colour = hex(text.startsWith("#") ? text : `#${text}`);
    if (colour) this.pick.emit(colour);
  }

  protected alphaTyped(text: string): void {
    const percent = Number(text);
    if (Number.isFinite(percent)) this.alphaChange.emit(Math.min(1, Math.max(0, percent / 100)));
  }

  protected async sample(): Promise<void> {
    if (typeof EyeDropper !== "function") return;
    // Rejects when the person changes their mind.
    const sampled = await new EyeDropper().open().catch(() => null);
    const colour = hex(sampled?.sRGBHex);
    if (colour) this.pick.emit(colour);
  }
}
