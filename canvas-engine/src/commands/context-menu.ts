import type { Canvas, XY } from "../model";
import type { Action } from "./action";
import { Order, Rotate } from "./arrange-actions";
import { Copy, Cut, Delete, Duplicate, Paste, PasteHere } from "./clipboard-actions";
import { FakerWenu } from "./faker-wenu";
import { Invoker } from "./invoker";
import { menuItems } from "./menu-items";
import type { OrderType } from "./order-command";
import "./page-menus";

declare module "../model" {
  interface Canvas {
    /** Where the canvas's menu was opened last, in design units. */
    contextMenuPoint?: XY;
  }
}

const CANVAS = ".upper-canvas";

const clipboardActions = { cut: Cut, copy: Copy, paste: Paste, paste_here: PasteHere, duplicate: Duplicate, delete: Delete };

/** The engine's commands on what is selected, for hosts and for the menu on the canvas. */
export class ContextMenu {
  private readonly invoker = new Invoker();
  /** A host may attach one that lets a person pick a date for an element. */
  canvasManagerService: { showSelectCalendar(): void } | undefined;

  copy(canvas: Canvas): void {
    void new Copy(canvas, this.invoker).execute();
  }

  cut(canvas: Canvas): void {
    void new Cut(canvas, this.invoker).execute();
  }

  /** Settles when the copy is on the canvas and announced. */
  paste(canvas: Canvas): Promise<void> {
    return new Paste(canvas, this.invoker).execute();
  }

  duplicate(canvas: Canvas): Promise<void> {
    return new Duplicate(canvas, this.invoker).execute();
  }

  delete(canvas: Canvas): void {
    void new Delete(canvas, this.invoker).execute();
  }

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
