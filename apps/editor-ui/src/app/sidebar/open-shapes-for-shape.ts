import { DestroyRef, effect, inject, untracked } from "@angular/core";
import { EditorPrefs } from "../prefs/editor-prefs";
import { CanvasBridge } from "../state/canvas-bridge";

/** When another shape is selected on the page, the panel opens from which it can be replaced. Call it while a component is being created. */
export function openShapesForShape(): void {
  const bridge = inject(CanvasBridge);
  const prefs = inject(EditorPrefs);
  let last: string | null = null;
  let pressed = false;
  let waiting = false;

  const openIfShape = () => {
    if (bridge.selection()?.zunType === "shape") prefs.setSidebarTab("shapes");
  };
  // The panel moves the board: opened under a press, it would move the shape that is being dragged.
  const down = () => (pressed = true);
  const up = () => setTimeout(() => {
    pressed = false;
    if (waiting) openIfShape();
    waiting = false;
  });
  const ends = ["pointerup", "pointercancel"] as const;
  window.addEventListener("pointerdown", down, true);
  for (const end of ends) window.addEventListener(end, up, true);
  inject(DestroyRef).onDestroy(() => {
    window.removeEventListener("pointerdown", down, true);
    for (const end of ends) window.removeEventListener(end, up, true);
  });

  effect(() => {
    const id = bridge.selection()?.id ?? null;
    untracked(() => {
      if (id === last) return;
      last = id;
      waiting = false;
      if (bridge.takeSelectedFromPanel()) return;
      if (pressed) waiting = true;
      else openIfShape();
    });
  });
}
