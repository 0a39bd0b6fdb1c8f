/** The drawing as a picture of its own: one that was cut out of a web page doesn't say that it is one, and no list could show it. */
export function standAloneDrawing(svg: Uint8Array): Uint8Array {
  // Keeps every byte, whatever the file's encoding.
  const text = Buffer.from(svg).toString("latin1");
  const root = /<svg(?=[\s/>])[^>]*/.exec(text);
  if (!root || /\sxmlns\s*=/.test(root[0])) return svg;
  const inside = root.index + "<svg".length;
  return Buffer.from(`${text.slice(0, inside)} xmlns="http://www.w3.org/2000/svg"${text.slice(inside)}`, "latin1");
}
