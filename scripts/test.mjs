// Sets up, builds and runs every check. Arguments name test files to run alone, or a group of the self-test: self-test:pages.
import { spawnSync } from "node:child_process";
import { existsSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "./build.mjs";
import { startDisplay } from "./display.mjs";
import { selfTest } from "./self-test.mjs";
import { ROOT, setUp } from "./setup.mjs";

const SELF_TEST = "self-test:";
/**
 * “self-test:pages” goes here, and “pages” reaches selfTest; any other argument becomes a filter
 * for vitest.
 */
const groups = process.argv.slice(2).filter((name) => name.startsWith(SELF_TEST));
const only = process.argv.slice(2).filter((name) => !groups.includes(name));
/**
 * One argument of either kind is enough to leave out the types, the lint and the other kind of
 * tests.
 */
const everything = only.length + groups.length === 0;
setUp({ forTests: true });
await build();

const scratch = mkdtempSync(join(tmpdir(), "wenu-test-"));
const display = await startDisplay();
/**
 * Handed to every program started below, so that their windows open on the virtual display.
 */
const env = { ...process.env, DISPLAY: display.display };
const total = { passed: 0, failed: 0 };

try {
  if (everything) {
    count(run("types", "typescript/bin/tsc", ["-b"]));
    count(run("types of the editor page", "typescript/bin/tsc", ["-p", "apps/editor-ui"]));
    count(run("lint", "eslint/bin/eslint.js", ["."]));
  }
  // Windows come last and alone: they are slower on a busy machine.
  if (everything || only.length > 0) {
    tests("node", "browser");
    tests("window");
  }
  if (everything || groups.length > 0) {
    // Without named groups this list is empty, which selfTest takes as all of them.
    const { passed, failed } = await selfTest({ scratch, env, only: groups.map((group) => group.slice(SELF_TEST.length)) });
    total.passed += passed;
    total.failed += failed;
  }
} finally {
  // Reached after an exception too: otherwise the display and the scratch folder could outlast the
  // run.
  display.stop();
  rmSync(scratch, { recursive: true, force: true });
}
console.log(`${total.passed} passed, ${total.failed} failed`);
process.exitCode = total.failed === 0 ? 0 : 1;

/**
 * Runs the projects in one go of vitest and adds up its tests from a JSON report, named after the
 * first project: “node.json” for node and browser.
 */
function tests(...projects) {
  const report = join(scratch, `${projects[0]}.json`);
  const ok = run(projects.join(", "), "vitest/vitest.mjs", [
    "run", "--passWithNoTests", ...projects.flatMap((name) => ["--project", name]),
    "--reporter=default", "--reporter=json", `--outputFile.json=${report}`, ...only,
  ]);
  // Without a report both numbers are zero, and a failed run still counts as one failure below.
  const { numPassedTests: passed, numFailedTests: failed } = existsSync(report)
    ? JSON.parse(readFileSync(report, "utf8"))
    : { numPassedTests: 0, numFailedTests: 0 };
  total.passed += passed;
  total.failed += failed;
  // A run can fail without a failed test: a file that doesn't load, an error outside any test.
  if (!ok && failed === 0) count(false);
}

/**
 * Starts the package's script with this same Node.js. A program ended by a signal has the status
 * null, so it counts as failed.
 */
function run(name, program, args) {
  const started = Date.now();
  const { status } = spawnSync(process.execPath, [join(ROOT, "node_modules", program), ...args], { cwd: ROOT, env, stdio: "inherit" });
  console.log(`${status === 0 ? "✓" : "✗"} ${name} (${Math.round((Date.now() - started) / 1000)} s)`);
  return status === 0;
}

/**
 * A whole run counts as one check: ten type errors add a single failure.
 */
function count(ok) {
  total[ok ? "passed" : "failed"] += 1;
}
