const PICTURE = /<image\b([^>]*)><\/image>/g;
/** What all copies of a picture have in common. */
const CONTENT = /\s(?:width|height|preserveAspectRatio|(?:xlink:)?href)="[^"]*"/g;
const PLACE = /\s[xy]="[^"]*"/g;

const joined = (attributes: string, part: RegExp) => (attributes.match(part) ?? []).join("");

/**
 * Drawings in which each picture that stands in several places is written once, and named there: a photo may be repeated
 * all over a page, and a sheet may hold dozens of `copies` of a page. Answers the drawings, and the markup of those pictures,
 * whose ids begin with `name`.
 */
export function sharePictures(drawings: string[], name: string, copies = 1): { drawings: string[]; pictures: string } {
  const places = new Map<string, number>();
  for (const drawing of drawings) {
    for (const [, attributes] of drawing.matchAll(PICTURE)) {
      const content = joined(attributes!, CONTENT);
      places.set(content, (places.get(content) ?? 0) + 1);
    }
  }
  const shared = [...places.keys()].filter((content) => places.get(content)! * copies > 1);
  const ids = new Map(shared.map((content, index) => [content, `${name}-${index}`]));
  const share = (tag: string, attributes: string) => {
    const id = ids.get(joined(attributes, CONTENT));
    const look = attributes.replace(CONTENT, "").replace(PLACE, "");
    return id ? `<g${look}><use${joined(attributes, PLACE)} xlink:href="#${id}"></use></g>` : tag;
  };
  return {
    drawings: drawings.map((drawing) => drawing.replace(PICTURE, share)),
    pictures: [...ids].map(([content, id]) => `<image id="${id}"${content}></image>\n`).join(""),
  };
}
