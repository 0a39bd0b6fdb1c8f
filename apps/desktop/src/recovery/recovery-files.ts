import { createHash } from "node:crypto";
import { readFileSync, readdirSync, rmSync } from "node:fs";
import { join } from "node:path";
import type { RecoveryListRow } from "@wenucraft/bridge";
import type { DesignDocument } from "@wenucraft/design-format";
import type { Alongside, Vault } from "@wenucraft/vault";
import { writeWhole } from "../files/write-whole";
import { derefDesign } from "../page-form/deref-design";

/** Unsaved work of one design, kept until it is saved or discarded. */
export interface RecoveryRecord {
  id: string;
  savedAt: string;
  doc: DesignDocument;
  /** A package had taken the design's place when this work was done. */
  isFormer?: boolean;
}

const FOLDER = "recovery";

export const recoveryFile = (vault: Vault, id: string) => join(vault.root, recoveryPath(id));

function recoveryPath(id: string): string {
  const safe = id.replace(/[^A-Za-z0-9_.-]+/g, "_");
  // Two ids never share a file: "~" stands in no id that is used unchanged.
  const suffix = safe === id ? "" : `~${createHash("sha256").update(id).digest("hex").slice(0, 12)}`;
  return join(FOLDER, `${safe}${suffix}.json`);
}

/** Null when there is none, or none that can be read. */
export function readRecovery(vault: Vault, id: string): RecoveryRecord | null {
  const record = readRecord(recoveryFile(vault, id));
  return record?.id === id ? record : null;
}

/** The record, when it holds work that was never saved; one that doesn't is deleted. */
export function pendingRecovery(vault: Vault, id: string): RecoveryRecord | null {
  const record = readRecovery(vault, id);
  if (!record) return null;
  const modified = modifiedAt(vault, id);
  if (modified === null || Date.parse(record.savedAt) <= modified) {
    clearRecovery(vault, id);
    return null;
  }
  return record;
}

/** Keeps a page's design as it is now. False when the library has no such design. */
export function writeRecovery(vault: Vault, id: string, document: DesignDocument, { isFormer = false } = {}): boolean {
  const record = (modified: number, doc: DesignDocument): RecoveryRecord => ({ id, savedAt: stampAfter(modified), doc, ...(isFormer && { isFormer }) });
  try {
    const modified = modifiedAt(vault, id);
    if (modified === null) return false;
    writeRecord(vault, record(modified, derefDesign(vault, document)));
  } catch (error) {
    if (!isOfDatabase(error)) throw error;
    // A damaged database takes no unsaved work along.
    const text = JSON.stringify(record(readModifiedAt(vault, id), document));
    vault.withRoom(() => writeWhole(recoveryFile(vault, id), text.replace(STORED_FILE, "assets/images/")));
  }
  return true;
}

const isOfDatabase = (error: unknown): boolean => Boolean((error as NodeJS.ErrnoException).code?.startsWith("SQLITE_"));

/** Up to its name. Pages name pictures, clips and tracks; of those, the database would tell no more. */
const STORED_FILE = /wenu:\/\/vault\/assets\/..\/(?=[0-9a-f]{64}\.)/g;

export function clearRecovery(vault: Vault, id: string): void {
  rmSync(recoveryFile(vault, id), { force: true });
}

export function listRecovery(vault: Vault): RecoveryListRow[] {
  const folder = join(vault.root, FOLDER);
  return filesIn(folder).flatMap((name) => {
    const id = readRecord(join(folder, name))?.id;
    const record = id === undefined ? null : pendingRecovery(vault, id);
    return record ? [{ id: record.id, name: vault.row(record.id)?.name ?? record.id, savedAt: record.savedAt }] : [];
  });
}

/**
 * Unsaved work stays with the design that it was made on, though a package or a new name gives that one another id or a
 * later date. It is written in one with that change: neither a full disk nor a kill comes between them.
 */
export const unsavedWorkOf = (vault: Vault): Alongside => (files, { from, to, modifiedAt }) => {
  // Files change last: the design that this asks about is still the former one.
  const record = pendingRecovery(vault, from);
  if (!record) return;
  const modified = Date.parse(modifiedAt) || 0;
  const savedAt = Date.parse(record.savedAt) > modified ? record.savedAt : stampAfter(modified);
  const moved: RecoveryRecord = { ...record, id: to, savedAt, doc: { ...record.doc, name: vault.row(to)!.name } };
  files.write(recoveryPath(to), JSON.stringify(moved));
  if (from !== to) files.remove(recoveryPath(from));
};

function writeRecord(vault: Vault, record: RecoveryRecord): void {
  const text = JSON.stringify(record);
  // What only unsaved work uses must not count as unused.
  vault.linkNamedAssets(record.id, text);
  vault.withRoom(() => writeWhole(recoveryFile(vault, record.id), text));
}

function readRecord(file: string): RecoveryRecord | null {
  try {
    const record = JSON.parse(readFileSync(file, "utf8")) as Partial<RecoveryRecord> | null;
    return record?.doc && record.savedAt ? (record as RecoveryRecord) : null;
  } catch {
    return null;
  }
}

function filesIn(folder: string): string[] {
  try {
    return readdirSync(folder).filter((name) => name.endsWith(".json"));
  } catch {
    return []; // nothing has ever been kept
  }
}

/** Work kept after a save is newer than it, whatever the clock says. */
const stampAfter = (modified: number) => new Date(Math.max(Date.now(), modified + 1)).toISOString();

/** When the stored design was last changed, in milliseconds; 0 when it doesn't say; null without such a design. */
const modifiedAt = (vault: Vault, id: string): number | null => (vault.hasDesign(id) ? readModifiedAt(vault, id) : null);

function readModifiedAt(vault: Vault, id: string): number {
  try {
    const manifest = JSON.parse(readFileSync(join(vault.root, "designs", id, "manifest.json"), "utf8")) as { modifiedAt?: string };
    return Date.parse(manifest.modifiedAt ?? "") || 0;
  } catch {
    return 0; // a damaged design is the last that should lose its unsaved work
  }
}
