/** Whether a press is on a scroll bar of what it hit. */
export function isOnScrollbar({ target, offsetX, offsetY }: MouseEvent): boolean {
  const { clientWidth, clientHeight, scrollWidth, scrollHeight } = target as Element;
  return (scrollHeight > clientHeight && offsetX >= clientWidth) || (scrollWidth > clientWidth && offsetY >= clientHeight);
}
