import { Canvas } from "fabric";

/** Events and event fields that hosts and hooks count on beside the library's own. */

const endOfGesture: Record<string, string> = {
  drag: "object:moved",
  rotate: "object:rotated",
  scale: "object:scaled",
  scaleX: "object:scaled",
  scaleY: "object:scaled",
  resizing: "object:scaled",
};

const fire = Canvas.prototype.fire as (this: Canvas, name: string, event?: Record<string, unknown>) => void;

function fireEvent(this: Canvas, name: string, event?: Record<string, unknown>) {
  if (event?.["scenePoint"]) {
    event["pointer"] ??= event["viewportPoint"];
    event["absolutePointer"] ??= event["scenePoint"];
  }
  if (name === "selection:created" || name === "selection:updated") {
    event = { ...event, target: event?.["target"] ?? this.getActiveObject() };
  }
  // A text's side handle changes its width, which is a way of scaling for whatever follows the text.
  if (name === "object:resizing") fire.call(this, "object:scaling", event);
  // What finishes a gesture comes before what records it.
  const finished = name === "object:modified" && endOfGesture[event?.["action"] as string];
  if (finished) fire.call(this, finished, event);
  fire.call(this, name, event);
}

Canvas.prototype.fire = fireEvent as Canvas["fire"];

declare module "fabric" {
  interface CanvasEvents {
    "object:moved": CanvasEvents["object:modified"];
    "object:scaled": CanvasEvents["object:modified"];
    "object:rotated": CanvasEvents["object:modified"];
  }
}
