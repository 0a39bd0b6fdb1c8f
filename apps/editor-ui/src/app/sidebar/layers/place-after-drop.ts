/** The place in the stack that puts an element directly in front of another, or directly behind it. */
export function placeAfterDrop(dragged: number, target: number, above: boolean): number {
  // Once the dragged element is taken out, those in front of it move down by one.
  const left = dragged < target ? target - 1 : target;
  return above ? left + 1 : left;
}
