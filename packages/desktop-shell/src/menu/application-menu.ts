import type { MenuItem } from "../types";
import { type Command, editingPart, itemFor } from "./menu";
import { type MenuWindow, ROLES } from "./roles";

/** The keyboard, or what of the page was clicked. */
export type MenuOrigin = "keyboard" | "text" | "page";

/** The application's one menu: a key or a right click opens it over the page. */
export class ApplicationMenu {
  items: MenuItem[] = [];

  constructor(private readonly quit: () => Promise<void>) {}

  async open(window: MenuWindow, from: MenuOrigin): Promise<void> {
    if (this.items.length === 0) return;
    const item = await window.choose(from === "text" ? editingPart(this.items) : this.items, from === "keyboard" ? { x: 8, y: 8 } : undefined);
    if (item) await this.run(item, window);
  }

  async press(window: MenuWindow, keys: string): Promise<void> {
    const item = itemFor(this.items, keys);
    if (item) await this.run(item, window);
  }

  private async run(item: Command, window: MenuWindow): Promise<void> {
    if (item.type === "role") await ROLES[item.role].run(window, this.quit);
    else item.run?.();
  }
}
