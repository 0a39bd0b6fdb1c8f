/*
 * Shows a menu and its submenus in one modal panel and answers with the indexes that lead to the
 * chosen item. Open menus form a stack of levels, the deepest last. Pointer and keys share the
 * same functions: they cut the stack back to one level, move the focus there and open the next
 * submenu. The focus is the only record of the current row. Whatever ends the menu goes through
 * one function, which closes the panel and settles the promise, with null when nothing was chosen.
 */
import type { Surface } from "./surface";

/** A menu as the page draws it: words only. */
export type ShownItem = "separator" | { label: string; enabled: boolean; keys?: string; submenu?: ShownItem[] };

/** Answers the numbers that lead to the chosen item, or null. */
export type ShowMenu = (items: ShownItem[], at?: { x: number; y: number }) => Promise<number[] | null>;

/** Runs in pages, as text: it may use nothing from outside itself. */
export function menus(surface: Surface): ShowMenu {
  // `path` holds the indexes that led to this menu, so it is empty for the first one. A row's
  // answer is its menu's path plus its own index.
  interface Level {
    list: HTMLElement;
    items: ShownItem[];
    path: number[];
  }
  let pointer = { x: 8, y: 8 };
  const follow = ({ clientX: x, clientY: y }: MouseEvent) => void (pointer = { x, y });
  // Captured at the window, the position is noted even if a handler deeper in the page stops the
  // event.
  addEventListener("pointerdown", follow, true);
  addEventListener("contextmenu", follow, true);

  // Shared by all calls: ends the menu that is open, whose promise then resolves to null.
  let leaveOpen = () => {};
  return (items, at = pointer) =>
    new Promise((resolve) => {
      // A double click of the right button asks for two.
      leaveOpen();
      const panel = document.createElement("dialog");
      panel.className = "menus";
      const levels: Level[] = [];
      // Separators and disabled rows are left out, so a position in this list is not an index into
      // `items`. That one is in the row's `data-index`.
      const rows = ({ list }: Level) => [...list.querySelectorAll<HTMLElement>("[role=menuitem]:not([aria-disabled])")];
      const itemOf = ({ items }: Level, row: HTMLElement) => items[Number(row.dataset["index"])] as Exclude<ShownItem, "separator">;

      function open(items: ShownItem[], path: number[], place: (width: number, height: number) => { x: number; y: number }): void {
        const list = document.createElement("div");
        list.role = "menu";
        list.append(...items.map(row));
        panel.append(list);
        levels.push({ list, items, path });
        const { x, y } = place(list.offsetWidth, list.offsetHeight);
        // Keeps 4 pixels free at the edge: a list 180 wide, asked for at 700 in a window of 800,
        // lands at 616. If it is wider than the window, the outer `max` wins and its start stays
        // visible.
        list.style.left = `${Math.max(4, Math.min(x, innerWidth - list.offsetWidth - 4))}px`;
        list.style.top = `${Math.max(4, Math.min(y, innerHeight - list.offsetHeight - 4))}px`;
      }

      function row(item: ShownItem, index: number): HTMLElement {
        const row = document.createElement("div");
        if (item === "separator") return Object.assign(row, { role: "separator" });
        row.role = "menuitem";
        row.tabIndex = -1;
        row.dataset["index"] = String(index);
        row.append(Object.assign(document.createElement("span"), { textContent: item.label }));
        if (item.keys) row.append(Object.assign(document.createElement("kbd"), { textContent: item.keys }));
        if (!item.enabled) row.ariaDisabled = "true";
        if (item.submenu) row.ariaHasPopup = "menu";
        return row;
      }

      /** The row under the pointer or the focus, and the menu that it stands in. */
      function find(target: EventTarget | null): [Level, HTMLElement] | null {
        const row = (target as HTMLElement | null)?.closest<HTMLElement>("[role=menuitem]");
        const level = row && levels.find(({ list }) => list === row.parentElement);
        return level ? [level, row] : null;
      }

      function focus(level: Level, row?: HTMLElement): void {
        // The level must still be on the stack, or the loop would empty it and fail.
        while (levels.at(-1) !== level) levels.pop()!.list.remove();
        for (const other of rows(level)) other.ariaExpanded = null;
        row?.focus();
      }

      function point(level: Level, row: HTMLElement, enter = false): void {
        focus(level, row);
        const { submenu } = itemOf(level, row);
        if (!submenu || row.ariaDisabled) return;
        row.ariaExpanded = "true";
        const { left, right, top } = row.getBoundingClientRect();
        // Opens to the left where the right side is too narrow: for a row from 520 to 700 in a
        // window of 800, a submenu 180 wide starts at 340.
        open(submenu, [...level.path, Number(row.dataset["index"])], (width) => ({ x: right + width > innerWidth ? left - width : right, y: top - 5 }));
        if (enter) rows(levels.at(-1)!)[0]?.focus();
      }

      function choose(level: Level, row: HTMLElement): void {
        if (row.ariaDisabled) return;
        if (itemOf(level, row).submenu) point(level, row, true);
        else end([...level.path, Number(row.dataset["index"])]);
      }

      panel.onpointermove = ({ target }) => {
        const found = find(target);
        // Without this test each small move would build the submenu anew, and coming back from it
        // to its parent row would close it.
        if (found && !found[1].matches(":focus, [aria-expanded]")) point(...found);
      };
      let isPressed = false;
      // Pressed on the way in and let go on an item, or clicked: both choose. A hand that only shook while it opened the menu doesn't.
      panel.onpointerup = ({ target, clientX, clientY }) => {
        const found = find(target);
        if (found && (isPressed || Math.hypot(clientX - pointer.x, clientY - pointer.y) > 10)) choose(...found);
      };
      panel.onpointerdown = ({ target }) => {
        isPressed = true;
        if (target === panel) end(null);
      };
      panel.oncontextmenu = (event) => event.preventDefault();
      panel.oncancel = () => end(null);
      const leave = () => end(null);
      leaveOpen = leave;
      addEventListener("blur", leave);

      const close = surface.show(panel, (event) => {
        event.preventDefault();
        const focused = find(panel.querySelector("[role=menuitem]:focus"));
        const level = focused?.[0] ?? levels.at(-1)!;
        const choices = rows(level);
        const at = focused ? choices.indexOf(focused[1]) : -1;
        // With three rows, down from the last gives 3 % 3 = 0, and up from the first gives -1,
        // which `at` reads as the last. Without rows nothing gets the focus.
        const go = (index: number) => focus(level, choices.at(index % choices.length));
        const { key } = event;
        if (key === "Escape" || key === "ArrowLeft") {
          const parent = levels[levels.indexOf(level) - 1];
          if (parent) focus(parent, parent.list.querySelector<HTMLElement>("[aria-expanded]")!);
          else if (key === "Escape") end(null);
        } else if (key === "ArrowDown") go(at + 1);
        else if (key === "ArrowUp") go(Math.max(at, 0) - 1);
        else if (key === "Home") go(0);
        else if (key === "End") go(-1);
        else if (key === "Tab" || key === "F10") end(null);
        else if (focused && !event.repeat && (key === "Enter" || key === " ")) choose(...focused);
        else if (focused && key === "ArrowRight" && itemOf(...focused).submenu) choose(...focused);
        else if (key.length === 1) {
          const begins = (row: HTMLElement) => row.textContent!.toLowerCase().startsWith(key.toLowerCase());
          // The search starts after the focused row and comes to that row last, so the same letter
          // again walks through the matches.
          [...choices.slice(at + 1), ...choices.slice(0, at + 1)].find(begins)?.focus();
        }
      });
      // Only after `surface.show`: a list in a closed dialog has no size to be placed by.
      open(items, [], () => ({ x: at.x + 1, y: at.y + 1 }));
      rows(levels[0]!)[0]?.focus();

      // Must run once per menu, so the blur listener and `leaveOpen` are dropped before the panel
      // closes.
      function end(path: number[] | null): void {
        removeEventListener("blur", leave);
        leaveOpen = () => {};
        close();
        resolve(path);
      }
    });
}
