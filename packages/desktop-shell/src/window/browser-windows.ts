import type { Protocol } from "devtools-protocol";
import { Browser } from "../browser/browser";
import { answerRequests } from "../requests/answer";
import { route } from "../requests/router";
import { Sites } from "../requests/site";
import type { SchemeHandler, WindowOptions } from "../types";
import { BrowserWindow, type WindowHost } from "./window";

export interface BrowserWindowsOptions extends Pick<WindowHost, "look" | "onMenu" | "onBackground"> {
  /** Names the pages' own address. */
  name: string;
  program: string;
  /** A folder for what the browser writes beside its profile; it goes with the shell. */
  scratch: string;
  schemes: Record<string, SchemeHandler>;
  mayLeave(url: string): boolean;
  /** The flags to start the browser with, its profile prepared. */
  flags(first: WindowOptions): string[];
}

/** The windows of one browser process, which starts with the first of them. */
export abstract class BrowserWindows {
  readonly windows = new Map<string, BrowserWindow>();
  protected readonly sites: Sites;
  private running: Promise<Browser> | null = null;
  private hasEnded = false;

  constructor(protected readonly options: BrowserWindowsOptions) {
    this.sites = new Sites(options.name, Object.keys(options.schemes));
  }

  async open(options: WindowOptions): Promise<BrowserWindow> {
    // What was at work when the application ended may go on for a moment: a new browser would outlive it.
    if (this.hasEnded) throw new Error("The application has ended.");
    const first = !this.running;
    const browser = await (this.running ??= this.startOnce(options));
    const targetId = await this.target(browser, options, first);
    const window = await BrowserWindow.open({ ...this.options, connection: browser.connection, sites: this.sites }, targetId, options);
    this.windows.set(targetId, window);
    window.onClosed(() => this.windows.delete(targetId));
    return window;
  }

  /** Ends the browser, whatever its pages say. */
  async end(): Promise<void> {
    this.hasEnded = true;
    const browser = await this.running?.catch(() => null);
    await browser?.end();
  }

  /** The page that the window shows. */
  protected abstract target(browser: Browser, options: WindowOptions, first: boolean): Promise<string>;

  /** A window that the shell hasn't opened: a page or the browser itself has. */
  protected isStray({ openerId }: Protocol.Target.TargetInfo): boolean {
    return openerId !== undefined;
  }

  /** What keeps a browser from starting, such as a full disk, may have gone by the next window. */
  private startOnce(first: WindowOptions): Promise<Browser> {
    return this.start(first).catch((error) => {
      this.running = null;
      throw error;
    });
  }

  private async start(first: WindowOptions): Promise<Browser> {
    const browser = Browser.start(this.options.program, this.options.flags(first), this.options.scratch);
    void browser.exited.then(() => {
      this.running = null;
      for (const window of this.windows.values()) {
        window.crash("The browser has ended.");
        window.markClosed();
      }
    });
    browser.session.on("Target.targetCreated", ({ targetInfo }) => {
      if (this.isStray(targetInfo)) void browser.session.send("Target.closeTarget", { targetId: targetInfo.targetId }).catch(() => {});
    });
    browser.session.on("Target.targetDestroyed", ({ targetId }) => this.windows.get(targetId)?.markClosed());
    const { schemes, mayLeave } = this.options;
    const mayNavigate = (frame: string, url: string) => this.windows.get(frame)?.mayShow(url) ?? true;
    await Promise.all([
      answerRequests(browser.session, route({ sites: this.sites, schemes, mayLeave, mayNavigate })),
      browser.session.send("Target.setDiscoverTargets", { discover: true }),
      browser.session.send("Browser.setDownloadBehavior", { behavior: "deny" }),
      // Every other permission is refused without a question.
      browser.session.send("Browser.grantPermissions", { permissions: ["clipboardReadWrite", "clipboardSanitizedWrite"] }),
    ]);
    return browser;
  }
}
