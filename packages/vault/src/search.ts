import type { DesignDocument } from "@wenucraft/design-format";
import { DESIGN_COLUMNS, type DesignRow } from "./design-row";
import { extractText } from "./extract-text";
import { toMatchQuery } from "./match-query";
import { isInSentence, SEAM, withAccentsApart, withNamesApart } from "./names-apart";
import { Store } from "./store";

/** The best match comes first: a word in the name weighs more than one in the tags, and that more than one in the artwork. */
const BY_WORDS = {
  where: "designs_fts MATCH @sought",
  order: "bm25(designs_fts, 10.0, 5.0, 1.0)",
  snippet: `replace(snippet(designs_fts, 2, '[', ']', '…', 8), '${SEAM}', '')`,
};

const [NAME, TEXT] = ["designs_fts.name", "content_text"].map((column) => `replace(${column}, '${SEAM}', '')`);

/** To the index, a sentence without spaces is one word: there, the texts themselves are searched. Lines may end within what is sought. */
const BY_PARTS = {
  where: `NOT EXISTS (
    SELECT 1 FROM json_each(@sought)
    WHERE instr(lower(replace(${NAME} || ' ' || designs_fts.tags || ' ' || ${TEXT}, ' ', '')), lower(value)) = 0
  )`,
  order: `instr(lower(${NAME}), lower(@sought ->> 0)) = 0, imported_at DESC`,
  snippet: `replace(substr(${TEXT}, instr(${TEXT}, @sought ->> 0), 30), @sought ->> 0, '[' || (@sought ->> 0) || ']')`,
};

/** Lists designs and finds them by name, tags and the words in their artwork. */
export class Search extends Store {
  list({ limit = 50, offset = 0 }: { limit?: number; offset?: number } = {}): DesignRow[] {
    return this.s<DesignRow>(`SELECT ${DESIGN_COLUMNS} FROM designs ORDER BY imported_at DESC LIMIT ? OFFSET ?`).all(limit, offset);
  }

  /** How many designs the query matches; all of them without one. */
  count(query?: string): number {
    if (!query) return this.s<{ n: number }>("SELECT count(*) AS n FROM designs").get()!.n;
    const { where, sought } = this.wayToFind(query);
    if (!sought) return 0;
    return this.s<{ n: number }>(
      `SELECT count(*) AS n FROM designs_fts JOIN designs ON designs.id = designs_fts.design_id WHERE ${where}`,
    ).get({ sought })!.n;
  }

  search(query: string, limit = 50, offset = 0): DesignRow[] {
    const { where, order, snippet, sought } = this.wayToFind(query);
    if (!sought) return [];
    return this.s<DesignRow>(
      `SELECT ${DESIGN_COLUMNS}, ${snippet} AS snippet
       FROM designs_fts JOIN designs ON designs.id = designs_fts.design_id
       WHERE ${where} ORDER BY ${order} LIMIT @limit OFFSET @offset`,
    ).all({ sought, limit, offset });
  }

  private wayToFind(query: string): typeof BY_WORDS & { sought: string } {
    if (!isInSentence(query)) return { ...BY_WORDS, sought: this.matchFor(query) };
    const parts = withAccentsApart(query).match(/[\p{L}\p{M}\p{N}]+/gu);
    return { ...BY_PARTS, sought: parts ? JSON.stringify(parts) : "" };
  }

  /**
   * The index knows "invitation" by its stem, "invit". While the word is being typed, "invita" therefore finds nothing:
   * then the whole word is asked for.
   */
  private matchFor(query: string): string {
    const match = toMatchQuery(query);
    if (!match || this.s("SELECT 1 FROM designs_fts WHERE designs_fts MATCH ?").get(match)) return match;
    return toMatchQuery(query.replace(/[\p{L}\p{N}]+\s*$/u, (typed) => this.wholeWord(typed.trimEnd())));
  }

  private wholeWord(typed: string): string {
    const pattern = new RegExp(`(?<![\\p{L}\\p{N}])${typed}[\\p{L}\\p{N}]*`, "iu");
    const rows = this.s<{ text: string }>("SELECT name || ' ' || tags || ' ' || content_text AS text FROM designs_fts WHERE text LIKE '%' || ? || '%'");
    for (const { text } of rows.iterate(typed)) {
      const word = pattern.exec(text)?.[0];
      if (word) return word;
    }
    return typed;
  }

  /** Rewrites the words by which a design is found. */
  protected reindex(id: string, doc: DesignDocument, tags: readonly string[]): void {
    this.removeFromIndex(id);
    const words = [withNamesApart(String(doc.name ?? "")), tags.join(" "), withNamesApart(extractText(doc))];
    const { lastInsertRowid } = this.s("INSERT INTO designs_fts (name, tags, content_text, design_id) VALUES (?, ?, ?, ?)").run(
      ...words.map(withAccentsApart),
      id,
    );
    this.s("UPDATE designs SET index_row = ? WHERE id = ?").run(lastInsertRowid, id);
  }

  protected removeFromIndex(id: string): void {
    const row = this.s<{ index_row: number | null }>("SELECT index_row FROM designs WHERE id = ?").get(id)?.index_row;
    if (row == null) return;
    const { changes } = this.s("DELETE FROM designs_fts WHERE rowid = ? AND design_id = ?").run(row, id);
    // An older version of the app has written the design since, and noted no row.
    if (changes === 0) this.s("DELETE FROM designs_fts WHERE design_id = ?").run(id);
  }
}
