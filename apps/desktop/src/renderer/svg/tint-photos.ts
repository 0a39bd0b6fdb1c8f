import { canvasOf, isPattern, model, pictureEffects, withProps } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { type Undo, undoAll } from "./overrides";
import { isPhoto } from "./photo";
import { scaleOf } from "./write-as-picture";

/** Lays gradients into the photos that they lie on, so that these stay photos: as other pictures, they would be ten times as long. */
export const tintPhotos = (objects: model.FabricObject[]): Undo =>
  undoAll(visibleObjects(objects).filter((object) => object instanceof model.FabricImage).filter(isTinted).map(tint));

/** In a mask, often of letters, all pixels are for what is seen. */
const isTinted = (picture: model.FabricImage) =>
  Boolean(pictureEffects(picture)?.gradient) && isPhoto(picture.getSrc()) && !picture.clipPath && !isPattern(picture);

function tint(photo: model.FabricImage): Undo {
  const { width, height, cropX, cropY, zunStyles } = photo;
  const { x, y } = photo.getObjectScaling();
  const scale = scaleOf(photo.getBoundingRect());
  const [tinted, ctx] = canvasOf(Math.ceil(width * x * scale), Math.ceil(height * y * scale));
  const [across, down] = [tinted.width / width, tinted.height / height];
  ctx.setTransform(across, 0, 0, down, tinted.width / 2, tinted.height / 2);
  withProps(photo, { stroke: null, zunStyles: { ...zunStyles, strokeChecked: false } }, () => photo._render(ctx));
  // It is adjusted by now.
  photo.applyFilters([]);
  photo.set({ _element: tinted, _filterScalingX: across, _filterScalingY: down, cropX: 0, cropY: 0, zunStyles: { ...zunStyles, gradientChecked: false } });
  return () => photo.set({ cropX, cropY, zunStyles }).applyFilters();
}
