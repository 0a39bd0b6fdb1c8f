import type { WenuBridge } from "@wenucraft/bridge";

/** Starts the app's own screens, as they were built, on a host that stands in for the real one. */
export function startScreens(host: Partial<WenuBridge>): void {
  globalThis.wenu = { currentSession: async () => ({ userId: "1", displayName: "Nora", provider: "local-profile" }), ...host } as WenuBridge;
  document.documentElement.dataset["theme"] = "dark";
  document.head.append(Object.assign(document.createElement("link"), { rel: "stylesheet", href: "/styles.css" }));
  document.body.append(document.createElement("wenu-root"));
  document.head.append(Object.assign(document.createElement("script"), { type: "module", src: "/main.js" }));
}

export const frame = () => new Promise((done) => requestAnimationFrame(done));

const PATIENCE_MS = 20_000;

/** The element as soon as it is there. */
export async function found(selector: string): Promise<HTMLElement> {
  for (const start = performance.now(); performance.now() - start < PATIENCE_MS; await frame()) {
    const element = document.querySelector<HTMLElement>(selector);
    if (element) return element;
  }
  throw new Error(`nothing matches ${selector}`);
}

/** When the frame that is being made has been painted: its callbacks run before that, a message after it. */
export function painted(): Promise<number> {
  return new Promise((done) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => done(performance.now());
    port2.postMessage(null);
  });
}
