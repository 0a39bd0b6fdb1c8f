import { defineConfig } from "vitest/config";
import { playwright } from "@vitest/browser-playwright";

// Where a browser other than Debian's is installed, WENU_CHROMIUM names it.
const executablePath = process.env["WENU_CHROMIUM"] ?? "/usr/bin/chromium";

const PATIENCE = "scripts/patience.ts";

export default defineConfig({
  test: {
    // Read from here, not from the project: on a busy machine, the page that runs the tests takes long to load.
    browser: { connectTimeout: 300_000 },
    projects: [
      {
        test: {
          name: "node",
          environment: "node",
          include: ["{packages,apps}/**/*.test.ts", "scripts/**/*.test.ts"],
          exclude: ["**/node_modules/**", "**/dist/**", "**/*.browser.test.ts", "**/*.window.test.ts"],
          testTimeout: 120_000,
          setupFiles: PATIENCE,
        },
      },
      {
        // What draws or handles events runs in a real page.
        test: {
          name: "browser",
          include: ["{canvas-engine,apps}/**/*.browser.test.ts"],
          exclude: ["**/node_modules/**", "**/dist/**"],
          testTimeout: 120_000,
          setupFiles: PATIENCE,
          expect: { poll: { timeout: 30_000 } },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: { executablePath, args: ["--disable-background-networking", "--disable-component-update", "--disable-sync"] } }),
            instances: [{ browser: "chromium" }],
            viewport: { width: 1280, height: 880 },
          },
        },
      },
      {
        // The built app, or a browser of the shell's own, in a real window: one at a time.
        test: {
          name: "window",
          environment: "node",
          include: ["{packages,apps}/**/*.window.test.ts"],
          exclude: ["**/node_modules/**", "**/dist/**"],
          fileParallelism: false,
          testTimeout: 300_000,
          setupFiles: PATIENCE,
          hookTimeout: 300_000,
        },
      },
    ],
  },
});
