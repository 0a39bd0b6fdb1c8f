/** Where a picture stands, and which part of it: what all its copies have in common. */
const GEOMETRY = /\s(?:x|y|width|height|preserveAspectRatio|(?:xlink:)?href)="[^"]*"/g;

/**
 * Drawings with every picture written once, and named wherever it stands: a sheet may hold dozens of copies of a page.
 * Answers the drawings, and the markup that holds the pictures.
 */
export function sharePictures(bodies: string[]): { bodies: string[]; pictures: string } {
  const known = new Map<string, string>();
  const share = (tag: string, attributes: string) => {
    const picture = (attributes.match(GEOMETRY) ?? []).join("");
    if (!picture.includes("data:")) return tag;
    if (!known.has(picture)) known.set(picture, `shared-picture-${known.size}`);
    return `<g${attributes.replace(GEOMETRY, "")}><use href="#${known.get(picture)}"></use></g>`;
  };
  const shared = bodies.map((body) => body.replace(/<image\b([^>]*)><\/image>/g, share));
  const pictures = [...known].map(([picture, id]) => `<image id="${id}"${picture}></image>`).join("");
  return { bodies: shared, pictures: pictures && `<svg width="0" height="0" style="position:absolute"><defs>${pictures}</defs></svg>` };
}
