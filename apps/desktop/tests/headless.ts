import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Answer, EventChannel, RequestChannel } from "@wenucraft/bridge";
import type { MessageBoxOptions, Shell, ShellWindow } from "@wenucraft/desktop-shell";
import { Vault } from "@wenucraft/vault";
import type { App } from "../src/app";
import { launchOptions } from "../src/arguments";
import { registerIpc } from "../src/channels";
import { EXPORTERS, type Exporters } from "../src/exports";
import { CameIn } from "../src/recovery/came-in";
import { noSeams } from "../src/seams";
import { Updater } from "../src/updates/updater";

type Dialog = Parameters<Shell["dialogs"]["save"]>[1] & Parameters<Shell["dialogs"]["open"]>[1];

export interface HeadlessApp {
  app: App;
  vault: Vault;
  folder: string;
  request<C extends RequestChannel>(channel: C, ...args: unknown[]): Promise<Answer<C>>;
  /** What the person does: the next answers to questions (button numbers) and to file dialogs (paths). */
  will: { answer: number[]; choose: (string | null)[] };
  asked: { questions: MessageBoxOptions[]; dialogs: Dialog[] };
  events: [EventChannel, unknown][];
  close(): void;
}

/** Covers are made without being drawn; those of the designs named here fail. */
export const drawingCovers = (failing: string[] = []): Exporters["generateCovers"] => async ({ ids, onCover }) => {
  const isMade = (id: string) => !failing.includes(id);
  for (const id of ids) onCover?.(id, isMade(id));
  const made = ids.filter(isMade).length;
  return { made, failed: ids.length - made };
};

/** The main process on a real library, without a browser: a person who does as told stands in for dialogs. */
export function headlessApp(): HeadlessApp {
  const folder = mkdtempSync(join(tmpdir(), "wenu-headless-"));
  const vault = Vault.open(join(folder, "library"));
  const will: HeadlessApp["will"] = { answer: [], choose: [] };
  const asked: HeadlessApp["asked"] = { questions: [], dialogs: [] };
  const events: HeadlessApp["events"] = [];
  const choose = async (_owner: unknown, dialog: Dialog) => {
    asked.dialogs.push(dialog);
    return will.choose.shift() ?? null;
  };
  const mainWindow = {
    send: (channel: EventChannel, payload: unknown) => void events.push([channel, payload]),
    async messageBox(question: MessageBoxOptions) {
      asked.questions.push(question);
      const answer = will.answer.shift();
      if (answer === undefined) throw new Error(`Nobody answers “${question.message}”`);
      return answer;
    },
  } as unknown as ShellWindow;
  const dialogs = { save: choose, open: async (owner: unknown, dialog: Dialog) => (await choose(owner, dialog))?.split(":") ?? null };
  /** Where drawings are tried: each can be drawn. */
  const createWindow = async () => ({ evaluate: async () => {}, processorClock: async () => async () => 0, onCrashed: () => () => {}, destroy: async () => {} });
  const app: App = {
    places: { VAULT_DIR: vault.root, LOG_FILE: join(vault.root, "logs/app.log"), PACKAGED: false, EDITOR_HTML: "", RENDERER_HTML: "", APP_ASSETS: "", userData: folder, folder },
    description: { name: "wenucraft", version: "1.0.0" },
    launch: launchOptions([]),
    shell: { dialogs, createWindow, versions: { shell: "1", browser: "2", node: "3" } } as unknown as Shell,
    vault,
    exporters: { ...EXPORTERS, generateCovers: drawingCovers() },
    seams: noSeams(),
    mainWindow,
    blockedRequests: 0,
    editorDirty: false,
    allowClose: false,
    lastExportDir: null,
    lastOpenDir: null,
    covers: { waiting: new Set(), isDrawing: false },
    cameIn: new CameIn(vault),
    restart: false,
    end: async () => {},
  };
  const handle = registerIpc(app, new Updater(app));
  return {
    app, vault, folder, will, asked, events,
    request: async (channel, ...args) => handle(channel, args) as never,
    close() {
      vault.close();
      rmSync(folder, { recursive: true, force: true });
    },
  };
}
