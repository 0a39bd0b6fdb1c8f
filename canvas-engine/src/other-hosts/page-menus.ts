/** An entry of a menu: something to choose, or a menu of its own. */
export interface MenuItem {
  name: string;
  icon?: string;
  /** Both are asked each time the menu opens. */
  disabled?: () => boolean;
  visible?: () => boolean;
  items?: Record<string, MenuItem>;
}

/** The menus that a host's page can bind to its elements. */
export interface PageMenus {
  unbind(selector: string): void;
  bind(menu: { selector: string; className: string; items: Record<string, MenuItem>; choose: (key: string) => void }): void;
}

declare global {
  /** Absent where a host shows no menus in the page. */
  var zunPageMenus: PageMenus | undefined;
}
