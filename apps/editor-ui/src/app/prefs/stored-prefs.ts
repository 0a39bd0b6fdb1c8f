export type Theme = "system" | "light" | "dark";

/** The sidebar's tools; null is a closed panel. */
const TABS = [null, "designs", "text", "images", "shapes", "video", "audio", "layers", "help"] as const;
export type SidebarTab = (typeof TABS)[number];

export const SIDEBAR_MIN = 200;
export const SIDEBAR_MAX = 520;
export const SIDEBAR_DEFAULT = 260;

export const clampWidth = (width: number): number => Math.min(SIDEBAR_MAX, Math.max(SIDEBAR_MIN, width));

export interface Prefs {
  /** Keys of the features that are switched off. */
  hidden?: string[];
  /** The person's own key combinations, by command. */
  shortcuts?: Record<string, string>;
  theme?: Theme;
  sidebarTab?: SidebarTab;
  sidebarWidth?: number;
  favourites?: Record<string, string[]>;
}

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === "object" && value !== null;
const texts = (value: unknown): string[] => (Array.isArray(value) ? value.filter((item) => typeof item === "string") : []);

/** Reads a stored record field by field, so that a damaged one costs only that choice. */
export function readPrefs(text: string | null): Prefs {
  let stored: unknown = null;
  try {
    stored = JSON.parse(text ?? "null");
  } catch {
    // What can't be read counts as nothing stored.
  }
  if (!isRecord(stored)) return {};

  const { hidden, shortcuts, theme, sidebarTab, sidebarWidth, favourites } = stored;
  return {
    hidden: texts(hidden),
    shortcuts: isRecord(shortcuts) ? Object.fromEntries(Object.entries(shortcuts).filter((entry): entry is [string, string] => typeof entry[1] === "string")) : {},
    theme: theme === "light" || theme === "dark" ? theme : "system",
    sidebarTab: TABS.includes(sidebarTab as SidebarTab) ? (sidebarTab as SidebarTab) : "layers",
    sidebarWidth: Number.isFinite(sidebarWidth) ? clampWidth(sidebarWidth as number) : SIDEBAR_DEFAULT,
    favourites: isRecord(favourites)
      ? Object.fromEntries(Object.entries(favourites).filter(([, ids]) => Array.isArray(ids)).map(([kind, ids]) => [kind, texts(ids)]))
      : {},
  };
}
