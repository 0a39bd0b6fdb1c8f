import { canvasOf, type model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { type Undo, undoAll } from "./overrides";

type Clip = model.FabricImage & { _element: HTMLVideoElement };

const isClip = (object: model.FabricObject): object is Clip => "_element" in object && object._element instanceof HTMLVideoElement;

/** Puts the frame that a clip shows in the clip's place. */
export const freezeVideos = (objects: model.FabricObject[]): Undo => undoAll(visibleObjects(objects).filter(isClip).map(freeze));

function freeze(clip: Clip): Undo {
  const { _element: video, _originalElement: original } = clip;
  const side = (...lengths: number[]) => Math.max(1, Math.round(lengths.find((length) => length > 0) ?? 1));
  const [frame, ctx] = canvasOf(side(clip.width, video.videoWidth), side(clip.height, video.videoHeight));
  ctx.drawImage(video, 0, 0, frame.width, frame.height);
  Object.assign(clip, { _element: frame, _originalElement: frame });
  return () => Object.assign(clip, { _element: video, _originalElement: original });
}
