import { spawn } from "node:child_process";
import { once } from "node:events";
import { join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { build } from "esbuild";
import { expect, test } from "vitest";
import { documentOf, packageOf } from "../../tests/designs";
import { headlessApp } from "../../tests/headless";

test("a kill while unsaved work is being kept leaves a whole copy", async () => {
  const run = headlessApp();
  const writer = join(run.folder, "writer.cjs");
  const modules = fileURLToPath(new URL("../../../../node_modules", import.meta.url));
  try {
    run.vault.importPackage(packageOf("wenu_card", documentOf("Card", [[]])));
    await build({ entryPoints: [fileURLToPath(new URL("../../tests/write-recovery.ts", import.meta.url))], outfile: writer, bundle: true, platform: "node", format: "cjs", external: ["better-sqlite3"] });
    for (const delay of [0, 7, 13, 21, 34, 55]) {
      const child = spawn(process.execPath, [writer, run.vault.root, "wenu_card"], { env: { ...process.env, NODE_PATH: modules }, stdio: ["ignore", "pipe", "inherit"] });
      await once(child.stdout, "data");
      await wait(delay);
      child.kill("SIGKILL");
      await once(child, "exit");

      expect(await run.request("recovery:list")).toHaveLength(1);
      run.app.seams.forcedRecoverChoice = "restore";
      const { name, pages } = (await run.request("recovery:offer", "wenu_card"))!;
      expect(name).toMatch(/^Round \d+$/);
      expect(pages[1]!.elements[0]!["text"]).toBe(name);
    }
  } finally {
    run.close();
  }
});
