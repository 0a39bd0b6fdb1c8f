// Rebuilds on a change: a change to the editor page reloads it, one to the main process restarts the app.
import { spawn } from "node:child_process";
import { rmSync, watch } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { build } from "./build.mjs";
import { ROOT, setUp } from "./setup.mjs";

setUp();
await build();
// What is built from here on is for developing: the next start has to build again.
rmSync(join(ROOT, ".build"), { recursive: true, force: true });

const desktop = await import(pathToFileURL(join(ROOT, "apps/desktop/build.mjs")).href);
let app = start();

const editor = spawn(process.execPath, [join(ROOT, "node_modules/@angular/cli/bin/ng.js"), "build", "--watch", "--configuration", "development"], {
  cwd: join(ROOT, "apps/editor-ui"),
  stdio: "inherit",
});

onChange([join(ROOT, "apps/editor-ui/dist")], () => app.connected && app.send("reload"));
onChange([join(ROOT, "apps/desktop/src"), join(ROOT, "packages"), join(ROOT, "canvas-engine/src")], async () => {
  try {
    await desktop.build({ production: false });
  } catch {
    return; // esbuild has said what is wrong; the next change tries again
  }
  const previous = app;
  previous.removeAllListeners("exit");
  previous.once("exit", () => (app = start()));
  previous.kill();
});

function start() {
  const child = spawn(process.execPath, [join(ROOT, "apps/desktop/dist/main.js"), ...process.argv.slice(2)], { cwd: process.env.INIT_CWD, stdio: ["inherit", "inherit", "inherit", "ipc"] });
  child.once("exit", (code) => {
    editor.kill();
    process.exit(code ?? 0);
  });
  return child;
}

/** Editors write a file in several steps: wait until they have finished. */
function onChange(folders, act) {
  let timer;
  for (const folder of folders) {
    watch(folder, { recursive: true }, (_event, name) => {
      if (name && /(^|\/)(\.types|dist|node_modules)(\/|$)/.test(name)) return;
      clearTimeout(timer);
      timer = setTimeout(act, 300);
    });
  }
}
