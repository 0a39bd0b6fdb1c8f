import type { ShownItem } from "../page/menu";
import type { MenuItem } from "../types";
import { ROLES } from "./roles";

export type Command = Exclude<MenuItem, { type: "separator" }>;

const labelOf = (item: Command) => (item.type === "role" ? item.label ?? ROLES[item.role].label : item.label);
const keysOf = (item: Command) => (item.type === "role" ? ROLES[item.role].accelerator : item.accelerator)?.replace("CmdOrCtrl", process.platform === "darwin" ? "Meta" : "Ctrl");
const submenuOf = (item: MenuItem) => (item.type === "separator" || item.type === "role" ? undefined : item.submenu);

/** What the page draws of a menu. */
export function shown(menu: MenuItem[]): ShownItem[] {
  return menu.map((item) => {
    if (item.type === "separator") return "separator";
    const submenu = submenuOf(item);
    return { label: labelOf(item), enabled: item.type === "role" || item.enabled !== false, keys: keysOf(item), submenu: submenu && shown(submenu) };
  });
}

export function itemAt(menu: MenuItem[], path: number[]): Command {
  const [first = 0, ...rest] = path;
  const item = menu[first] as Command;
  return rest.length > 0 ? itemAt(submenuOf(item) ?? [], rest) : item;
}

/** The item that a pressed combination of keys stands for. */
export function itemFor(menu: MenuItem[], keys: string): Command | null {
  for (const item of menu) {
    if (item.type === "separator") continue;
    const found = itemFor(submenuOf(item) ?? [], keys);
    if (found) return found;
    if (keysOf(item) === keys && !(item.type === "role" && ROLES[item.role].heardByPage)) return item;
  }
  return null;
}

/** The submenu that edits texts, for a click into one. */
export const editingPart = (menu: MenuItem[]): MenuItem[] =>
  menu.map(submenuOf).find((submenu) => submenu?.some((item) => item.type === "role" && item.role === "paste")) ?? menu;
