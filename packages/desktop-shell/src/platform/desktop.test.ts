import { chmodSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { desktop } from "./desktop";

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "shell-desktop-"));
  vi.stubEnv("PATH", `${folder}:/bin:/usr/bin`);
  vi.stubEnv("WAYLAND_DISPLAY", "");
});
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

/** A program of the desktop that notes what it was asked for. */
function stand(program: string, code: number): void {
  writeFileSync(join(folder, program), `#!/bin/sh\nfor part; do echo "$part"; done > "${folder}/asked-${program}"\nexit ${code}\n`);
  chmodSync(join(folder, program), 0o755);
}
const asked = (program: string) => readFileSync(join(folder, `asked-${program}`), "utf8").trim().split("\n");

test("a file is selected in the file browser; without one that can, its folder is shown", async () => {
  stand("gdbus", 0);
  await desktop.showFile(`/home/mia/it's "5x7".pdf`);
  expect(asked("gdbus")).toContain(`["file:///home/mia/it's%20%225x7%22.pdf"]`);

  stand("gdbus", 1);
  stand("xdg-open", 0);
  await desktop.showFile("/home/mia/card.pdf");
  expect(asked("xdg-open")).toEqual(["/home/mia"]);
});

test("on Wayland, a file is selected in a new window of GNOME's file browser, once that is there", async () => {
  vi.stubEnv("WAYLAND_DISPLAY", "wayland-0");
  const notes = join(folder, "asked-gdbus");
  // Its list of windows changes with the second question after the new one.
  writeFileSync(join(folder, "gdbus"), `#!/bin/sh\necho "$*" >> "${notes}"\necho "(true,) $(sed '1,/Open /d' "${notes}" | sed -n 2p)"\n`, { mode: 0o755 });
  await desktop.showFile("/home/mia/card.pdf");
  expect(asked("gdbus").map((call) => /--method \S+\.(.*)/.exec(call)![1])).toEqual([
    "NameHasOwner org.gnome.Nautilus",
    "Get org.freedesktop.FileManager1 OpenWindowsWithLocations",
    'Open ["file:///home/mia"] new-window {}',
    "Get org.freedesktop.FileManager1 OpenWindowsWithLocations",
    "Get org.freedesktop.FileManager1 OpenWindowsWithLocations",
    'ShowItems ["file:///home/mia/card.pdf"]',
  ]);
});

test("what can't be opened rejects", async () => {
  stand("xdg-open", 4);
  await expect(desktop.openAddress("https://example.org/")).rejects.toThrow("“https://example.org/” could not be opened.");
});
