import { ChangeDetectionStrategy, Component, inject } from "@angular/core";
import { ExportFlow } from "../export/export-flow";
import { ExportMenu } from "../export/export-menu.component";
import { AddCommands } from "../session/add-commands";
import { DesignSaver } from "../session/design-saver";
import { DesignSession } from "../session/design-session";
import { OpenDialogs } from "../session/open-dialogs";
import { StatusLine } from "../session/status-line";
import { ShortcutService } from "../shortcuts/shortcuts.service";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { Drawn } from "../ui/drawn";
import { Icon } from "../ui/icon.component";

/** The header while a design is open. A control whose operation the host doesn't offer is left out. */
@Component({
  selector: "header[wenuEditorHeader]",
  imports: [Drawn, ExportMenu, Icon],
  templateUrl: "./editor-header.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EditorHeader {
  protected readonly platform = inject(PLATFORM_BRIDGE);
  protected readonly store = inject(DesignStore);
  protected readonly bridge = inject(CanvasBridge);
  protected readonly session = inject(DesignSession);
  protected readonly saver = inject(DesignSaver);
  protected readonly adding = inject(AddCommands);
  protected readonly exports = inject(ExportFlow);
  protected readonly dialogs = inject(OpenDialogs);
  protected readonly status = inject(StatusLine);
  protected readonly shortcuts = inject(ShortcutService);

  protected undo(): void {
    void this.status.attempt("Could not undo", () => this.bridge.undo());
  }

  protected redo(): void {
    void this.status.attempt("Could not redo", () => this.bridge.redo());
  }
}
