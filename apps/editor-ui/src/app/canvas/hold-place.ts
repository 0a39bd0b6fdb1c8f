/** Remembers which point of the page lies under a point of the screen; the answer scrolls it back there after a change of size. */
export function holdPlace(board: HTMLElement, page: HTMLElement, x: number, y: number): () => void {
  const before = page.getBoundingClientRect();
  const across = before.width ? (x - before.left) / before.width : 0.5;
  const down = before.height ? (y - before.top) / before.height : 0.5;
  return () => {
    const after = page.getBoundingClientRect();
    board.scrollLeft += after.left + across * after.width - x;
    board.scrollTop += after.top + down * after.height - y;
  };
}
