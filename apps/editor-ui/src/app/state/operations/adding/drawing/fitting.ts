interface Size {
  width: number;
  height: number;
}

/** How a picture lies in a box: how much it grows, and in its own units the box's size and the room before it, less than nothing where it is cut. */
export function fittingOf({ preserveAspectRatio }: Pick<SVGFitToViewBox, "preserveAspectRatio">, box: Size, own: Size) {
  const [across, down] = [box.width / own.width, box.height / own.height];
  const { align, meetOrSlice } = preserveAspectRatio.baseVal;
  const even = meetOrSlice === SVGPreserveAspectRatio.SVG_MEETORSLICE_SLICE ? Math.max(across, down) : Math.min(across, down);
  const isStretched = align === SVGPreserveAspectRatio.SVG_PRESERVEASPECTRATIO_NONE;
  const [scaleX, scaleY] = isStretched ? [across, down] : [even, even];
  // The ways to align count through the columns, then through the rows.
  const [column, row] = isStretched ? [0, 0] : [(align - 2) % 3, Math.floor((align - 2) / 3)];
  const [width, height] = [box.width / scaleX, box.height / scaleY];
  return { scaleX, scaleY, width, height, left: (column * (width - own.width)) / 2, top: (row * (height - own.height)) / 2 };
}
