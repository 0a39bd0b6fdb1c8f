import { Directive, ElementRef, inject } from "@angular/core";
import type { ContextMenuCommand } from "@wenucraft/bridge";
import { AddCommands } from "../session/add-commands";
import { OpenDialogs } from "../session/open-dialogs";
import { StatusLine } from "../session/status-line";
import { CanvasBridge, type PageAlignment } from "../state/canvas-bridge";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";

const isAlignment = (command: ContextMenuCommand): command is `align:${PageAlignment}` => command.startsWith("align:");

/** The menu of the right mouse button: the main process shows it, and its answer is carried out here. */
@Directive({ selector: "[wenuBoardMenu]" })
export class BoardMenu {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly bridge = inject(CanvasBridge);
  private readonly adding = inject(AddCommands);
  private readonly dialogs = inject(OpenDialogs);
  private readonly status = inject(StatusLine);

  constructor() {
    // The canvas keeps the event to itself once it has it.
    const board = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    board.addEventListener("contextmenu", (event) => void this.status.attempt("That did not work", () => this.open(event)), true);
  }

  private async open(event: MouseEvent): Promise<void> {
    const { showContextMenu } = this.platform;
    if (!showContextMenu) return;
    event.preventDefault();
    this.bridge.chooseUnderPointer(event);
    const command = await showContextMenu({
      hasSelection: this.bridge.selection() !== null,
      canPaste: Boolean(globalThis.zunCopyObject),
      canPasteStyle: this.bridge.styleClipboard() !== null,
      canFitText: this.bridge.canFitTextBox(),
    });
    if (command) await this.run(command);
  }

  private async run(command: ContextMenuCommand): Promise<void> {
    if (isAlignment(command)) this.bridge.alignToPage(command.slice("align:".length) as PageAlignment);
    else if (command === "export:object") this.dialogs.quickExport.set(true);
    else if (command === "text:fit") this.bridge.fitTextBox();
    else if (command === "style:copy") this.bridge.copyStyle();
    else if (command === "style:paste") this.bridge.pasteStyle();
    else if (command === "copy") this.bridge.copy();
    else if (command === "cut") this.bridge.cut();
    else if (command === "paste") await this.adding.paste();
    else if (command === "duplicate") await this.bridge.duplicate();
    else if (command === "delete") this.bridge.deleteSelected();
    else this.bridge.order(command);
  }
}
