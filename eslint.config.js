import js from "@eslint/js";
import tseslint from "typescript-eslint";
import { keepFloors } from "./scripts/floors.mjs";

/** The map's table: what each room may use of the others. Who isn't listed stands above them all. */
const mayUse = {
  "packages/design-format": [],
  "packages/package-io": ["design-format"],
  "packages/vault": ["package-io", "design-format"],
  "packages/bridge": ["design-format"],
  "packages/desktop-shell": [],
  "canvas-engine": ["design-format"],
  "apps/editor-ui": ["canvas-engine", "bridge", "design-format"],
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

const fabric = { group: ["fabric", "fabric/*"], message: "Only canvas-engine/src/model knows the object model's library." };
const others = (room) => ({
  group: ["@wenucraft/*", ...mayUse[room].map((name) => `!@wenucraft/${name}`)],
  message: "Dependencies run downwards only: see ARCHITECTURE.md.",
});
const refuse = (...patterns) => ({ "@typescript-eslint/no-restricted-imports": ["error", { patterns }] });

export default tseslint.config(
  { ignores: ["**/dist/**", "**/.types/**", "**/.build/**", "**/.angular/**", "**/bench-out/**"] },
  js.configs.recommended,
  ...tseslint.configs.recommended,
  {
    languageOptions: { globals: { process: "readonly", console: "readonly", URL: "readonly", Buffer: "readonly", setTimeout: "readonly", clearTimeout: "readonly", performance: "readonly", fetch: "readonly", module: "writable" } },
    rules: {
      "@typescript-eslint/no-unused-vars": ["error", { argsIgnorePattern: "^_", ignoreRestSiblings: true }],
      "no-restricted-imports": "off",
      ...refuse(fabric),
    },
  },
  {
    files: Object.keys(floors).map((room) => `${room}/**/*.ts`),
    plugins: { rooms: { rules: { floors: keepFloors(floors) } } },
    rules: { "rooms/floors": "error" },
  },
  ...Object.keys(mayUse).map((room) => ({ files: [`${room}/**/*.ts`], rules: refuse(fabric, others(room)) })),
  { files: ["canvas-engine/src/model/**/*.ts"], rules: refuse(others("canvas-engine")) },
);
