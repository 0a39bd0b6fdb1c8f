import js from "@eslint/js";
import tseslint from "typescript-eslint";
import { keepFloors } from "./scripts/floors.mjs";

/** Each room may import only those that stand below it. */
const forbidden = {
  "packages/design-format": ["@wenucraft/*"],
  "packages/desktop-shell": ["@wenucraft/*"],
  "packages/bridge": ["@wenucraft/vault", "@wenucraft/package-io", "@wenucraft/desktop-shell", "@wenucraft/canvas-engine"],
  "packages/package-io": ["@wenucraft/vault", "@wenucraft/desktop-shell", "@wenucraft/canvas-engine"],
  "packages/vault": ["@wenucraft/desktop-shell", "@wenucraft/canvas-engine"],
  "canvas-engine": ["@wenucraft/vault", "@wenucraft/package-io", "@wenucraft/desktop-shell"],
  "apps/editor-ui": ["@wenucraft/vault", "@wenucraft/package-io", "@wenucraft/desktop-shell"],
};

/** Inside a room, each folder may use only those before it. */
const floors = {
  "canvas-engine/src": ["util", "model", "objects", "lib", "loading", "canvas", "elements", "commands", "editing", "motion", "other-hosts", "page"],
  "apps/editor-ui/src/app": [
    "ui", "state", "prefs", "auth", "session", "shortcuts", "media", "motion", "export", "update", "qr",
    "new-design", "library", "assets", "inspector", "settings", "canvas", "sidebar", "header",
  ],
  "apps/editor-ui/src/app/state": ["fonts", "editing", "operations", "selection", "handles", "page"],
};

const only = (group, message) => ({ group, message });
const fabric = only(["fabric", "fabric/*"], "Only canvas-engine/src/model knows the object model's library.");

export default tseslint.config(
  { ignores: ["**/dist/**", "**/.types/**", "**/.build/**", "**/.angular/**", "**/bench-out/**"] },
  js.configs.recommended,
  ...tseslint.configs.recommended,
  {
    languageOptions: { globals: { process: "readonly", console: "readonly", URL: "readonly", Buffer: "readonly", setTimeout: "readonly", clearTimeout: "readonly", performance: "readonly", fetch: "readonly", module: "writable" } },
    rules: {
      "@typescript-eslint/no-unused-vars": ["error", { argsIgnorePattern: "^_", ignoreRestSiblings: true }],
      "no-restricted-imports": "off",
      "@typescript-eslint/no-restricted-imports": ["error", { patterns: [fabric] }],
    },
  },
  {
    files: Object.keys(floors).map((room) => `${room}/**/*.ts`),
    plugins: { rooms: { rules: { floors: keepFloors(floors) } } },
    rules: { "rooms/floors": "error" },
  },
  ...Object.entries(forbidden).map(([room, groups]) => ({
    files: [`${room}/**/*.ts`],
    ignores: room === "canvas-engine" ? ["canvas-engine/src/model/**"] : [],
    rules: {
      "@typescript-eslint/no-restricted-imports": ["error", {
        patterns: [fabric, only(groups, "Dependencies run downwards only: see ARCHITECTURE.md.")],
      }],
    },
  })),
  {
    files: ["canvas-engine/src/model/**/*.ts"],
    rules: { "@typescript-eslint/no-restricted-imports": "off" },
  },
);
