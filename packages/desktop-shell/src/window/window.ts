import type { Protocol } from "devtools-protocol";
import { bytesReceived, type Connection } from "../browser/connection";
import type { VisibleLook } from "../page/script";
import { type Command, itemAt, shown } from "../menu/menu";
import type { MenuWindow } from "../menu/roles";
import type { Sites } from "../requests/site";
import type { MenuItem, MessageBoxOptions, PrintOptions, WindowOptions } from "../types";
import { windowInput } from "./input";
import { Listeners } from "./listeners";
import { Page } from "./page";
import { printToPdf } from "./print";

const LEVELS: Partial<Record<Protocol.Runtime.ConsoleAPICalledEvent["type"], "warn" | "error">> = { warning: "warn", error: "error", assert: "error" };

/** What a window needs of the browser that it lives in. */
export interface WindowHost {
  connection: Connection;
  sites: Sites;
  look: VisibleLook;
  /** The application's menu was asked for, or keys were pressed that may stand for an item of it. */
  onMenu(window: MenuWindow, what: "menu" | "key", detail: string): void;
  onBackground(colour: string): void;
}

export class BrowserWindow implements MenuWindow {
  private static captures: Promise<unknown> = Promise.resolve();

  readonly visible: boolean;
  readonly input;
  closed = false;
  private crashed = false;
  private throttled = true;
  private dialogWanted = () => {};
  /** Their own window, once they were opened. */
  private developerTools: string | null = null;
  /** The address that the shell is loading: no other document may replace the page. */
  private loading: string | null = null;
  /** The document that was given as text, kept for a reload. */
  private document: string | null = null;
  private guard: () => boolean = () => true;
  private externalLink: (url: string) => void = () => {};
  private readonly closing = new Listeners<[]>();
  private readonly crashing = new Listeners<[string]>();
  private readonly console = new Listeners<[{ level: "log" | "warn" | "error"; text: string }]>();

  readonly onClosed = this.closing.add;
  readonly onCrashed = this.crashing.add;
  readonly onConsole = this.console.add;

  private constructor(private readonly host: WindowHost, private readonly page: Page, { visible }: WindowOptions) {
    this.visible = visible;
    this.input = windowInput(page.session);
    page.session.on("Page.javascriptDialogOpening", (event) => this.answerDialog(event));
    page.session.on("Inspector.targetCrashed", () => this.crash("The page has crashed."));
    page.session.on("Runtime.consoleAPICalled", ({ type, args }) => {
      const text = args.map((arg) => arg.description ?? String(arg.value ?? arg.unserializableValue ?? arg.type)).join(" ");
      this.console.call({ level: LEVELS[type] ?? "log", text });
    });
  }

  static async open(host: WindowHost, targetId: string, options: WindowOptions): Promise<BrowserWindow> {
    const { sessionId } = await host.connection.browser.send("Target.attachToTarget", { targetId, flatten: true });
    const page = await Page.open(host.connection, sessionId, targetId, { bridge: options.bridge, visible: options.visible ? host.look : null, sites: host.sites });
    const window = new BrowserWindow(host, page, options);
    if (options.background) {
      const [r, g, b] = options.background;
      await page.session.send("Emulation.setDefaultBackgroundColorOverride", { color: { r, g, b } });
    }
    page.onNews = (what, detail) => {
      if (what === "link") window.externalLink(detail);
      else if (what === "wait") window.dialogWanted();
      else if (what === "background") host.onBackground(detail);
      else if (what === "chooser") page.openChooser().catch(() => {});
      else host.onMenu(window, what, detail);
    };
    return window;
  }

  get id(): string {
    return this.page.id;
  }

  mayShow(url: string): boolean {
    return url === this.loading;
  }

  loadFile(file: string): Promise<void> {
    return this.load(this.host.sites.addressOf(file));
  }

  async loadHtml(html: string, { allowScripts = false } = {}): Promise<void> {
    const address = this.host.sites.publishDocument(html, allowScripts);
    this.withdrawDocument();
    this.document = address;
    await this.load(address);
  }

  private withdrawDocument(): void {
    if (this.document) this.host.sites.withdraw(this.document);
  }

  async reload(): Promise<void> {
    if (!this.page.address) throw new Error("No page is loaded.");
    await this.load(this.page.address);
  }

  private async load(address: string): Promise<void> {
    this.crashed = false;
    this.loading = address;
    try {
      await this.page.load(address);
    } finally {
      this.loading = null;
    }
  }

  evaluate<T>(script: string, { userGesture = false } = {}): Promise<T> {
    return this.page.evaluate(script, userGesture) as Promise<T>;
  }

  /** Evaluates as if the person were in this window now: the clipboard answers nobody else. */
  async evaluateFocused<T>(script: string): Promise<T> {
    const { session } = this.page;
    await session.send("Emulation.setFocusEmulationEnabled", { enabled: true });
    try {
      return await this.evaluate<T>(script, { userGesture: true });
    } finally {
      await session.send("Emulation.setFocusEmulationEnabled", { enabled: !this.throttled });
    }
  }

  /** Bytes under an address that the page can fetch, for as long as the work takes. */
  async withBytes<T>(bytes: Uint8Array, work: (address: string) => Promise<T>): Promise<T> {
    const address = this.host.sites.publish(bytes);
    try {
      return await work(address);
    } finally {
      this.host.sites.withdraw(address);
    }
  }

  send(channel: string, payload?: unknown): void {
    // Nobody hears an event sent to a page that is gone.
    this.page.emit(channel, payload).catch(() => {});
  }

  async focus(): Promise<void> {
    await this.page.session.send("Page.bringToFront");
  }

  async getSize(): Promise<{ width: number; height: number }> {
    const { cssLayoutViewport } = await this.page.session.send("Page.getLayoutMetrics");
    return { width: cssLayoutViewport.clientWidth, height: cssLayoutViewport.clientHeight };
  }

  async setSize(width: number, height: number): Promise<void> {
    if (!this.visible) {
      await this.page.session.send("Emulation.setDeviceMetricsOverride", { width, height, deviceScaleFactor: 1, mobile: false });
      return;
    }
    await this.setBounds({ width, height });
  }

  async setBackgroundThrottling(on: boolean): Promise<void> {
    this.throttled = on;
    await this.page.session.send("Emulation.setFocusEmulationEnabled", { enabled: !on });
  }

  async processorClock(): Promise<() => Promise<number>> {
    const { session } = this.page;
    const [{ requestId }] = await Promise.all([
      session.next("Network.requestWillBeSent", () => true),
      session.send("Network.enable"),
      this.evaluate('void fetch("data:,")'),
    ]);
    // A request is named after the process that makes it.
    const ownProcess = Number.parseInt(requestId);
    await session.send("Network.disable");
    const worked = async () => {
      const { processInfo } = await this.host.connection.browser.send("SystemInfo.getProcessInfo");
      return 1000 * (processInfo.find(({ id }) => id === ownProcess)?.cpuTime ?? 0);
    };
    const before = await worked();
    return async () => (await worked()) - before;
  }

  async capture(area?: { x: number; y: number; width: number; height: number }): Promise<Uint8Array> {
    if (this.visible) return this.takePicture(area);
    // Invisible windows are tabs of one: only the front one can be taken, so each has its turn.
    const turn = BrowserWindow.captures.then(async () => {
      await this.focus();
      return this.takePicture(area);
    });
    BrowserWindow.captures = turn.catch(() => {});
    return turn;
  }

  private async takePicture(area?: { x: number; y: number; width: number; height: number }): Promise<Uint8Array> {
    const { data } = await this.page.session.send("Page.captureScreenshot", { format: "png", clip: area && { ...area, scale: 1 } });
    return bytesReceived(data);
  }

  printToPdf(options?: PrintOptions): Promise<Uint8Array> {
    return printToPdf(this.page.session, options);
  }

  async close(): Promise<boolean> {
    if (!this.closed && !this.mayClose()) return false;
    await this.destroy();
    return true;
  }

  async destroy(): Promise<void> {
    if (this.closed) return;
    const closed = new Promise<void>((resolve) => this.onClosed(resolve));
    await this.host.connection.browser.send("Target.closeTarget", { targetId: this.id }).catch(() => {});
    // Nobody sees an invisible window go: the browser clears it away by itself.
    if (!this.visible) this.markClosed();
    await closed;
  }

  onClose(guard: () => boolean): void {
    this.guard = guard;
  }

  onExternalLink(listener: (url: string) => void): void {
    this.externalLink = listener;
  }

  async popupMenu(menu: MenuItem[], at?: { x: number; y: number }): Promise<string | null> {
    const item = await this.choose(menu, at);
    return item?.type === "role" ? null : item?.id ?? null;
  }

  async choose(menu: MenuItem[], at?: { x: number; y: number }): Promise<Command | null> {
    const path = await this.page.draw("menu", shown(menu), at);
    return path && itemAt(menu, path);
  }

  messageBox(options: MessageBoxOptions): Promise<number> {
    return this.page.draw("messageBox", options);
  }

  /** Keeps the page from being used while the system asks something for it; a click in it brings the dialog forward. */
  async whileWaiting<T>(dialog: (onStarted: (raise: () => void) => void) => Promise<T>): Promise<T> {
    await this.page.draw("wait", true);
    try {
      return await dialog((raise) => (this.dialogWanted = raise));
    } finally {
      // The page may have gone meanwhile.
      await this.page.draw("wait", false).catch(() => {});
    }
  }

  minimize(): Promise<void> {
    return this.setBounds({ windowState: "minimized" });
  }

  async toggleFullscreen(): Promise<void> {
    const { bounds } = await this.page.session.send("Browser.getWindowForTarget");
    await this.setBounds({ windowState: bounds.windowState === "fullscreen" ? "normal" : "fullscreen" });
  }

  async toggleDeveloperTools(): Promise<void> {
    const { browser } = this.host.connection;
    const open = this.developerTools;
    this.developerTools = null;
    // A window that the person has closed already can't be closed again: then a new one is wanted.
    if (open && await browser.send("Target.closeTarget", { targetId: open }).then(() => true, () => false)) return;
    this.developerTools = (await browser.send("Target.openDevTools", { targetId: this.id })).targetId;
  }

  private async setBounds(bounds: Protocol.Browser.Bounds): Promise<void> {
    const { windowId } = await this.page.session.send("Browser.getWindowForTarget");
    await this.page.session.send("Browser.setWindowBounds", { windowId, bounds });
  }

  /** The window is gone from the screen, or its browser has ended. */
  markClosed(): void {
    if (this.closed) return;
    this.closed = true;
    this.withdrawDocument();
    this.closing.call();
  }

  crash(reason: string): void {
    if (this.crashed || this.closed) return;
    this.crashed = true;
    this.page.session.rejectPending(reason);
    this.crashing.call(reason);
  }

  private mayClose(): boolean {
    return this.crashed || this.guard();
  }

  /** The close button asks the page first, and the page always holds: so the guard decides. */
  private answerDialog({ type }: Protocol.Page.JavascriptDialogOpeningEvent): void {
    if (type !== "beforeunload" && this.visible) return;
    const accept = type === "beforeunload" && (this.loading !== null || this.mayClose());
    void this.page.session.send("Page.handleJavaScriptDialog", { accept }).catch(() => {});
  }
}
