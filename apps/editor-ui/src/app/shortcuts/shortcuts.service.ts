import { DOCUMENT, Injectable, computed, inject, signal } from "@angular/core";
import { EditorPrefs } from "../prefs/editor-prefs";
import { AddCommands } from "../session/add-commands";
import { CanvasBridge } from "../state/canvas-bridge";
import { isCanvasField, isField } from "../ui/is-field";
import { UnfinishedEntry } from "../ui/unfinished-entry";
import { type Shortcut, type ShortcutHost, buildCommands } from "./commands";
import { helpRows } from "./help-rows";
import { IS_MAC, type KeyCombo, comboFromEvent, comboLabel, formatCombo, parseCombo } from "./key-combo";

/** The editor's keyboard: the built-in commands with the person's own keys laid over them. */
@Injectable({ providedIn: "root" })
export class ShortcutService {
  private readonly page = inject(DOCUMENT);
  private readonly prefs = inject(EditorPrefs);
  private readonly bridge = inject(CanvasBridge);
  private readonly unfinished = inject(UnfinishedEntry);
  private host: ShortcutHost | null = null;

  readonly defaults = buildCommands(this.bridge, inject(AddCommands), () => this.host);
  readonly list = computed(() => this.defaults.map((command) => withKeys(command, this.prefs.shortcutFor(command.id))));

  /** The keys are listed over the editor. */
  readonly helpOpen = signal(false);
  readonly help = computed(() => helpRows(this.list()));
  readonly customised = computed(() => Object.keys(this.prefs.shortcuts()).length);

  /** Listens before the element that has the focus does. */
  attach(host: ShortcutHost): void {
    this.host = host;
    this.page.addEventListener("keydown", this.onKey, true);
  }

  detach(): void {
    this.page.removeEventListener("keydown", this.onKey, true);
    this.host = null;
  }

  /** A command's keys as shown now. */
  keysOf(id: string): string {
    return this.list().find((command) => command.id === id)?.keys ?? "";
  }

  comboFor(id: string): KeyCombo {
    const command = this.list().find((candidate) => candidate.id === id);
    return command ? formatCombo({ ...command, code: command.codes[0]! }) : "";
  }

  /** The other command that answers to a combination already, by whichever of its keys. */
  conflict(id: string, combo: KeyCombo): Shortcut | null {
    return this.list().find((command) => command.id !== id && answers(command, combo)) ?? null;
  }

  /** Without a combination the command goes back to its built-in keys. */
  rebind(id: string, combo: KeyCombo | null): void {
    if (combo) this.prefs.setShortcut(id, combo);
    else this.prefs.resetShortcut(id);
  }

  resetAll(): void {
    this.prefs.resetShortcuts();
  }

  /** While somebody types into a field, its own undo takes back what was typed. */
  private readonly isFinished = (target: EventTarget | null) =>
    target instanceof Element && target.matches("input, textarea, select, [role=option]") && target !== this.unfinished.at();

  private readonly onKey = (event: KeyboardEvent): void => {
    const host = this.host;
    if (!host?.isEditor() || event.isComposing || this.page.querySelector("[role=dialog]")) return;
    const combo = (IS_MAC ? event.ctrlKey : event.metaKey) ? null : comboFromEvent(event);
    const command = this.list().find((candidate) => answers(candidate, combo));
    if (command?.whileTyping && (command.mod || /^F\d/.test(command.codes[0]!))) return this.take(event, host, command.run);
    if (event.code.startsWith("Arrow") && event.target instanceof Element && event.target.role === "separator") return;
    // Whoever has given an element its size copies, groups or restacks the element, not the number. A colour is copied and pasted as such.
    const { entered } = this.unfinished;
    const fieldsOwn = ["select-all", ...(entered?.type === "number" ? [] : ["copy", "cut", "paste"])];
    const isForElement = command && (command.mod || command.alt) && !isHistory(command) && !fieldsOwn.includes(command.id);
    if (isForElement && event.target === entered) entered?.blur();
    else if (belongsToControl(event.target) && !(isHistory(command) && this.isFinished(event.target))) return;
    // What is typed on the canvas is taken back with all else that was done to the page.
    if (!isHistory(command) && (this.bridge.isEditingText() || isCanvasField(event.target))) {
      if (event.code === "Escape") this.take(event, host, () => this.bridge.deselect());
      return;
    }
    if (command && !(event.code === "Tab" && movesFocus(event.target))) this.take(event, host, command.run);
  };

  private take(event: KeyboardEvent, host: ShortcutHost, run: () => unknown): void {
    event.preventDefault();
    event.stopPropagation();
    void (async () => run())().catch((error: unknown) => host.failed(error));
  }
}

function withKeys(command: Shortcut, combo: string | null): Shortcut {
  const { code, ...held } = parseCombo(combo ?? "");
  return code ? { ...command, ...held, codes: [code], keys: comboLabel(combo!) } : command;
}

const answers = (command: Shortcut, combo: KeyCombo | null) => command.codes.some((code) => formatCombo({ ...command, code }) === combo);

const isHistory = (command?: Shortcut) => command?.group === "History";

/** A field's keys are its own, and so are those of an open menu. */
const belongsToControl = (target: EventTarget | null) =>
  (isField(target) && !isCanvasField(target)) || (target instanceof Element && target.closest("[role=listbox], select") !== null);

/** On a button, Tab goes on to the next control; on the page and the canvas it picks the next element. */
const movesFocus = (target: EventTarget | null) => target instanceof Element && !["BODY", "CANVAS"].includes(target.tagName);
