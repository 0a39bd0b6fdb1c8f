import { ChangeDetectionStrategy, Component, effect, inject, signal } from "@angular/core";
import { Assets } from "./assets/assets.component";
import { AuthStore } from "./auth/auth";
import { SignIn } from "./auth/sign-in.component";
import { CanvasHost } from "./canvas/canvas.component";
import { ExportFlow } from "./export/export-flow";
import { ExportNotes } from "./export/export-notes.component";
import { QuickExport } from "./export/quick-export.component";
import { RecordingBar } from "./export/recording-bar.component";
import { EditorHeader } from "./header/editor-header.component";
import { LibraryHeader } from "./header/library-header.component";
import { MissingPictures } from "./header/missing-pictures.component";
import { PageBar } from "./header/page-bar.component";
import { Inspector } from "./inspector/inspector.component";
import { Library } from "./library/library.component";
import { PickImageDialog } from "./media/pick-image.component";
import { Preview } from "./motion/preview.component";
import { PreviewState } from "./motion/preview.service";
import { NewDesign } from "./new-design/new-design.component";
import { QrDialog } from "./qr/qr-dialog.component";
import { AddCommands } from "./session/add-commands";
import { BoardZoom } from "./session/board-zoom";
import { DesignSaver } from "./session/design-saver";
import { DesignSession } from "./session/design-session";
import { OpenDialogs } from "./session/open-dialogs";
import { StatusLine } from "./session/status-line";
import { SettingsDialog } from "./settings/settings-dialog.component";
import { IS_MAC } from "./shortcuts/key-combo";
import { ShortcutsHelp } from "./shortcuts/shortcuts-help.component";
import { ShortcutService } from "./shortcuts/shortcuts.service";
import { Sidebar } from "./sidebar/sidebar.component";
import { CanvasBridge } from "./state/canvas-bridge";
import { PLATFORM_BRIDGE } from "./state/platform-bridge";
import { afterEntry } from "./ui/finish-entry";
import { UnfinishedEntry } from "./ui/unfinished-entry";

const RECOVERY_EVERY_MS = 4000;

/** The whole window: who is there, which view fills it, and the services that live as long as the page. */
@Component({
  selector: "wenu-root",
  imports: [SignIn, EditorHeader, LibraryHeader, MissingPictures, RecordingBar, ExportNotes, PageBar, Preview, CanvasHost, Sidebar, Inspector, Library, Assets, NewDesign, PickImageDialog, QrDialog, QuickExport, SettingsDialog, ShortcutsHelp],
  templateUrl: "./app.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class App {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly bridge = inject(CanvasBridge);
  private readonly saver = inject(DesignSaver);
  private readonly status = inject(StatusLine);
  protected readonly auth = inject(AuthStore);
  protected readonly session = inject(DesignSession);
  protected readonly dialogs = inject(OpenDialogs);
  protected readonly preview = inject(PreviewState);
  protected readonly shortcuts = inject(ShortcutService);
  private readonly adding = inject(AddCommands);

  protected readonly isMac = IS_MAC;
  protected readonly showNew = signal(false);

  constructor() {
    void this.auth.check();
    setInterval(() => void this.saver.writeRecovery(), RECOVERY_EVERY_MS);
    this.holdBackClosing(inject(ExportFlow), inject(UnfinishedEntry));
    this.listenToKeys(inject(BoardZoom));
  }

  /** The main process keeps the window open while there is unsaved work, an entry or an export, and asks here first. */
  private holdBackClosing(exports: ExportFlow, unfinished: UnfinishedEntry): void {
    effect(() => void this.platform.setEditorDirty?.((this.session.view() === "editor" && (this.bridge.dirty() || this.bridge.isUnderWay())) || unfinished.at() !== null || exports.running()));
    this.platform.onCloseRequested?.(() => afterEntry(document, async () => {
      if (!(await exports.mayClose())) return;
      await this.session.closeWindow();
      // After "Cancel" it is still there.
      exports.stay();
    }));
  }

  protected addQrCode({ svg, text }: { svg: string; text: string }): void {
    this.dialogs.qr.set(false);
    void this.adding.addQrCode(svg, text);
  }

  private listenToKeys(zoom: BoardZoom): void {
    this.shortcuts.attach({
      save: () => void this.saver.save(),
      addText: () => void this.adding.addText(),
      zoomIn: () => zoom.in(),
      zoomOut: () => zoom.out(),
      zoomFit: () => zoom.fit(),
      zoomActual: () => zoom.actual(),
      failed: (error) => this.status.failed("That did not work", error),
      showHelp: () => this.shortcuts.helpOpen.set(true),
      isEditor: () => this.session.view() === "editor",
    });
  }
}
