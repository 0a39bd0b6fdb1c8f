const numbers = new WeakMap<object, number>();
let last = 0;

/** A number that stands for what an element shows now. */
export const pixelsOf = (element: object): number => numbers.get(element) ?? repainted(element);

/** Gives an element that was painted anew a new number. */
export function repainted(element: object): number {
  numbers.set(element, ++last);
  return last;
}
