import { walkTexts, type DesignDocument } from "@wenucraft/design-format";

/** Enough to find a design by; one huge design must not fill the index. */
const MAX_LENGTH = 20_000;

/** The words inside a design's artwork: its texts and the names of its elements. */
export function extractText(doc: Partial<DesignDocument>): string {
  const texts: string[] = [];
  walkTexts(doc.pages, (_owner, key, value) => {
    if (key === "text" || key === "zunName") texts.push(value);
  });
  return texts.join(" ").replace(/\s+/g, " ").trim().slice(0, MAX_LENGTH);
}
