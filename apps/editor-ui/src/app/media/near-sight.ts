/** Far enough ahead that nobody sees it come. Lists scroll inside panels, where a root margin doesn't reach. */
const NEAR = { threshold: 0, scrollMargin: "600px" };

const watched = new Map<Element, (isNear: boolean) => void>();
let observer: IntersectionObserver | null = null;

/** Tells, whenever it changes, whether an element is in sight or will be soon. Answers how to stop. */
export function watchSight(element: Element, tell: (isNear: boolean) => void): () => void {
  observer ??= observe();
  watched.set(element, tell);
  observer.observe(element);
  return () => {
    watched.delete(element);
    observer!.unobserve(element);
  };
}

/** Has an element told of again, also when nothing changed. */
export function lookAgain(element: Element): void {
  observer!.unobserve(element);
  observer!.observe(element);
}

function observe(): IntersectionObserver {
  // Chromium overlooks at times what a wheel brought into sight.
  window.addEventListener("scrollend", () => [...watched.keys()].forEach(lookAgain), true);
  return new IntersectionObserver((seen) => seen.forEach(({ target, isIntersecting }) => watched.get(target)?.(isIntersecting)), NEAR);
}
