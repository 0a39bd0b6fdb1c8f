const radians = (degrees: number) => (degrees * Math.PI) / 180;

export const MathCanvas = {
  /** The end points of a linear gradient across a box, at an angle in degrees. */
  getLinePositionsByAngle(angle: number, width: number, height: number) {
    const a = -radians(Math.trunc(angle + 270));
    // Stored gradients were made from whole percentages.
    const percent = (value: number) => Math.round(50 + 50 * value);
    return {
      x1: (percent(Math.sin(a)) * width) / 100,
      y1: (percent(Math.cos(a)) * height) / 100,
      x2: (percent(Math.sin(a + Math.PI)) * width) / 100,
      y2: (percent(Math.cos(a + Math.PI)) * height) / 100,
    };
  },

  formatDistanceByAngle: (angle: number, distance: number) => ({
    xDistance: Math.round(Math.cos(radians(angle)) * distance),
    yDistance: Math.round(Math.sin(radians(angle)) * distance),
  }),
};
