interface Place {
  x: number;
  y: number;
  /** The point of the page, as parts of its width and height. */
  across: number;
  down: number;
}

/** Keeps a point of the page under a point of the screen while the page changes its size. */
export class HeldPlace {
  /** With where the page was left. */
  private last: (Place & { left: number; top: number }) | null = null;

  /** The answer scrolls back what now lies at x and y. */
  hold(board: HTMLElement, page: HTMLElement, x: number, y: number): () => void {
    const { left, top, width, height } = page.getBoundingClientRect();
    const { last } = this;
    // A page that is seen whole can't be scrolled, and its point moves away: with the next steps, it comes back.
    const goesOn = last && last.left === left && last.top === top && Math.hypot(x - last.x, y - last.y) < 5;
    const place = goesOn ? last : { x, y, across: width ? (x - left) / width : 0.5, down: height ? (y - top) / height : 0.5 };
    return () => {
      const after = page.getBoundingClientRect();
      board.scrollLeft += after.left + place.across * after.width - place.x;
      board.scrollTop += after.top + place.down * after.height - place.y;
      const { left, top } = page.getBoundingClientRect();
      this.last = { ...place, left, top };
    };
  }
}
