/** Gives every id that a drawing defines, and each reference to one, a suffix: several drawings can then share a document. */
export function namespaceIds(body: string, tag: string): string {
  const ids = new Set(Array.from(body.matchAll(/\sid="([^"]*)"/g), ([, id]) => id));
  if (ids.size === 0) return body;
  return body.replace(/(\sid="|url\(#|href=["']#)([^"')]*)/g, (whole, start: string, name: string) => (ids.has(name) ? start + name + tag : whole));
}
