/** A plain colour as lower-case "#rrggbb"; null for names, gradients, patterns and what can't be seen. */
export function hex(value: unknown): string | null {
  if (typeof value !== "string") return null;
  const text = value.trim().toLowerCase();
  if (/^#[0-9a-f]{6}$/.test(text)) return text;
  if (/^#[0-9a-f]{3}$/.test(text)) return text.replace(/[0-9a-f]/g, "$&$&");
  const parts = /^rgba?\(\s*(\d+)[\s,]+(\d+)[\s,]+(\d+)(?:[\s,/]+([\d.]+))?\s*\)$/.exec(text);
  if (!parts || (parts[4] !== undefined && !(Number(parts[4]) > 0))) return null;
  return `#${parts.slice(1, 4).map((part) => Math.min(255, Number(part)).toString(16).padStart(2, "0")).join("")}`;
}

/** A colour that looks like this one, and that nobody picks. */
export const lookalike = (colour: string): string => colour.slice(0, 2) + (parseInt(colour[2]!, 16) ^ 1).toString(16) + colour.slice(3);
