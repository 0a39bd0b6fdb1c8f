// Installs what is missing: system programs first (one package compiles against them), then npm packages.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { delimiter, join } from "node:path";
import { fileURLToPath } from "node:url";

export const ROOT = fileURLToPath(new URL("..", import.meta.url));

/** Program to look for → Debian package that brings it. */
const TO_BUILD = { python3: "python3", make: "make", "g++": "g++" };
const TO_RUN = { chromium: "chromium", zenity: "zenity", "xdg-open": "xdg-utils", xdotool: "xdotool" };
const TO_TEST = {
  Xvfb: "xvfb", openbox: "openbox", wmctrl: "wmctrl", "fc-scan": "fontconfig",
  ffmpeg: "ffmpeg", pdftotext: "poppler-utils", "rsvg-convert": "librsvg2-bin",
};

/** Draws "Helvetica", the only font of a new library, as people know it. The app starts without it too. */
const FONT = { name: "fonts-liberation", folder: "/usr/share/fonts/truetype/liberation", tried: join(ROOT, "node_modules", ".wenu-font") };

const STAMP = join(ROOT, "node_modules", ".wenu-lock");

export function setUp({ forTests = false } = {}) {
  const compiled = existsSync(join(ROOT, "node_modules/better-sqlite3/build/Release/better_sqlite3.node"));
  installPrograms({ ...(compiled ? {} : TO_BUILD), ...TO_RUN, ...(forTests ? TO_TEST : {}) });
  installPackages();
  installFont();
}

function installPackages() {
  const lock = createHash("sha256").update(readFileSync(join(ROOT, "package-lock.json"))).digest("hex");
  if (existsSync(STAMP) && readFileSync(STAMP, "utf8") === lock) return;
  console.log("Installing packages (the first time takes a few minutes)…");
  run("npm", ["ci", "--no-audit", "--no-fund", "--loglevel=error"], { env: { ...process.env, ...headers() } });
  writeFileSync(STAMP, lock);
}

/** Where Node.js brought its headers along, nothing has to be downloaded to compile against it. */
function headers() {
  const folder = join(process.execPath, "../..");
  return existsSync(join(folder, "include/node/node.h")) ? { npm_config_nodedir: folder } : {};
}

function installPrograms(wanted) {
  const missing = Object.entries(wanted).filter(([program]) => !isInstalled(program)).map(([, name]) => name);
  if (missing.length === 0) return;
  const packages = [...new Set(missing)];
  const admin = administrator();
  if (admin) {
    console.log(`Installing ${packages.join(", ")}…`);
    if (aptInstall(admin, packages)) return;
  }
  const how = onPath("apt-get") ? `Please run: sudo apt-get install ${packages.join(" ")}` : "Please install them with your system's package manager.";
  console.error(`Wenucraft needs ${packages.join(", ")}. ${how}`);
  process.exit(1);
}

/** Once, and only where nobody has to be asked: a computer that is offline would wait for it at every start. */
function installFont() {
  if (existsSync(FONT.folder) || existsSync(FONT.tried)) return;
  writeFileSync(FONT.tried, "");
  const admin = administrator();
  if (!admin) return;
  console.log(`Installing ${FONT.name}…`);
  if (!aptInstall(admin, [FONT.name])) console.log(`Without ${FONT.name}, texts in Helvetica look different from other computers.`);
}

/** Whether the packages are there now. Many computers have a source that is gone: the others still bring theirs. */
function aptInstall(admin, packages) {
  // Named behind sudo, which doesn't pass our own environment on.
  const [program, ...before] = [...admin, "env", "DEBIAN_FRONTEND=noninteractive", "apt-get"];
  const apt = (...args) => spawnSync(program, [...before, ...args], { stdio: ["ignore", "ignore", "inherit"] }).status === 0;
  apt("update", "-qq");
  return apt("install", "-y", "-qq", "--no-install-recommends", ...packages);
}

function isInstalled(program) {
  if (program === "chromium") return Boolean(process.env.WENU_CHROMIUM) || ["chromium", "chromium-browser", "google-chrome"].some(onPath);
  if (program === "zenity") return onPath("zenity") || onPath("kdialog");
  return onPath(program);
}

const onPath = (program) => (process.env.PATH ?? "").split(delimiter).some((folder) => existsSync(join(folder, program)));

/** How to run a command as administrator without asking; null when that can't be done. */
function administrator() {
  if (!onPath("apt-get")) return null;
  if (process.getuid?.() === 0) return [];
  return spawnSync("sudo", ["-n", "true"], { stdio: "ignore" }).status === 0 ? ["sudo", "-n"] : null;
}

export function run(program, args, options = {}) {
  const { status, error } = spawnSync(program, args, { cwd: ROOT, stdio: "inherit", ...options });
  if (status !== 0) {
    console.error(`“${[program, ...args].join(" ")}” failed${error ? `: ${error.message}` : "."}`);
    process.exit(status || 1);
  }
}
