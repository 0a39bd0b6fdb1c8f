import { execFileSync } from "node:child_process";
import { mkdirSync, symlinkSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { BridgeDefinition, Modifier, ShellWindow } from "../src";
import { type TestShell, testShell } from "./shell";

let run: TestShell;
beforeEach(async () => void (run = await testShell()));
afterEach(() => run.end());

const bridge = (handle: BridgeDefinition["handle"]): BridgeDefinition => ({
  global: "app", methods: { ask: "ask" }, events: { onTold: "told" }, pathForFile: "pathForFile", handle,
});

test("requests carry byte arrays at any depth, both ways, small and large", async () => {
  const large = new Uint8Array(3_000_000).fill(7);
  const window = await run.open("<p>", { bridge: bridge((_channel, [value]) => ({ back: value, large })) });
  const sent = `{ list: [1, { bytes: Uint8Array.of(1, 2) }], none: null, text: "é\\n", far: { buffer: new Uint8Array(2_000_000).fill(9).buffer } }`;
  const answer = await window.evaluate<{ back: { list: unknown[]; far: { buffer: Uint8Array } }; large: Uint8Array }>(`app.ask(${sent})`);
  expect(answer.back).toMatchObject({ list: [1, { bytes: Uint8Array.of(1, 2) }], none: null, text: "é\n" });
  expect(Buffer.compare(answer.back.far.buffer, new Uint8Array(2_000_000).fill(9))).toBe(0);
  expect(Buffer.compare(answer.large, large)).toBe(0);
});

test("a page's requests are answered while a script of the shell still waits for the page", async () => {
  const window = await run.open("<p>", {
    bridge: bridge((_channel, [question]) => {
      if (question === "fail") throw new Error("A name is required.");
      return window.evaluate(`"heard " + ${JSON.stringify(question)}`);
    }),
  });
  expect(await window.evaluate(`app.ask("Mia")`)).toBe("heard Mia");
  await expect(window.evaluate(`app.ask("fail")`)).rejects.toThrow(/^A name is required\.$/);
});

test("each listener hears of an event until it is detached, twice or once; frames have no bridge", async () => {
  const window = await run.open(`<iframe srcdoc="<p>"></iframe>`, { bridge: bridge(() => null) });
  await window.evaluate(`void (heard = [], listen = (told) => heard.push(told), off = app.onTold(listen), app.onTold(listen))`);
  window.send("told", { bytes: Uint8Array.of(5) });
  await vi.waitFor(async () => expect(await window.evaluate("heard")).toEqual([{ bytes: Uint8Array.of(5) }, { bytes: Uint8Array.of(5) }]));
  await window.evaluate("void (off(), off())");
  window.send("told");
  await vi.waitFor(async () => expect(await window.evaluate("heard.length")).toBe(3));
  expect(await window.evaluate("typeof frames[0].app")).toBe("undefined");
});

test("a killed browser rejects what waits for it, at once", async () => {
  let asked = () => {};
  const request = new Promise<void>((done) => (asked = done));
  const window = await run.open("<p>", { bridge: bridge(() => (asked(), new Promise(() => {}))) });
  const told: string[] = [];
  window.onCrashed((reason) => told.push(reason));
  window.onClosed(() => told.push("closed"));
  const waiting = expect(window.evaluate("app.ask()")).rejects.toThrow("The browser has ended.");
  await request;
  for (const pid of browsers()) process.kill(pid, "SIGKILL");
  await waiting;
  expect(told).toEqual(["The browser has ended.", "closed"]);
  // The next window gets a browser of its own.
  expect(await (await run.open("<p>Again")).evaluate("document.body.textContent")).toBe("Again");
});

test("a page that hangs is the only one whose processor clock goes on", async () => {
  const windows = await Promise.all([1, 2].map(() => run.shell.createWindow({ visible: false, width: 1, height: 1 })));
  const [hanging, quiet] = await Promise.all(windows.map((window) => window.processorClock()));
  windows[0]!.evaluate("for (;;);").catch(() => {});
  await vi.waitFor(async () => expect(await hanging!()).toBeGreaterThan(1000), { timeout: 20_000 });
  expect(await quiet!()).toBeLessThan(500);
});

test("what goes on after the end opens no window", async () => {
  await run.shell.dispose();
  await expect(run.shell.createWindow({ visible: false, width: 1, height: 1 })).rejects.toThrow("The application has ended.");
});

test("a browser that was killed before the computer got another name holds no window up", async () => {
  mkdirSync(join(run.folder, "browser"));
  symlinkSync("former-name-4711", join(run.folder, "browser", "SingletonLock"));
  expect(await (await run.open("<p>Open")).evaluate("document.body.textContent")).toBe("Open");
});

test("a window that was zoomed while its page loaded isn't any more at the next start", async () => {
  const profile = join(run.folder, "browser", "Default");
  mkdirSync(profile, { recursive: true });
  writeFileSync(join(profile, "Preferences"), '{"partition":{"per_host_zoom_levels":{"x":{"shelltest-document.internal":{"zoom_level":7.6}}}}}');
  expect(await (await run.open("<p>")).evaluate("innerWidth")).toBe(800);
});

/** The browser processes of this test. */
const browsers = () =>
  execFileSync("ps", ["-eo", "pid=,args="], { encoding: "utf8" }).split("\n")
    .filter((line) => line.includes(`--user-data-dir=${run.folder}`) && !line.includes("--type="))
    .map((line) => Number.parseInt(line, 10));

test("two windows stand side by side; the shell tells when the last has closed", async () => {
  let ended = 0;
  run.shell.onAllWindowsClosed(() => (ended += 1));
  const first = await run.open("<title>One</title>");
  const second = await run.open("<title>Two</title>");
  expect([await first.evaluate("document.title"), await second.evaluate("document.title")]).toEqual(["One", "Two"]);
  first.onClose(() => false);
  await run.shell.quit();
  expect([first.closed, second.closed, ended]).toEqual([false, true, 0]);
  await first.destroy();
  expect(ended).toBe(1);
});

test("a closed window's document is given up", async () => {
  const [first, second] = await Promise.all([1, 2].map(async () => {
    const window = await run.shell.createWindow({ visible: false, width: 100, height: 100 });
    await window.loadHtml("<p>Printed");
    return window;
  }));
  const address = await first!.evaluate("location.href");
  const answered = () => second!.evaluate(`fetch(${JSON.stringify(address)}).then(({ ok }) => ok)`);
  expect(await answered()).toBe(true);
  await first!.destroy();
  expect(await answered()).toBe(false);
});

test("the wheel zooms no window, though Control was pressed while the page was busy", async () => {
  const window = await run.open("<p>");
  await window.evaluate("void (prevented = [], addEventListener('wheel', (turn) => prevented.push(turn.defaultPrevented)))");
  for (const modifiers of [["control"], []] satisfies Modifier[][]) await window.input.wheel({ x: 400, y: 300, deltaY: -120, modifiers });
  await vi.waitFor(async () => expect(await window.evaluate("prevented")).toEqual([true, false]));
});

test("a dropped file answers its place on the disk; beside its target it opens nothing", async () => {
  const window = await run.open(`<div style="height: 100px"></div><script>
    document.querySelector("div").addEventListener("drop", (event) => (file = event.dataTransfer.files[0]));
  </script>`, { bridge: bridge(() => null) });
  const file = join(run.folder, "a card.html");
  writeFileSync(file, "<p>Dropped");
  const { page } = window as unknown as { page: { session: { send(method: string, params: object): Promise<void> } } };
  for (const y of [300, 50]) {
    for (const type of ["dragEnter", "dragOver", "drop"]) {
      await page.session.send("Input.dispatchDragEvent", { type, x: 50, y, data: { items: [], files: [file], dragOperationsMask: 1 } });
    }
  }
  expect(await window.evaluate("app.pathForFile(file)")).toBe(file);
  await expect(window.evaluate("app.pathForFile('x')")).rejects.toThrow("That is not a file.");
  expect(openWindows()).toHaveLength(1);
});

const openWindows = () => execFileSync("wmctrl", ["-l"], { encoding: "utf8" }).trim().split("\n");

test.each<["left" | "middle", Modifier[]]>([["left", []], ["middle", []], ["left", ["shift"]], ["left", ["control"]]])("a link is told of instead of being followed (%s button, %s)", async (button, modifiers) => {
  const window = await run.open(`<a href="https://example.org/" style="position: fixed; inset: 0">Out</a>`);
  const links: string[] = [];
  window.onExternalLink((url) => links.push(url));
  // Before the first frame there is nothing to press on.
  await window.evaluate("new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))");
  for (const type of ["move", "down", "up"] as const) await window.input.mouse({ type, x: 50, y: 50, button, modifiers });
  await vi.waitFor(() => expect(links).toEqual(["https://example.org/"]), 2000);
  expect([await window.evaluate("document.body.textContent"), openWindows().length]).toEqual(["Out", 1]);
});

test("a picture and a text go through the clipboard", async () => {
  await run.open("<p>");
  const { clipboard, images } = run.shell;
  const png = await images.encodePng({ width: 2, height: 1, rgba: Uint8Array.of(255, 0, 0, 255, 0, 0, 255, 255) });
  await clipboard.writeImage(png);
  const picture = (await clipboard.readImage())!;
  expect([picture.width, picture.height]).toEqual([2, 1]);
  expect(await images.decode(picture.png)).toEqual(await images.decode(png));
  await clipboard.writeText("“Ana”");
  expect([await clipboard.readText(), await clipboard.readImage()]).toEqual(["“Ana”", null]);
  await clipboard.clear();
  expect(await clipboard.readText()).toBe("");
});

test("a program that holds the clipboard and hangs keeps nobody waiting for good", async () => {
  const window = await run.open("<p>");
  const { clipboard } = run.shell;
  await clipboard.writeText("Ana");
  await window.evaluate("void (navigator.clipboard.read = () => new Promise(() => {}))");
  const pictures = await Promise.allSettled([clipboard.dropImage(), clipboard.readImage()]);
  expect(pictures.map(({ status }) => status)).toEqual(["rejected", "rejected"]);
  expect(await clipboard.readText()).toBe("Ana");
});

test("a picture goes off the clipboard, and the words beside it stay", async () => {
  const window = await run.open("<canvas>");
  const { clipboard } = run.shell;
  // As if the person were in it.
  await window.setBackgroundThrottling(false);
  await window.evaluate(`(async () => {
    const picture = await new Promise((done) => document.querySelector("canvas").toBlob(done));
    await navigator.clipboard.write([new ClipboardItem({ "image/png": picture, "text/plain": "1\\t2", "text/html": "<b>1</b>" })]);
  })()`, { userGesture: true });
  expect(await clipboard.readImage()).not.toBeNull();
  // Without waiting for it: each has its turn.
  void clipboard.dropImage();
  expect([await clipboard.readImage(), await clipboard.readText()]).toEqual([null, "1\t2"]);
  expect(await window.evaluate("navigator.clipboard.read().then(([item]) => item.types)")).toContain("text/html");
});

test("a file dialog of the system keeps the page waiting; cancelled it answers null, and one that can't be shown rejects", async () => {
  const window = await run.open("<p>");
  const { dialogs } = run.shell;
  const chosen = dialogs.save(window, { title: "Export card", defaultPath: join(run.folder, "card.pdf"), filters: [{ name: "PDF", extensions: ["pdf"] }] });
  await dialogShown("Export card");
  expect(await blocked(window)).toBe(true);
  // Another window, or a click on this one, may cover the dialog.
  await window.focus();
  await press(window, 400, 300);
  await vi.waitFor(() => expect(execFileSync("xdotool", ["getactivewindow", "getwindowname"], { encoding: "utf8" })).toBe("Export card\n"), 5000);
  key("Return");
  expect(await chosen).toBe(join(run.folder, "card.pdf"));
  expect(await blocked(window)).toBe(false);

  const cancelled = dialogs.open(window, { title: "Add image", multiple: true });
  await dialogShown("Add image");
  key("Escape");
  expect(await cancelled).toBeNull();

  const display = process.env["DISPLAY"];
  process.env["DISPLAY"] = ":4711";
  try {
    await expect(dialogs.open(window, {})).rejects.toThrow("could not be shown");
  } finally {
    process.env["DISPLAY"] = display;
  }
});

test("a double click on a swatch opens its colour chooser, as one click does, and Escape leaves it closed", async () => {
  const window = await run.open(`<title>Swatch</title><input type="color" style="position: fixed; inset: 0; width: 100%; height: 50%">`);
  const click = () => execFileSync("xdotool", ["search", "--onlyvisible", "--name", "^Swatch$", "windowactivate", "--sync", "mousemove", "--window", "%1", "400", "100", "click", "1"]);
  const isOpen = () => window.evaluate<boolean>(`document.querySelector("input").matches(":open")`);
  // A press may come before the window, or the chooser, is on the screen.
  const pressUntil = (open: boolean) => vi.waitFor(async () => {
    if (await isOpen() !== open) click();
    expect(await isOpen()).toBe(open);
  }, { interval: 500 });
  // However slow the computer is, the second press comes in time.
  await window.evaluate("void (setTimeout = (run) => (later = run, 1), clearTimeout = () => void (later = null))");
  await pressUntil(true);
  await pressUntil(false);
  await window.evaluate("void (later(), later())");
  await vi.waitFor(async () => expect(await isOpen()).toBe(true));

  // Let go of once the chooser has closed, as by a hand.
  await vi.waitFor(async () => {
    if (await isOpen()) execFileSync("xdotool", ["keydown", "Escape"]);
    expect(await isOpen()).toBe(false);
  }, { interval: 200 });
  execFileSync("xdotool", ["keyup", "Escape", "mousemove", "1599", "999"]);
  await vi.waitFor(async () => expect(await window.evaluate("later")).toBe(null));
});

async function press(window: ShellWindow, x: number, y: number): Promise<void> {
  await window.input.mouse({ type: "down", x, y });
  await window.input.mouse({ type: "up", x, y });
}
const blocked = (window: ShellWindow) => window.evaluate("document.activeElement.style.display === 'contents'");
const key = (name: string) => execFileSync("xdotool", ["key", name]);
const dialogShown = (title: string) =>
  vi.waitFor(() => execFileSync("xdotool", ["search", "--onlyvisible", "--name", `^${title}$`, "windowactivate", "--sync"], { stdio: "pipe" }), { timeout: 10_000, interval: 200 });
