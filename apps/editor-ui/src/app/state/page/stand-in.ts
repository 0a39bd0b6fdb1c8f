/**
 * Takes what is typed while the text that was open on the canvas is away. Like that one's, it is a field of the canvas.
 * The answer takes it away again, and tells what was typed.
 */
export function standInForText(): () => string {
  const field = document.createElement("textarea");
  field.dataset["fabric"] = "stand-in";
  field.style.cssText = "position: fixed; top: 0; left: 0; opacity: 0; pointer-events: none";
  document.body.append(field);
  field.focus({ preventScroll: true });
  return () => {
    field.blur();
    field.remove();
    return field.value;
  };
}
