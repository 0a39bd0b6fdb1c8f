/*
 * Holds the state behind the settings window: which tab is open, the choices each tab offers, and
 * how many features are hidden. The preferences and shortcuts come from injected services, so this
 * class keeps no copy of them to be saved or undone.
 */
import { ChangeDetectionStrategy, Component, computed, inject, output, signal } from "@angular/core";
import { EDITOR_FEATURES } from "../prefs/editor-features";
import { EditorPrefs } from "../prefs/editor-prefs";
import { ShortcutService } from "../shortcuts/shortcuts.service";
import { Sheet } from "../ui/sheet.component";
import { KeyList } from "./key-list.component";

/**
 * "as const" keeps the ids as literal types. The type of the tab signal is derived from them, so a
 * new tab here is accepted there without a second list.
 */
const TABS = [
  { id: "features", label: "Visible features" },
  { id: "keys", label: "Keyboard shortcuts" },
  { id: "look", label: "Appearance" },
] as const;

const THEMES = [
  { id: "system", label: "Follow the computer", hint: "Whatever this machine is set to" },
  { id: "light", label: "Light", hint: "Dark text on white" },
  { id: "dark", label: "Dark", hint: "Light text on dark" },
] as const;

/** The person's own choices for the editor. Each holds at once. */
@Component({
  selector: "wenu-settings-dialog",
  imports: [KeyList, Sheet],
  templateUrl: "./settings-dialog.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SettingsDialog {
  readonly close = output();

  protected readonly prefs = inject(EditorPrefs);
  protected readonly shortcuts = inject(ShortcutService);
  protected readonly tabs = TABS;
  protected readonly themes = THEMES;
  protected readonly features = EDITOR_FEATURES;
  protected readonly tab = signal<(typeof TABS)[number]["id"]>("features");
  /**
   * Counts the features for which prefs.visible returns false.
   */
  protected readonly hiddenCount = computed(() => this.features.filter(({ key }) => !this.prefs.visible(key)).length);
}
