// Runs the app's own checks. Groups run side by side, each on a fresh copy of the example library, with a display
// and a home of its own: focus and clipboard belong to one.
import { spawn, spawnSync } from "node:child_process";
import { cpSync, mkdirSync, readdirSync, rmSync } from "node:fs";
import { availableParallelism } from "node:os";
import { basename, join } from "node:path";
import { startDisplay } from "./display.mjs";
import { ROOT } from "./setup.mjs";

const GROUPS = join(ROOT, "apps/desktop/src/selftest/groups");
const LIMIT_MS = 600_000;
/** They begin first, so that the run doesn't wait for one of them alone. */
const LONGEST = ["printing", "rasters", "patterns", "recording", "cutting"];

/** Answers how many checks passed and failed. `only` names groups to run without the others. */
export async function selfTest({ scratch, env, only }) {
  const library = join(scratch, "example-library");
  const seeded = spawnSync(process.execPath, [join(ROOT, "scripts/seed.mjs"), library], { env, stdio: ["ignore", "ignore", "inherit"] });
  if (seeded.status !== 0) return { passed: 0, failed: 1 };

  const groups = readdirSync(GROUPS).map((file) => basename(file, ".ts"));
  const waiting = [...new Set([...LONGEST, ...groups])].filter((group) => only.length === 0 || only.includes(group));
  const total = { passed: 0, failed: 0 };
  const started = Date.now();
  let sum = 0;
  await Promise.all(Array.from({ length: Math.min(waiting.length, availableParallelism()) }, async () => {
    const display = await startDisplay();
    for (let group = waiting.shift(); group; group = waiting.shift()) {
      const began = Date.now();
      const { passed, problems, output } = await runGroup(group, library, join(scratch, group), { ...env, DISPLAY: display.display });
      const seconds = (Date.now() - began) / 1000;
      sum += seconds;
      console.log([
        ...(problems.length > 0 ? [output] : []),
        `${problems.length === 0 ? "✓" : "✗"} self-test: ${group} (${passed} checks, ${Math.round(seconds)} s)`,
        ...problems.map((problem) => `  ${problem}`),
      ].join("\n"));
      total.passed += passed;
      total.failed += problems.length;
    }
    display.stop();
  }));
  console.log(`self-test: ${Math.round((Date.now() - started) / 1000)} s (${Math.round(sum)} s one after another)`);
  return total;
}

async function runGroup(group, library, folder, env) {
  const [home, temp, copy] = ["home", "temp", "library"].map((name) => join(folder, name));
  for (const path of [home, temp]) mkdirSync(path, { recursive: true });
  cpSync(library, copy, { recursive: true });
  const { output, status } = await run([`--selftest-group=${group}`, `--vault=${copy}`], { ...env, HOME: home, XDG_CONFIG_HOME: join(home, ".config"), TMPDIR: temp });
  rmSync(folder, { recursive: true, force: true });

  const lines = output.split("\n").map((line) => line.trim());
  const passed = lines.filter((line) => line.startsWith("PASS  ")).length;
  const problems = lines.filter((line) => line.startsWith("FAIL  "));
  // The verdict stands once, and agrees with the lines.
  const verdicts = lines.filter((line) => line.startsWith("RESULT: ")).join(", ");
  if (problems.length === 0 && (passed === 0 || verdicts !== "RESULT: PASS" || status !== 0)) problems.push(`ended with “${verdicts}” and code ${status}`);
  return { passed, problems, output: lines.slice(-80).join("\n") };
}

function run(args, env) {
  const app = spawn(process.execPath, ["--enable-source-maps", join(ROOT, "apps/desktop/dist/main.js"), "--selftest", ...args], { env, stdio: ["ignore", "pipe", "pipe"], timeout: LIMIT_MS });
  let output = "";
  for (const stream of [app.stdout, app.stderr]) stream.setEncoding("utf8").on("data", (text) => (output += text));
  return new Promise((resolve) => app.once("close", (status) => resolve({ output, status })));
}
