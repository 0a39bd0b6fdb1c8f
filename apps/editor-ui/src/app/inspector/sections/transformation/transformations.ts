/*
 * Gathers the shapes into one list, from which come the choices on offer, the match for a given
 * text and the label for a summary. `NONE` stands for straight text and is also the answer when no
 * other shape fits. Callers compare descriptors by identity, so they have to use the objects from
 * this list and not copies.
 */
import type { TextStyleSummary } from "../../../state/canvas-bridge";
import { curvedShape, DISTORT } from "./curved-shapes";
import type { TransformationDescriptor } from "./descriptor";
import { pathShape } from "./path-shapes";

export const NONE: TransformationDescriptor = {
  id: "none",
  label: "None",
  hint: "Straight text",
  controls: [],
  // A missing summary counts as switched off.
  active: ({ curved, path }) => !curved?.on && !path?.on,
  read: () => 0,
  write: () => {},
  enable(bridge) {
    bridge.setCurved(false);
    bridge.setTextPath(false);
  },
};

/** Every shape that a text can have, in the panel's order. */
export const TRANSFORMATIONS: readonly TransformationDescriptor[] = [
  NONE,
  pathShape("custom", "Custom", "Draw the line the text follows", "custom"),
  DISTORT,
  pathShape("circle", "Circle", "Set the text around a circle", "circle", { key: "radius", label: "Circle size", unit: "%", min: 1, max: 100 }),
  curvedShape("angle", "Angle", "Letters turned along a shallow arc", "arc"),
  curvedShape("arch", "Arch", "Bend the line into an arch", "curved"),
  curvedShape("rise", "Rise", "Letters growing from small to large", "smallToLarge"),
  pathShape(
    "wave", "Wave", "Run the text along a wave", "wave",
    { key: "waveHeight", label: "Wave height", unit: "%", min: -100, max: 100 },
    { key: "waveWidth", label: "Length", unit: "%", min: 0, max: 100 },
  ),
  curvedShape("flag", "Flag", "Large letters falling away to small", "largeToSmallTop"),
  curvedShape("bulge", "Bulge", "Letters swelling in the middle", "bulge", { legacy: true }),
];

/**
 * A legacy shape stays in `TRANSFORMATIONS`, so `shapeOf2` still recognises a text that has it.
 */
export const OFFERED = TRANSFORMATIONS.filter(({ legacy }) => !legacy);

/** The shape that a text has now. */
export const shapeOf2 = (style: TextStyleSummary): TransformationDescriptor =>
  TRANSFORMATIONS.find((shape) => shape !== NONE && shape.active(style)) ?? NONE;

/**
 * No style and no shape both give an empty summary, so the label "None" isn't shown there.
 */
export const transformationSummary = (style: TextStyleSummary | null): string => {
  const shape = style ? shapeOf2(style) : NONE;
  return shape === NONE ? "" : shape.label;
};
