import type { Action } from "../commands/action";
import { Copy, Cut, Delete, Duplicate, Paste, PasteHere } from "../commands/clipboard-actions";
import { ElementCommands } from "../commands/element-commands";
import type { OrderType } from "../commands/order-command";
import type { Canvas, XY } from "../model";
import { Order, Rotate } from "./arrange-actions";
import { FakerWenu } from "./faker-wenu";
import { menuItems } from "./menu-items";
import "./page-menus";

declare module "../model" {
  interface Canvas {
    /** Where the canvas's menu was opened last, in design units. */
    contextMenuPoint?: XY;
  }
}

const CANVAS = ".upper-canvas";

const clipboardActions = { cut: Cut, copy: Copy, paste: Paste, paste_here: PasteHere, duplicate: Duplicate, delete: Delete };

/** The commands on what is selected, and the menu that offers them on the canvas. */
export class ContextMenu extends ElementCommands {
  /** A host may attach one that lets a person pick a date for an element. */
  canvasManagerService: { showSelectCalendar(): void } | undefined;

  /** Shows the menu on the canvas, where the host's page has menus. */
  register(canvas: Canvas): void {
    const menus = globalThis.zunPageMenus;
    if (!menus) return;
    canvas.on("contextmenu", ({ e }) => {
      canvas.contextMenuPoint = canvas.getScenePoint(e as MouseEvent);
    });
    document.body.addEventListener("mousedown", keepInMenu);
    menus.unbind(CANVAS);
    menus.bind({ selector: CANVAS, className: "canvas-menu", items: menuItems(canvas), choose: (key) => this.choose(key, canvas) });
  }

  private choose(key: string, canvas: Canvas): void {
    if (key === "calendar") this.canvasManagerService?.showSelectCalendar();
    else void this.actionOf(key, canvas)?.execute();
  }

  private actionOf(key: string, canvas: Canvas): Action | undefined {
    if (key in clipboardActions) return new clipboardActions[key as keyof typeof clipboardActions](canvas, this.invoker);
    if (key.startsWith("rotate_")) return new Rotate(canvas, this.invoker, Number(key.split("_")[1]));
    if (key.startsWith("order_")) return new Order(canvas, this.invoker, key.replace("order_", "") as OrderType);
    if (key.startsWith("faker_to_page_")) return new FakerWenu(canvas, this.invoker, key.replace("faker_to_page_", ""));
    return undefined;
  }
}

/** A press in an open menu isn't meant for what lies beneath it. */
function keepInMenu(event: MouseEvent) {
  if ((event.target as Element).closest(".context-menu-list")) event.stopPropagation();
}
