import type { MenuItem, ShellWindow } from "../types";
import type { Command } from "./menu";

export type Role = Extract<MenuItem, { type: "role" }>["role"];

/** A visible window, as far as the application's menu needs one. */
export interface MenuWindow extends ShellWindow {
  choose(menu: MenuItem[], at?: { x: number; y: number }): Promise<Command | null>;
  minimize(): Promise<void>;
  toggleFullscreen(): Promise<void>;
  toggleDeveloperTools(): Promise<void>;
}

interface RoleDescription {
  label: string;
  accelerator?: string;
  /** The page and the browser hear the keys of text editing themselves. */
  heardByPage?: boolean;
  run(window: MenuWindow, quit: () => Promise<void>): Promise<unknown>;
}

/** Pressing the keys does it wherever the focus is: in a text field or in what the page itself edits. */
const editing = (label: string, accelerator: string, code: string): RoleDescription => ({
  label,
  accelerator,
  heardByPage: true,
  run: ({ input }) => input.key(code, accelerator.includes("Shift") ? ["control", "shift"] : ["control"]),
});

export const ROLES: Record<Role, RoleDescription> = {
  quit: { label: "Quit", accelerator: "CmdOrCtrl+Q", run: (_window, quit) => quit() },
  close: { label: "Close Window", run: (window) => window.close() },
  undo: editing("Undo", "CmdOrCtrl+Z", "KeyZ"),
  redo: editing("Redo", "CmdOrCtrl+Shift+Z", "KeyZ"),
  cut: editing("Cut", "CmdOrCtrl+X", "KeyX"),
  copy: editing("Copy", "CmdOrCtrl+C", "KeyC"),
  paste: editing("Paste", "CmdOrCtrl+V", "KeyV"),
  selectAll: editing("Select All", "CmdOrCtrl+A", "KeyA"),
  minimize: { label: "Minimize", run: (window) => window.minimize() },
  fullscreen: { label: "Toggle Full Screen", accelerator: "F11", run: (window) => window.toggleFullscreen() },
  developerTools: { label: "Toggle Developer Tools", accelerator: "CmdOrCtrl+Shift+I", run: (window) => window.toggleDeveloperTools() },
};
