import { ApplicationRef, Injectable, computed, inject, signal } from "@angular/core";
import type { PageDesign, UnsavedChoice } from "@wenucraft/bridge";
import { collectFontIds } from "@wenucraft/design-format";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { FontRegistry } from "../state/fonts/font-registry";
import { PLATFORM_BRIDGE, type PlatformBridge } from "../state/platform-bridge";
import { messageOf } from "../ui/message-of";
import { BoardZoom } from "./board-zoom";
import { DesignSaver } from "./design-saver";
import { StatusLine } from "./status-line";

export type View = "library" | "assets" | "editor";

/** Whether the open design may go. What is discarded stays until something takes its place. */
type Leave = "stay" | "leave" | "discard";

const MANAGED_FONT = /^zunFont[0-9a-f]{24}$/;

const CLIP_OR_TRACK = /\.(mp4|webm|mov|m4v|mp3|m4a|aac|wav|ogg|oga|flac)$/i;

const CANNOT_LEAVE = "Could not leave the design";

/** Brings designs into the editor and lets them go, without leaving unsaved work behind. */
@Injectable({ providedIn: "root" })
export class DesignSession {
  private readonly app = inject(ApplicationRef);
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);
  private readonly saver = inject(DesignSaver);
  private readonly fonts = inject(FontRegistry);
  private readonly zoom = inject(BoardZoom);
  private readonly status = inject(StatusLine);

  readonly view = signal<View>("library");
  /** The open design's files that the library no longer holds. One whose gap was filled or deleted by hand is forgotten with the next save. */
  readonly missing = computed(() => {
    const { missingAssets = [], ...design } = this.store.document() ?? {};
    const text = missingAssets.length > 0 ? JSON.stringify(design) : "";
    return missingAssets.filter((ref) => text.includes(ref));
  });
  readonly missingKind = computed(() => (this.missing().some((ref) => CLIP_OR_TRACK.test(ref)) ? "file" : "picture"));
  readonly missingSettled = signal(false);
  readonly dropping = signal(false);

  private asked = 0;
  /** Settles when no design is on its way to the screen. */
  opened: Promise<unknown> = Promise.resolve();

  /**
   * True when the design is on the screen. Of two asked for in a row, the last one opens.
   * `discarded` is the change count up to which the person gave the present design's changes up.
   */
  openDesign(id: string, discarded?: number): Promise<boolean> {
    const opening = this.open(id, discarded);
    this.opened = opening;
    return opening;
  }

  private async open(id: string, discarded?: number): Promise<boolean> {
    const turn = ++this.asked;
    this.status.tell("Opening…");
    try {
      const restored = (await this.platform.offerRecovery?.(id).catch(() => null)) ?? null;
      const document = restored ?? (await this.platform.loadDesign(id));
      if (turn !== this.asked) return false;
      this.status.tell("");

      // What was changed while the other design loaded is unsaved work too.
      const leave = discarded === this.bridge.changeCount() ? "discard" : await this.mayLeave();
      if (leave === "stay" || turn !== this.asked) return false;
      const previous = this.store.document()?.id;
      this.show(document, restored !== null);
      if (leave === "discard" && previous) await this.saver.clearRecovery(previous).catch(() => undefined);
      return true;
    } catch (error) {
      if (turn === this.asked) this.status.tell(messageOf(error), true);
      return false;
    }
  }

  async switchDesign(id: string): Promise<void> {
    if (this.store.document()?.id === id) return;
    await this.status.attempt(CANNOT_LEAVE, async () => {
      const leave = await this.mayLeave();
      if (leave !== "stay") await this.openDesign(id, leave === "discard" ? this.bridge.changeCount() : undefined);
    });
  }

  async backToLibrary(): Promise<void> {
    await this.status.attempt(CANNOT_LEAVE, async () => {
      if (!(await this.confirmLeave())) return;
      this.asked++;
      this.store.close();
      this.view.set("library");
      this.status.tell("");
    });
  }

  /** The person agreed to the deletion: there is nothing left to ask about. */
  closeDeleted(id: string, said: string): void {
    if (this.store.document()?.id !== id) return;
    this.asked++;
    this.bridge.markClean();
    this.store.close();
    this.view.set("library");
    this.status.tell(said);
  }

  /** The window was asked to close. */
  async closeWindow(): Promise<void> {
    await this.status.attempt(CANNOT_LEAVE, async () => {
      if (await this.confirmLeave({ isClosing: true })) void this.platform.closeNow?.();
    });
  }

  /** Asks about unsaved work; true when it is stored or given up. */
  async confirmLeave({ isClosing = false } = {}): Promise<boolean> {
    const leave = await this.mayLeave();
    if (leave === "discard" && isClosing && this.saver.hasFailed()) {
      // Whoever can't save has no other way out: the next start offers the changes.
      await this.saver.writeRecovery();
    } else if (leave === "discard") {
      this.bridge.markClean();
      try {
        await this.saver.clearRecovery(this.store.document()!.id);
      } catch (error) {
        // A disk that is gone holds no window open.
        if (isClosing) return true;
        // The design stays on the screen, and its changes with it.
        this.bridge.markDirty();
        throw error;
      }
    }
    return leave !== "stay";
  }

  /** Takes out the elements whose files are gone, on every page of the stored design, and a soundtrack. */
  async dropMissing(): Promise<void> {
    const { dropMissingAssets } = this.platform;
    const id = this.store.document()?.id;
    if (!dropMissingAssets || !id || this.dropping()) return;
    this.dropping.set(true);
    try {
      if (this.bridge.dirty() && !(await this.saver.save())) return;
      const kind = this.missingKind();
      const { dropped, cleared } = await dropMissingAssets(id);
      const removed = dropped + cleared;
      this.missingSettled.set(true);
      if (!(await this.openDesign(id))) return;
      this.status.tell(removed > 0 ? `${removed} element(s) removed — their ${kind}s were gone` : "Nothing needed removing");
    } catch (error) {
      this.status.failed("Could not tidy the design", error);
    } finally {
      this.dropping.set(false);
    }
  }

  private asking = false;

  private async mayLeave(): Promise<Leave> {
    const { askUnsaved } = this.platform;
    // It may leave nothing to ask about.
    if (this.saver.saving()) await this.saver.idle();
    // A photo may be on its way to a page without other changes.
    if (!this.bridge.dirty()) await this.bridge.allDone();
    if (!this.store.document() || !this.bridge.dirty() || !askUnsaved) return "leave";
    // A second press on the close button doesn't ask on top of the question.
    if (this.asking) return "stay";
    this.asking = true;
    const choice = await this.askToSave(askUnsaved).finally(() => (this.asking = false));
    if (choice === "save") return (await this.saver.save()) && !this.bridge.dirty() ? "leave" : "stay";
    return choice === "discard" ? "discard" : "stay";
  }

  private async askToSave(askUnsaved: NonNullable<PlatformBridge["askUnsaved"]>): Promise<UnsavedChoice> {
    const choice = await askUnsaved(this.store.title());
    if (choice === "save") {
      this.status.tell("Saving…");
      // Of thirty photos that were dropped, some may still be on their way.
      await this.bridge.allDone();
    }
    return choice;
  }

  private show(document: PageDesign, restored: boolean): void {
    this.bridge.markClean();
    this.missingSettled.set(false);
    this.store.open(document);
    this.bridge.setGuides({ v: document.grid?.v ?? [], h: document.grid?.h ?? [] });
    if (restored) this.bridge.markDirty();

    // A font that was added to the library is known there by its name, and in the design by an id.
    void this.platform.listFonts?.().then((fonts) => this.fonts.setLibrary(fonts), () => undefined);

    // The board is laid out first: the page is fitted into the room that panels and banners leave it.
    this.view.set("editor");
    this.app.tick();
    this.zoom.fit();

    const fonts = collectFontIds(document).filter((font) => MANAGED_FONT.test(font) && !Object.hasOwn({ ...document.fonts, ...document.fontUrls }, font));
    const pages = `${document.pages.length} page(s)`;
    this.status.tell(fonts.length ? `${pages} — ${fonts.length} font(s) missing, so some text is in a substitute and may not sit where it did` : pages);
  }
}
