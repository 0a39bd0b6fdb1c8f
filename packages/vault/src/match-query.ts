import { withNumbersApart } from "./names-apart";

/** The full-text query for what a person typed: every word must begin a word of the design; "" when no word is left. */
export function toMatchQuery(input: string | null | undefined): string {
  return (input ?? "")
    .split(/\s+/)
    .map(toTerm)
    .filter((term) => term !== "")
    .join(" AND ");
}

/**
 * "e-mail" finds "email" as well as "e-mail", which the index holds as two words; accents may be written as one
 * character or two. Only letters, digits, "_" and accents get through, so that no text can change the query's structure.
 */
function toTerm(word: string): string {
  const joined = word.replace(/[^\p{L}\p{N}_]/gu, "");
  if (joined === "") return "";
  const split = ["NFC", "NFD"].map((form) => word.normalize(form).replace(/[^\p{L}\p{N}\p{M}_]+/gu, " ").trim());
  const apart = withNumbersApart(split[0]!, " ");
  const forms = [...new Set([joined, apart, ...split])].map((form) => `"${form}"*`);
  // "250g" finds "250 g", but no 250 guests.
  const units = apart.replace(/(?<=\p{Nd})\p{L}(?!\p{L})/gu, " $& ").trim();
  if (units !== apart) forms.push(`"${units}"${/\p{L}$/u.test(units) ? "" : "*"}`);
  return forms.length === 1 ? forms[0]! : `(${forms.join(" OR ")})`;
}
