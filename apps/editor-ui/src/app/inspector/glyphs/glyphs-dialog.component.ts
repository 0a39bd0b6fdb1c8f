import { ChangeDetectionStrategy, Component, computed, input, linkedSignal, type OnInit, output, signal } from "@angular/core";
import { readFontCharacters } from "@wenucraft/design-format";
import { MoreInSight } from "../../media/more-in-sight.component";
import { FocusHere } from "../../ui/focus-here.directive";
import { Sheet } from "../../ui/sheet.component";
import { firstGlyphs, glyphCode, glyphGroups } from "./glyph-groups";

/** Buttons made at once: a font may have many thousands of characters. */
const AT_ONCE = 400;

/** Every character that a font has, its swashes first. It stays open, so that several can be picked. */
@Component({
  selector: "wenu-glyphs-dialog",
  imports: [FocusHere, MoreInSight, Sheet],
  templateUrl: "./glyphs-dialog.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GlyphsDialog implements OnInit {
  /** The font's file. */
  readonly url = input.required<string>();
  /** The name under which the page has it. */
  readonly family = input.required<string>();
  readonly fontName = input("");

  readonly pick = output<string>();
  readonly cancel = output();

  protected readonly loading = signal(true);
  protected readonly failed = signal(false);
  protected readonly query = signal("");
  protected readonly hovered = signal<number | null>(null);
  protected readonly chars = signal<number[]>([]);

  protected readonly face = computed(() => `"${this.family()}", sans-serif`);
  protected readonly groups = computed(() => glyphGroups(this.chars(), this.query()));
  private readonly limit = linkedSignal({ source: this.groups, computation: () => AT_ONCE });
  protected readonly shown = computed(() => firstGlyphs(this.groups(), this.limit()));
  protected readonly hasMore = computed(() => this.groups().reduce((sum, { codes }) => sum + codes.length, 0) > this.limit());
  protected readonly emptyNote = computed(() => {
    if (this.failed()) return "This font file cannot be read for its characters.";
    return this.query() ? `Nothing in this font matches “${this.query()}”.` : "No characters beyond the keyboard.";
  });

  protected readonly char = String.fromCodePoint;
  protected readonly codeOf = glyphCode;

  ngOnInit(): void {
    void this.read();
  }

  private async read(): Promise<void> {
    const bytes = await fetch(this.url()).then((response) => response.arrayBuffer()).catch(() => null);
    const characters = bytes && readFontCharacters(new Uint8Array(bytes));
    this.failed.set(!characters);
    this.chars.set(characters ?? []);
    this.loading.set(false);
  }

  protected showMore(): void {
    this.limit.update((limit) => limit + AT_ONCE);
  }
}
