import type { UnsavedChoice } from "@wenucraft/bridge";
import type { DesignDocument } from "@wenucraft/design-format";
import type { App } from "../app";
import { ask } from "../dialogs/ask";
import { resolveDesign } from "../page-form/resolve-design";
import { listRecovery, pendingRecovery, writeRecovery } from "../recovery/recovery-files";
import { asText, type Handlers } from "./handlers";

/** Copies of unsaved work, and the questions asked before any of it is lost. */
export const unsavedWorkChannels = (app: App) => ({
  "recovery:write": (id, document) => writeRecovery(app.vault, asText(id), document as DesignDocument, { isFormer: app.cameIn.isUnseen(asText(id)) }),

  "recovery:clear": (id) => {
    app.cameIn.clearUnsavedWork(asText(id));
    return true;
  },

  "recovery:list": () => listRecovery(app.vault),

  "recovery:offer": async (design) => {
    const id = asText(design);
    const record = pendingRecovery(app.vault, id);
    if (!record) return null;
    // A package may come in while the question waits.
    app.cameIn.opens(id, record);
    const choice = await recoverChoice(app, record.savedAt);
    if (choice === "restore") return resolveDesign(app.vault, id, record.doc);
    if (choice === "discard") app.cameIn.clearUnsavedWork(id);
    return null;
  },

  "dialog:unsaved": async (name) => {
    if (app.seams.forcedUnsavedChoice) return app.seams.forcedUnsavedChoice;
    const answer = await ask(app, {
      kind: "warning",
      message: `Save changes to “${asText(name)}”?`,
      detail: "Your changes will be lost if you do not save them.",
      buttons: ["Save", "Don't save", "Cancel"],
      defaultButton: 0,
      cancelButton: 2,
    });
    const choice = (["save", "discard"] as UnsavedChoice[])[answer] ?? "cancel";
    // Who stays has called off the restart that may have led to this question.
    if (choice === "cancel") app.restart = false;
    return choice;
  },

  "dialog:delete-page": async (number) =>
    1 === (await ask(app, {
      kind: "warning",
      message: `Delete page ${Number(number)}?`,
      detail: "Everything on it goes too. This cannot be undone.",
      buttons: ["Cancel", "Delete"],
      defaultButton: 0,
      cancelButton: 0,
    })),

  "editor:dirty": (dirty) => {
    app.editorDirty = Boolean(dirty);
    return true;
  },

  "app:close-now": () => {
    app.allowClose = true;
    void app.mainWindow?.close();
    return true;
  },
}) satisfies Partial<Handlers>;

async function recoverChoice(app: App, savedAt: string): Promise<string> {
  if (app.seams.forcedRecoverChoice) return app.seams.forcedRecoverChoice;
  const answer = await ask(app, {
    kind: "question",
    message: "Restore unsaved changes?",
    detail: `This design has changes from ${new Date(savedAt).toLocaleString()} that were never saved — the app closed before they were. Restore them?`,
    buttons: ["Restore", "Discard"],
    defaultButton: 0,
    cancelButton: 1,
  });
  return answer === 0 ? "restore" : "discard";
}
