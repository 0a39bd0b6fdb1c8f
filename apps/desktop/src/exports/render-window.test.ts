import type { Shell, ShellWindow } from "@wenucraft/desktop-shell";
import { expect, test, vi } from "vitest";
import { withRenderWindow } from "./render-window";

const never = () => new Promise<never>(() => {});

/** A window whose page never answers. */
function silentWindow() {
  let crash = (_reason: string) => {};
  const window = { loadFile: vi.fn(async () => {}), evaluate: never, destroy: vi.fn(async () => {}), onClosed: () => {}, onCrashed: (listener: typeof crash) => (crash = listener) };
  const shell = { createWindow: async () => window as unknown as ShellWindow } as unknown as Shell;
  return { window, job: { shell, rendererHtml: "bench.html" }, crash: () => crash("gone") };
}

test("a page that crashes ends even a step without a limit, and the window goes", async () => {
  const { window, job, crash } = silentWindow();
  const drawing = withRenderWindow(job, { width: 1, height: 1 }, (render) => render.call("toSVG", []));
  setImmediate(crash);
  await expect(drawing).rejects.toThrow("The page that draws the export has crashed.");
  expect(window.destroy).toHaveBeenCalled();
});

test("a page that doesn't answer is given up", async () => {
  const { window, job } = silentWindow();
  const drawing = withRenderWindow(job, { width: 1, height: 1 }, (render) => render.drawPage({ pages: [] } as never, 0, { ms: 20, label: "render" }));
  await expect(drawing).rejects.toThrow("timeout 20ms at render");
  expect(window.destroy).toHaveBeenCalled();
});
