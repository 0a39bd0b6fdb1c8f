/**
 * The browser knows how a drawing looks, whatever styles, units and transforms its file is written with. Here it lays one out, in a
 * frame that nobody sees: from there, its styles reach nothing else, and its scripts don't run.
 */
export function inQuietFrame<R>(drawing: SVGSVGElement, read: () => R): R {
  const frame = document.createElement("iframe");
  frame.sandbox.add("allow-same-origin");
  // Some drawings have other colours for dark screens. Pages are paper.
  frame.style.cssText = "position: fixed; visibility: hidden; color-scheme: light";
  document.body.append(frame);
  try {
    const page = frame.contentDocument!;
    // Until it is opened, it goes by the rules of old pages: the classes "a" and "A" are the same there.
    page.open();
    page.append(drawing);
    return read();
  } finally {
    frame.remove();
  }
}
