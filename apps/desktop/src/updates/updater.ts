/*
 * Holds the update state and moves it from idle through downloading to ready, or to available
 * where the app can't replace itself. A check reads the feed and starts a download without waiting
 * for it; success or failure arrives later as another state. State changes after construction pass
 * through one method, which also tells the page. The installed folder stays untouched until
 * finish, which must come last.
 */
import type { UpdateState } from "@wenucraft/bridge";
import { type App, sendToPage } from "../app";
import { fileUrl, isNewer, readFeed, type Release, updateFolder } from "./feed";
import { stageRelease, swapIn } from "./install";

const CHECK_EVERY_MS = 6 * 60 * 60 * 1000;
const FIRST_CHECK_MS = 10 * 1000;

/** Looks for newer versions, fetches them in the background and installs them when the app ends. */
export class Updater {
  /**
   * Replaced with a new object at a change, so a state answered earlier keeps its values.
   */
  state: UpdateState;
  private readonly feed: string;
  private readonly canInstall: boolean;
  private readonly on: boolean;
  /**
   * The look under way, shared by checks that overlap; null in between.
   */
  private checking: Promise<void> | null = null;

  constructor(private readonly app: App) {
    const { version, wenuSigned } = app.description;
    this.state = { status: "idle", current: version };
    this.feed = updateFolder(app.description);
    // On macOS only a build marked as signed may replace itself.
    this.canInstall = process.platform !== "darwin" || wenuSigned === true;
    const unattended = app.launch.mode === "smoke" || app.launch.selfTest;
    this.on = app.places.PACKAGED && !unattended && !process.env["WENU_NO_UPDATE"];
  }

  start(): void {
    if (!this.on) return;
    const check = () => void this.check();
    // unref keeps the timers from holding the process open.
    setTimeout(check, FIRST_CHECK_MS).unref();
    setInterval(check, CHECK_EVERY_MS).unref();
  }

  /** Answers once it is known whether there is an update; its download goes on behind the answer. */
  async check(): Promise<UpdateState> {
    // A second look during a download would clear the folder being staged, and one after it would
    // fetch again. A failure returns to idle, so later checks try anew.
    if (this.on && this.state.status !== "downloading" && this.state.status !== "ready") {
      this.checking ??= this.look().finally(() => (this.checking = null));
      await this.checking;
    }
    return this.state;
  }

  /** The address of the installer, when this build can't replace itself. */
  get downloadUrl(): string | null {
    const url = this.state.downloadUrl;
    // The slash matters: for a feed ending in "/feed" it lets "/feed/a.dmg" through, but not
    // "/feedback/a.dmg".
    return url?.startsWith(`${this.feed}/`) ? url : null;
  }

  /** Puts a fetched version in place. Called once nothing of the app is in use any more. */
  async finish(): Promise<void> {
    if (this.state.status === "ready") await swapIn(this.app.places.folder);
  }

  private async look(): Promise<void> {
    try {
      const release = await readFeed(this.feed, this.app.description.wenuUpdates?.publicKey);
      if (isNewer(release.version, this.state.current)) this.offer(release);
      else if (this.state.error) this.change({ error: undefined });
    } catch (error) {
      this.fail(error);
    }
  }

  private offer(release: Release): void {
    const installer = release.files.find(({ url }) => /\.dmg$/i.test(url));
    // The status changes before the download starts, so that a check coming in between is held
    // off.
    this.change({
      status: this.canInstall ? "downloading" : "available",
      version: release.version,
      canInstall: this.canInstall,
      downloadUrl: installer && fileUrl(this.feed, installer),
      progress: 0,
      error: undefined,
    });
    // Not awaited, so that check can answer now; fetch turns its own errors into a state.
    if (this.canInstall) void this.fetch(release);
  }

  private async fetch(release: Release): Promise<void> {
    try {
      // On 64-bit Linux, for example, the ending is "-linux-x64.tar.gz".
      const file = release.files.find(({ url }) => url.endsWith(`-${process.platform}-${process.arch}.tar.gz`));
      if (!file) throw new Error("there is no update for this system");
      await stageRelease({
        feed: this.feed,
        file,
        installed: this.app.places.folder,
        onProgress: (percent) => this.progress(Math.round(percent)),
      });
      this.change({ status: "ready", version: release.version, progress: 100 });
    } catch (error) {
      this.fail(error);
    }
  }

  private progress(progress: number): void {
    // Chunks at 41.2 and 41.4 percent both round to 41, and the page hears of it once.
    if (progress !== this.state.progress) this.change({ progress });
  }

  private fail(error: unknown): void {
    const message = (error as Error).message;
    console.warn(`update: ${message}`);
    this.change({ status: "idle", error: message });
  }

  private change(members: Partial<UpdateState>): void {
    // Remembered so that the log gets a line per change of status, not per percent.
    const before = this.state.status;
    this.state = { ...this.state, ...members };
    const { status, version } = this.state;
    if (status !== before) console.log(`update: ${status}${version ? ` ${version}` : ""}`);
    sendToPage(this.app, "update:state", this.state);
  }
}
