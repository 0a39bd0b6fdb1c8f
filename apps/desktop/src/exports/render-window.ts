import type { PageDesign } from "@wenucraft/bridge";
import type { Shell, ShellWindow, WindowOptions } from "@wenucraft/desktop-shell";
import type { Bench } from "../renderer/renderer";
import { WaitingWindow } from "../waiting-window";
import type { ExportJob } from "./exporters";
import { withTimeout } from "./with-timeout";

export interface Limit {
  ms: number;
  /** Names the step in the message when time runs out. */
  label: string;
}

const LOAD: Limit = { ms: 15_000, label: "load" };
const RENDER: Limit = { ms: 60_000, label: "render" };

/** The invisible window that one export draws in. */
export class RenderWindow {
  private readonly gone: Promise<never>;

  constructor(readonly window: ShellWindow, private readonly rendererHtml: string, private isFresh = false) {
    this.gone = new Promise((_, reject) => {
      window.onCrashed(() => reject(new Error("The page that draws the export has crashed.")));
      window.onClosed(() => reject(new Error("The window that draws the export was closed.")));
    });
    this.gone.catch(() => {});
  }

  /** Waits for a step in the window; one that loses its page ends at once, with or without a limit. */
  step<T>(work: Promise<T>, limit?: Limit): Promise<T> {
    const first = Promise.race([work, this.gone]);
    return limit ? withTimeout(first, limit.ms, limit.label) : first;
  }

  /** Loads the bench afresh, so that no page sees what another one left. */
  async load(): Promise<void> {
    if (this.isFresh) {
      this.isFresh = false;
      return;
    }
    return this.step(this.window.loadFile(this.rendererHtml), LOAD);
  }

  async drawPage(doc: PageDesign, index: number, limit = RENDER): Promise<void> {
    await this.load();
    await this.draw(doc, index, limit);
  }

  /** Draws on the bench that was loaded. */
  async draw(doc: PageDesign, index: number, limit = RENDER): Promise<void> {
    const script = `globalThis.__drawn = ${calling("renderDesign", [doc, index])}.then(({ error }) => error)`;
    const error = await this.step(this.window.evaluate<string | undefined>(script), limit);
    if (error !== undefined) throw new Error(error);
  }

  /** Calls an entry point of the bench, as soon as a page that is being drawn is there. */
  call<Name extends keyof Bench>(name: Name, args: Parameters<Bench[Name]>, limit?: Limit): Promise<Awaited<ReturnType<Bench[Name]>>> {
    return this.whenDrawn(calling(name, args), limit);
  }

  /** Calls an entry point while a page is being drawn; what is called next waits for both. */
  meanwhile<Name extends keyof Bench>(name: Name, args: Parameters<Bench[Name]>, limit?: Limit): Promise<Awaited<ReturnType<Bench[Name]>>> {
    const script = `((drawn, done) => (globalThis.__drawn = done.then(() => drawn), done))(globalThis.__drawn, ${calling(name, args)})`;
    return this.step(this.window.evaluate(script), limit);
  }

  whenDrawn<T>(script: string, limit?: Limit): Promise<T> {
    return this.step(this.window.evaluate<T>(`Promise.resolve(globalThis.__drawn).then(() => ${script})`), limit);
  }
}

/** The arguments are parsed in the page: as a part of the script, a key such as "__proto__" would mean something else. */
const calling = <Name extends keyof Bench>(name: Name, args: Parameters<Bench[Name]>) => `${name}(...JSON.parse(${JSON.stringify(JSON.stringify(args))}))`;

/** People take their time to choose a file. */
const ahead = new WaitingWindow(300_000);

/** Opens the next export's window with the bench in it: while a person chooses a file there is time for that. */
export function openAhead({ shell, rendererHtml }: Pick<ExportJob, "shell" | "rendererHtml">): void {
  ahead.prepare(shell, async () => {
    const window = await shell.createWindow({ visible: false, width: 700, height: 700 });
    await window.loadFile(rendererHtml);
    return window;
  });
}

/** Nothing will be exported after all. */
export const closeAhead = (shell: Shell): Promise<void> => ahead.close(shell);

/** Opens the window, lets `work` draw in it, and closes it whatever happens. */
export async function withRenderWindow<T>(
  { shell, rendererHtml }: Pick<ExportJob, "shell" | "rendererHtml">,
  options: Omit<WindowOptions, "visible">,
  work: (render: RenderWindow) => Promise<T>,
): Promise<T> {
  const ready = await ahead.take(shell);
  const window = ready ?? (await shell.createWindow({ ...options, visible: false }));
  try {
    if (ready) await ready.setSize(options.width, options.height);
    return await work(new RenderWindow(window, rendererHtml, ready !== null));
  } finally {
    await window.destroy();
  }
}

/** The window's size doesn't limit what is drawn: the canvas has the design's own. */
export const windowSizeFor = ({ width, height }: PageDesign) => ({ width: sideOf(width, 1400), height: sideOf(height, 900) });

/** Windows have whole pixels; designs needn't. */
const sideOf = (length: number, most: number) => Math.min(Math.max(1, Math.round(length) || 1), most);

export const bytesOfDataUrl = (url: string): Buffer => Buffer.from(url.slice(url.indexOf(",") + 1), "base64");
