/**
 * What an application asks of the shell. `createShell` answers a `Shell`; everything else hangs off it.
 * Values that cross to a page and back are records, lists, texts, numbers, booleans, null and
 * byte arrays (`Uint8Array`) at any depth, always copied.
 */

export interface ShellOptions {
  /** Names the window's class, the pages' own address and the temporary folders. */
  appId: string;
  /** The window's and the dialogs' title. */
  appName: string;
  version: string;
  /** A PNG file shown as the window's icon. */
  icon?: string;
  /** Where the browser keeps its profile (preferences of pages live in it). */
  userDataDir: string;
  /** Keep the profile apart and throw it away at the end, as unattended runs need. */
  temporaryProfile?: boolean;
  /** Custom schemes that pages may load like http: pictures, media, fonts, fetch, SVG references. */
  schemes?: Record<string, SchemeHandler>;
  /** How menus and message boxes look. */
  look?: Look;
  /** The browser's program; found on the PATH when left out. */
  browser?: string;
  /** Where messages of the shell itself go; the console when left out. */
  log?: (line: string) => void;
}

/** CSS values, which may name variables of the page: so menus and boxes change with its theme. */
export interface Look {
  font?: string;
  surface?: string;
  text?: string;
  quietText?: string;
  line?: string;
  control?: string;
  /** Behind what the pointer or the keyboard is on. */
  pointed?: string;
  accent?: string;
  accentText?: string;
  danger?: string;
  focus?: string;
  scrim?: string;
  shadow?: string;
}

export interface SchemeRequest {
  /** The URL as the page wrote it: `scheme://host/path?query`. */
  url: string;
  method: string;
  /** Names in lower case. */
  headers: Record<string, string>;
}

export interface SchemeResponse {
  status: number;
  headers: Record<string, string>;
  /** A stream is read only as far as the page wants it. */
  body?: Uint8Array | string | NodeJS.ReadableStream | null;
}

export type SchemeHandler = (request: SchemeRequest) => SchemeResponse | Promise<SchemeResponse>;

export interface Shell {
  readonly versions: { shell: string; browser: string };
  readonly clipboard: Clipboard;
  readonly dialogs: Dialogs;
  readonly desktop: Desktop;
  readonly images: Images;

  createWindow(options: WindowOptions): Promise<ShellWindow>;
  /** Every window, the invisible ones included. */
  windows(): ShellWindow[];

  /** Asked for every http and https request of any page; true lets it through. Nothing passes until set. */
  filterRequests(allow: (url: string) => boolean): void;
  /** Clears the local storage of all pages, before the first window is made. */
  clearLocalStorage(): Promise<void>;
  /** F10, Alt or a right click opens it in visible windows. */
  setApplicationMenu(menu: MenuItem[]): void;

  /** The last visible window has closed. */
  onAllWindowsClosed(listener: () => void): () => void;
  /** Asks every visible window to close, as its close button does; the app goes on when one declines. */
  quit(): Promise<void>;
  /** Ends every browser process and removes temporary folders; asks nothing. Safe to call twice. */
  dispose(): Promise<void>;
}

/** Red, green and blue, from 0 to 255. */
export type Colour = [number, number, number];

export interface WindowOptions {
  /**
   * False: an invisible window that plays media by itself, for rendering and measuring. Its timers keep their pace, but
   * while it draws it gets one or two animation frames a second: work there has to wait for none.
   */
  visible: boolean;
  title?: string;
  width: number;
  height: number;
  /** Shows until the page paints, unless the window had another when it was last open. */
  background?: Colour;
  /** Request channels that the page's bridge may call; without it the page has no bridge. */
  bridge?: BridgeDefinition;
}

export interface BridgeDefinition {
  /** The page's global that holds the bridge. */
  global: string;
  /** Method name to request channel. */
  methods: Record<string, string>;
  /** Subscription method name to event channel: takes a listener, answers a function that detaches it. */
  events: Record<string, string>;
  /** Name of the method that answers the disk path of a dropped or chosen file, or a promise of it. */
  pathForFile?: string;
  /** Arguments as the methods were called; what it answers or throws settles the page's promise. */
  handle(channel: string, args: unknown[]): unknown | Promise<unknown>;
}

export interface ShellWindow {
  readonly visible: boolean;
  readonly closed: boolean;

  /** Loads a file of the disk (its folder is served beside it) and waits until it has loaded. */
  loadFile(file: string): Promise<void>;
  loadHtml(html: string, options?: { allowScripts?: boolean }): Promise<void>;
  reload(): Promise<void>;
  /** Evaluates in the page's own scope; a promise is awaited; a thrown error rejects with its message. */
  evaluate<T = unknown>(script: string, options?: { userGesture?: boolean }): Promise<T>;
  /** Sends an event to the bridge's subscribers; lost when nobody listens. */
  send(channel: string, payload?: unknown): void;

  focus(): Promise<void>;
  getSize(): Promise<{ width: number; height: number }>;
  setSize(width: number, height: number): Promise<void>;
  /** Off: timers and frames keep their pace while the window is hidden or behind others. */
  setBackgroundThrottling(on: boolean): Promise<void>;
  /** Real input events, as a person's mouse and keyboard make them. */
  readonly input: Input;

  /** Counts from now on how many milliseconds the processor works for this page, also while the page hangs. */
  processorClock(): Promise<() => Promise<number>>;

  /** PNG bytes of the window or of a part of it, in page pixels. */
  capture(area?: { x: number; y: number; width: number; height: number }): Promise<Uint8Array>;
  printToPdf(options?: PrintOptions): Promise<Uint8Array>;

  /** Asks to close: `onClose` may hold it. Answers whether the window closed. */
  close(): Promise<boolean>;
  /** Closes without asking. */
  destroy(): Promise<void>;
  /** Called for every attempt to close; false keeps the window open. A crashed page is not asked. */
  onClose(guard: () => boolean): void;
  onClosed(listener: () => void): () => void;
  onCrashed(listener: (reason: string) => void): () => void;
  onConsole(listener: (message: { level: "log" | "warn" | "error"; text: string }) => void): () => void;
  /** Links that lead out of the app: called instead of navigating or opening a window. */
  onExternalLink(listener: (url: string) => void): void;

  /** Opens a menu at the pointer, drawn in the app's look; null when dismissed. */
  popupMenu(menu: MenuItem[], at?: { x: number; y: number }): Promise<string | null>;
  /** Draws a message box over the page; answers the index of the chosen button. */
  messageBox(options: MessageBoxOptions): Promise<number>;
}

export interface PrintOptions {
  /** In inches; the document's own @page size wins when `preferCssPageSize` is true. */
  width?: number;
  height?: number;
  preferCssPageSize?: boolean;
  printBackground?: boolean;
}

export interface Input {
  mouse(event: { type: "move" | "down" | "up"; x: number; y: number; button?: "left" | "right" | "middle"; clickCount?: number; modifiers?: Modifier[] }): Promise<void>;
  wheel(event: { x: number; y: number; deltaX?: number; deltaY?: number; modifiers?: Modifier[] }): Promise<void>;
  /** A physical key such as "KeyA" or "Delete", pressed and let go. */
  key(code: string, modifiers?: Modifier[]): Promise<void>;
  /** Types text into the focused field. */
  text(text: string): Promise<void>;
}
export type Modifier = "shift" | "control" | "alt" | "meta";

export interface MessageBoxOptions {
  kind?: "info" | "question" | "warning" | "error";
  title?: string;
  message: string;
  detail?: string;
  buttons: string[];
  /** Index of the button that Enter presses; the first when left out. */
  defaultButton?: number;
  /** Index answered by Escape; the last when left out. */
  cancelButton?: number;
}

export type MenuItem =
  | { type: "separator" }
  | {
      type?: "command";
      /** What `popupMenu` answers. */
      id?: string;
      label: string;
      enabled?: boolean;
      /** Shown beside the label and, in the application menu, listened for: "CmdOrCtrl+C". */
      accelerator?: string;
      submenu?: MenuItem[];
      /** Called when chosen from the application menu. */
      run?: () => void;
    }
  /** What the platform itself does. */
  | { type: "role"; role: "quit" | "close" | "undo" | "redo" | "cut" | "copy" | "paste" | "selectAll" | "minimize" | "fullscreen" | "developerTools"; label?: string };

export interface FileFilter {
  name: string;
  /** Without the dot; "*" for all. */
  extensions: string[];
}

/** The system's own file dialogs, attached to the window. A dialog that can't be shown rejects. */
export interface Dialogs {
  open(owner: ShellWindow | null, options: { title?: string; button?: string; filters?: FileFilter[]; multiple?: boolean; defaultPath?: string }): Promise<string[] | null>;
  save(owner: ShellWindow | null, options: { title?: string; button?: string; filters?: FileFilter[]; defaultPath?: string }): Promise<string | null>;
}

export interface Clipboard {
  readText(): Promise<string>;
  writeText(text: string): Promise<void>;
  /** PNG bytes, or null when it holds no picture. */
  readImage(): Promise<{ png: Uint8Array; width: number; height: number } | null>;
  writeImage(png: Uint8Array): Promise<void>;
  /** Takes a picture off it. Words stay, those beside a picture too, as spreadsheets copy them. */
  dropImage(): Promise<void>;
  clear(): Promise<void>;
}

export interface Desktop {
  /** Selects the file in the system's file browser, never opens it. */
  showFile(file: string): Promise<void>;
  openFolder(folder: string): Promise<void>;
  /** In the system's web browser; the caller decides which addresses may. */
  openAddress(url: string): Promise<void>;
}

export interface Images {
  /** Pixels as RGBA rows; null when the bytes are no picture. */
  decode(bytes: Uint8Array): Promise<{ width: number; height: number; rgba: Uint8Array } | null>;
  encodePng(picture: { width: number; height: number; rgba: Uint8Array }): Promise<Uint8Array>;
}

/** Where this system keeps things. */
export interface SystemPaths {
  home: string;
  downloads: string;
  temp: string;
  /** The system's folder for application data. */
  applicationData: string;
}

/** One process for each folder that holds a person's work. */
export interface Instance {
  /** A later start on the same folder was told of this one and has ended; bring the window to the front. */
  onSecondStart(listener: (args: string[]) => void): void;
  release(): void;
}

/** Null when another process holds the folder; it has been told unless `quiet`. */
export type ClaimInstance = (folder: string, args: string[], options?: { quiet?: boolean }) => Promise<Instance | null>;
