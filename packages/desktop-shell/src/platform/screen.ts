/** Without one the browser would end at once, and not say why. */
export function requireScreen(): void {
  if (!process.env["DISPLAY"] && !process.env["WAYLAND_DISPLAY"]) throw new Error("There is no screen to open a window on.");
}
