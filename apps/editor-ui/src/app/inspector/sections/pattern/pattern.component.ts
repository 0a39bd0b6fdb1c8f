/*
 * Switches the repeat pattern of the selected element on or off and edits its tile, gaps, shifts
 * and angle. The tables `SECTIONS` and `LAYOUTS` drive the template: a field's key picks both the
 * value that its slider shows and the bridge call that `set` makes. `pattern` converts the stored
 * summary into what people see, and `lay` and `set` convert back before they write. While a slider
 * moves, its values go out with `commit` false; the final one goes out with true.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from "@angular/core";
import { CanvasBridge, type PatternSummary, type SelectionSummary } from "../../../state/canvas-bridge";
import { angleWithin } from "../../../ui/angle";
import { messageOf } from "../../../ui/message-of";
import { Slider } from "../../../ui/slider.component";

/**
 * Each key has to exist in the summary, since the template reads `now[field.key]`. A key added
 * here goes to `setPatternLayout` unless `set` gets a branch for it.
 */
type Key = keyof Pick<PatternSummary, "tileSize" | "angle" | "hSpacing" | "vSpacing" | "hOffset" | "vOffset">;
interface Field {
  key: Key;
  label: string;
  unit: string;
  min: number;
  max: number;
  tip: string;
}
const percent = (key: Key, label: string, min: number, max: number, tip: string): Field => ({ key, label, unit: "%", min, max, tip });

const SECTIONS: readonly { title: string; fields: Field[] }[] = [
  {
    title: "Tile",
    fields: [
      percent("tileSize", "Size", 5, 400, "The tile, as a percentage of the picture’s own size"),
      { key: "angle", label: "Rotation", unit: "°", min: 0, max: 360, tip: "Turns the whole pattern" },
    ],
  },
  {
    title: "Spacing",
    fields: [
      percent("hSpacing", "Horizontal gap", -50, 200, "Space between tiles side by side, as % of a tile; negative overlaps"),
      percent("vSpacing", "Vertical gap", -50, 200, "Space between rows, as % of a tile; negative overlaps"),
    ],
  },
  {
    title: "Offset",
    fields: [
      percent("hOffset", "Row shift", -100, 100, "Every other row moves sideways by this much of a tile"),
      percent("vOffset", "Column shift", -100, 100, "Every other column moves down by this much of a tile"),
    ],
  },
];

/**
 * The shifts are in the units that people see, so a `vOffset` of 50 is half the tile's height;
 * `lay` converts it before it is stored.
 */
const LAYOUTS = [
  { label: "Grid", tip: "Tiles in a straight grid", hOffset: 0, vOffset: 0 },
  { label: "Brick ↔", tip: "Every other row shifted by half a tile", hOffset: 50, vOffset: 0 },
  { label: "Brick ↕", tip: "Every other column shifted by half a tile", hOffset: 0, vOffset: 50 },
];

/**
 * A column shift is multiplied by the proportion when stored and divided by it when read, so 50
 * may come back with a tiny error. An exact comparison could then leave the button of the current
 * layout unmarked.
 */
const isAbout = (a: number, b: number) => Math.abs(a - b) < 0.01;

/** Repeats a picture or a text box over the page. */
@Component({
  selector: "wenu-pattern",
  imports: [Slider],
  template: `
    @let now = pattern();
    <label class="check"><input #toggled type="checkbox" class="pattern-toggle" [checked]="now.on" [disabled]="busy()" (change)="toggle(toggled)">Repeat as a pattern</label>
    @if (now.on) {
      <div class="row layouts">
        @for (layout of layouts; track layout.label) {
          @let isNow = same(now.hOffset, layout.hOffset) && same(now.vOffset, layout.vOffset);
          <button type="button" [title]="layout.tip" [class.on]="isNow" [attr.aria-pressed]="isNow" (click)="lay(layout.hOffset, layout.vOffset)">{{ layout.label }}</button>
        }
      </div>
      @for (section of sections; track section.title) {
        <h3 class="sub">{{ section.title }}</h3>
        @for (field of section.fields; track field.key) {
          <wenu-slider [label]="field.label" [unit]="field.unit" [title]="field.tip" [cls]="'pattern-' + field.key" [min]="field.min" [max]="field.max" [value]="now[field.key]"
            (live)="set(field.key, $event, false)" (commit)="set(field.key, $event)" />
        }
      }
    }
    @if (error(); as message) { <p class="note" role="alert">{{ message }}</p> }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PatternPanel {
  readonly sel = input.required<SelectionSummary>();
  private readonly bridge = inject(CanvasBridge);

  protected readonly sections = SECTIONS;
  protected readonly layouts = LAYOUTS;
  protected readonly same = isAbout;
  protected readonly busy = signal(false);
  protected readonly error = signal<string | null>(null);

  /** People see the shift of columns as a part of the tile's height; it is stored as a part of its width. */
  protected readonly pattern = computed(() => {
    const pattern = this.sel().pattern!;
    // With a proportion of 0.5, a stored shift of 25 shows as 50, and writing 50 stores 50 × 0.5 =
    // 25 again. The two converted values stand after the spread so that they replace the stored
    // ones.
    return { ...pattern, angle: angleWithin(0, 360, pattern.angle), vOffset: pattern.vOffset / pattern.proportion };
  });

  protected async toggle(box: HTMLInputElement): Promise<void> {
    // Taken before the wait, so that the error message names what was asked for.
    const on = box.checked;
    this.busy.set(true);
    this.error.set(null);
    try {
      await this.bridge.setPattern(on);
    } catch (error) {
      this.error.set(`Could not ${on ? "make" : "undo"} the pattern: ${messageOf(error)}`);
    }
    // The browser has already flipped the box. If the pattern didn't change, `now.on` is the same
    // as before and its binding writes nothing, so the box is put right by hand. The bridge is
    // asked because the `sel` input gets its new value only when the parent is next checked.
    box.checked = this.bridge.selection()?.pattern?.on ?? false;
    this.busy.set(false);
  }

  protected lay(hOffset: number, vOffset: number): void {
    // Both shifts go in one call, so changing from one brick layout to the other never passes
    // through a mixture of the two.
    this.bridge.setPatternLayout({ hOffset, vOffset: vOffset * this.pattern().proportion });
  }

  protected set(key: Key, value: number, commit = true): void {
    // Angle and tile size have calls of their own; the other four keys become a patch with a
    // single entry. With a proportion of 2, a column shift of 50 is sent as `{ vOffset: 100 }`.
    if (key === "angle") this.bridge.setPatternAngle(value, commit);
    else if (key === "tileSize") this.bridge.setPatternTileSize(value, commit);
    else this.bridge.setPatternLayout({ [key]: key === "vOffset" ? value * this.pattern().proportion : value }, commit);
  }
}
