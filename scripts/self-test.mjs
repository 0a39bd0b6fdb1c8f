// Runs the app's own checks, each group on a fresh copy of the example library with a home of its own.
// selftest.json lists those that have to run.
import { spawnSync } from "node:child_process";
import { cpSync, mkdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { ROOT } from "./setup.mjs";

/** Answers how many checks passed and failed. */
export function selfTest({ scratch, env }) {
  const library = join(scratch, "library");
  const seeded = spawnSync(process.execPath, [join(ROOT, "scripts/seed.mjs"), library], { env, stdio: ["ignore", "ignore", "inherit"] });
  if (seeded.status !== 0) return { passed: 0, failed: 1 };

  const total = { passed: 0, failed: 0 };
  const groups = JSON.parse(readFileSync(join(ROOT, "apps/desktop/selftest.json"), "utf8"));
  for (const [group, wanted] of Object.entries(groups)) {
    const { passed, problems } = runGroup(group, wanted, library, join(scratch, group), env);
    console.log(`${problems.length === 0 ? "✓" : "✗"} self-test: ${group} (${passed} checks)`);
    for (const problem of problems) console.log(`  ${problem}`);
    total.passed += passed;
    total.failed += problems.length;
  }
  return total;
}

function runGroup(group, wanted, library, folder, env) {
  const [home, temp, copy] = ["home", "temp", "library"].map((name) => join(folder, name));
  for (const path of [home, temp]) mkdirSync(path, { recursive: true });
  cpSync(library, copy, { recursive: true });
  const app = ["--enable-source-maps", join(ROOT, "apps/desktop/dist/main.js")];
  const { stdout, stderr, status } = spawnSync(process.execPath, [...app, "--selftest", `--selftest-group=${group}`, `--vault=${copy}`], {
    env: { ...env, HOME: home, XDG_CONFIG_HOME: join(home, ".config"), TMPDIR: temp },
    encoding: "utf8",
    timeout: 300_000,
    maxBuffer: 1 << 28,
  });
  rmSync(folder, { recursive: true, force: true });

  const lines = stdout.split("\n").map((line) => line.trim());
  const passed = lines.filter((line) => line.startsWith("PASS  "));
  const problems = lines.filter((line) => line.startsWith("FAIL  "));
  const labelOf = (line) => line.slice(6).split(" — ")[0];
  const ran = new Set([...passed, ...problems].map(labelOf));
  problems.push(...wanted.filter((label) => !ran.has(label)).map((label) => `did not run: ${label}`));
  // Off the list, a check could vanish without anybody noticing.
  problems.push(...passed.map(labelOf).filter((label) => !wanted.includes(label)).map((label) => `not in selftest.json: ${label}`));
  // The verdict stands once, and agrees with the lines.
  const verdicts = lines.filter((line) => line.startsWith("RESULT: ")).join(", ");
  if (problems.length === 0 && (verdicts !== "RESULT: PASS" || status !== 0)) problems.push(`ended with “${verdicts}” and code ${status}`);
  if (problems.length > 0) console.log([...lines.slice(-60), stderr].join("\n"));
  return { passed: passed.length, problems };
}
