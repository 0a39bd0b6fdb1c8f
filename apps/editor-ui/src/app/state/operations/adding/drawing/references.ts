/** The address of what an element refers to. */
export const linkOf = (element: Element): string => (element.getAttribute("href") ?? element.getAttribute("xlink:href") ?? "").trim();

export const linkedBy = (element: Element): Element | null => element.ownerDocument.getElementById(linkOf(element).slice(1));

/** What a style such as `url("#sky")` names. */
export function namedIn(style: string, { ownerDocument }: Element): Element | null {
  const id = /^url\("?#([^")]*)"?\)/.exec(style)?.[1];
  return id ? ownerDocument.getElementById(id) : null;
}

/** Gradients and patterns take from others what they don't say themselves. */
export function withInherited<E extends Element>(source: E) {
  const holders = [source];
  for (let next = linkedBy(source); next && !holders.includes(next as E); next = linkedBy(next)) holders.push(next as E);
  const has = (name: string) => (holder: E) => name in holder && holder.hasAttribute(name);
  const saying = (name: string) => holders.find(has(name)) ?? source;
  return {
    says: (name: string) => holders.some(has(name)),
    saying,
    /** The first that has any of these elements in it. */
    holding: (elements: string): E | undefined => holders.find((holder) => holder.querySelector(elements)),
    /** In the drawing's units, or as a share of what is painted. */
    length(name: string, isShare: boolean): number {
      const { baseVal } = (saying(name) as unknown as Record<string, SVGAnimatedLength>)[name]!;
      if (!isShare) return baseVal.value;
      return baseVal.valueInSpecifiedUnits / (baseVal.unitType === SVGLength.SVG_LENGTHTYPE_PERCENTAGE ? 100 : 1);
    },
  };
}
