import { ChangeDetectionStrategy, Component, computed, inject, signal } from "@angular/core";
import { EditorPrefs } from "../../prefs/editor-prefs";
import { type BuiltInShape, CanvasBridge } from "../../state/canvas-bridge";
import { DesignStore } from "../../state/design-store";
import { PLATFORM_BRIDGE } from "../../state/platform-bridge";
import { Drawn } from "../../ui/drawn";
import { messageOf } from "../../ui/message-of";
import { SHAPE_GROUPS } from "./shape-library";

/** The shapes that come with the editor: to add, or to put in the selected one's place. */
@Component({
  selector: "wenu-shapes",
  imports: [Drawn],
  templateUrl: "./shapes.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Shapes {
  protected readonly platform = inject(PLATFORM_BRIDGE);
  private readonly bridge = inject(CanvasBridge);
  private readonly prefs = inject(EditorPrefs);
  private readonly store = inject(DesignStore);

  protected readonly query = signal("");
  protected readonly busy = signal(false);
  protected readonly error = signal<string | null>(null);

  protected readonly matches = computed(() => {
    const wanted = this.query().trim().toLowerCase();
    return SHAPE_GROUPS.map(({ name, shapes }) => ({ name, shapes: shapes.filter((shape) => shape.name.toLowerCase().includes(wanted)) })).filter(({ shapes }) => shapes.length);
  });
  /** In the library's order; a search leaves them out. */
  private readonly favourites = computed(() => SHAPE_GROUPS.flatMap(({ shapes }) => shapes).filter((shape) => this.isStarred(shape)));
  protected readonly groups = computed(() =>
    this.favourites().length && !this.query() ? [{ name: "Favourites", shapes: this.favourites() }, ...this.matches()] : this.matches());
  protected readonly canReplace = computed(() => this.bridge.selection()?.zunType === "shape");

  protected isStarred({ id }: BuiltInShape): boolean {
    return this.prefs.isFavourite("shape", id);
  }

  protected star({ id }: BuiltInShape, event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    this.prefs.toggleFavourite("shape", id);
  }

  protected add(shape: BuiltInShape): void {
    void this.attempt(`Could not add ${shape.name}`, () => this.bridge.addBuiltInShape(shape));
  }

  protected replace(shape: BuiltInShape, event: Event): void {
    event.stopPropagation();
    void this.attempt(`Could not replace ${shape.name}`, async () => {
      if (!(await this.bridge.replaceShape(shape))) this.error.set("That shape could not be put in place.");
    });
  }

  protected async upload(): Promise<void> {
    const { addShape } = this.platform;
    const design = this.store.document();
    const page = this.store.pageKey();
    if (!design || !addShape) return;
    this.busy.set(true);
    await this.attempt("Could not add that file", async () => {
      const shape = await addShape(design.id);
      if (shape) this.error.set(await this.bridge.addSvgShape(shape.url, shape.name, page));
    });
    this.busy.set(false);
  }

  private async attempt(failed: string, run: () => Promise<void>): Promise<void> {
    this.error.set(null);
    try {
      await run();
    } catch (error) {
      this.error.set(`${failed}: ${messageOf(error)}`);
    }
  }
}
