import Connection, { type Database } from "better-sqlite3";
import { join } from "node:path";
import { ignoreForeignPlan } from "./file-changes";
import { refuseForeignPaths } from "./foreign-paths";

/** The schema that this build writes, and the highest it understands. */
export const SCHEMA_VERSION = 1;

export const SCHEMA = `
CREATE TABLE IF NOT EXISTS meta (
  key TEXT PRIMARY KEY,
  value TEXT NOT NULL
);
CREATE TABLE IF NOT EXISTS designs (
  id TEXT PRIMARY KEY,
  name TEXT NOT NULL,
  width REAL,
  height REAL,
  unit TEXT,
  dpi REAL,
  page_count INTEGER NOT NULL DEFAULT 0,
  format_version INTEGER,
  origin_source TEXT,
  origin_design_id TEXT,
  origin_order_id TEXT,
  license_resale TEXT,
  created_at TEXT,
  modified_at TEXT,
  imported_at TEXT NOT NULL,
  document_path TEXT NOT NULL,
  cover_path TEXT,
  doc_bytes INTEGER NOT NULL DEFAULT 0,
  asset_bytes INTEGER NOT NULL DEFAULT 0,
  index_row INTEGER
);
CREATE INDEX IF NOT EXISTS idx_designs_imported ON designs (imported_at DESC);
CREATE INDEX IF NOT EXISTS idx_designs_name ON designs (name COLLATE NOCASE);
CREATE TABLE IF NOT EXISTS assets (
  hash TEXT PRIMARY KEY,
  kind TEXT NOT NULL,
  ext TEXT NOT NULL,
  bytes INTEGER NOT NULL,
  path TEXT NOT NULL,
  source TEXT NOT NULL DEFAULT 'design',
  name TEXT
);
CREATE TABLE IF NOT EXISTS design_assets (
  design_id TEXT NOT NULL REFERENCES designs (id) ON DELETE CASCADE,
  hash TEXT NOT NULL REFERENCES assets (hash),
  PRIMARY KEY (design_id, hash)
);
CREATE INDEX IF NOT EXISTS idx_design_assets_hash ON design_assets (hash);
CREATE TABLE IF NOT EXISTS tags (
  design_id TEXT NOT NULL REFERENCES designs (id) ON DELETE CASCADE,
  tag TEXT NOT NULL,
  PRIMARY KEY (design_id, tag)
);
CREATE INDEX IF NOT EXISTS idx_tags_tag ON tags (tag);
CREATE TABLE IF NOT EXISTS fonts (
  family TEXT PRIMARY KEY,
  hash TEXT NOT NULL REFERENCES assets (hash),
  name TEXT NOT NULL,
  source TEXT NOT NULL DEFAULT 'design',
  added_at TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_fonts_hash ON fonts (hash);
CREATE TABLE IF NOT EXISTS kept_aside (
  hash TEXT PRIMARY KEY REFERENCES assets (hash) ON DELETE CASCADE
);
CREATE VIRTUAL TABLE IF NOT EXISTS designs_fts USING fts5 (
  name, tags, content_text, design_id UNINDEXED,
  tokenize = 'porter unicode61'
);
`;

/** Refuses a library that somebody else wrote to reach beyond its folder. */
export function openDatabase(root: string): Database {
  const db = new Connection(join(root, "vault.db"));
  try {
    migrate(db);
    refuseForeignPaths(db);
    ignoreForeignPlan(root);
    return db;
  } catch (error) {
    db.close();
    throw error;
  }
}

/** Prepares an opened connection; refuses a library that a later version of the app has written. */
export function migrate(db: Database): void {
  db.pragma("journal_mode = WAL");
  // Files are moved into place before a commit and cleaned up after it: a power cut must not undo the commit alone.
  db.pragma("synchronous = FULL");
  db.pragma("foreign_keys = ON");
  db.exec(SCHEMA);
  addColumn(db, "assets", "source", "TEXT NOT NULL DEFAULT 'design'");
  addColumn(db, "assets", "name", "TEXT");
  addColumn(db, "designs", "index_row", "INTEGER");

  const stored = db.prepare<[], { value: string }>("SELECT value FROM meta WHERE key = 'schema_version'").get();
  const version = stored ? Number(stored.value) : 0;
  if (version > SCHEMA_VERSION) {
    throw new Error(`vault schema is v${version}; this build understands up to v${SCHEMA_VERSION}. Update Wenucraft.`);
  }
  if (version !== SCHEMA_VERSION) {
    db.prepare("INSERT OR REPLACE INTO meta (key, value) VALUES ('schema_version', ?)").run(String(SCHEMA_VERSION));
  }
  noteIndexRows(db);
}

export function addColumn(db: Database, table: string, column: string, definition: string): void {
  const columns = db.pragma(`table_info(${table})`) as { name: string }[];
  if (!columns.some(({ name }) => name === column)) db.exec(`ALTER TABLE ${table} ADD COLUMN ${column} ${definition}`);
}

/** Where each design's words stand in `designs_fts`: to find them by design id means reading the whole table. */
function noteIndexRows(db: Database): void {
  const isUnknown = db.prepare("SELECT 1 FROM designs WHERE index_row IS NULL LIMIT 1").get();
  if (!isUnknown) return;
  db.exec(`
    UPDATE designs SET index_row = words.number
    FROM (SELECT rowid AS number, design_id FROM designs_fts) AS words
    WHERE words.design_id = designs.id
  `);
}
