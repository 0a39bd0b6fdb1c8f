/** The parts of the editor that a person may switch off. That only hides their controls: no design changes. */
export const EDITOR_FEATURES = [
  { key: "letters", label: "Letter", hint: "Alignment, line height, letter spacing and letter colours" },
  { key: "align", label: "Align, rotate & flip", hint: "Place an element on the page, turn it, mirror it" },
  { key: "transform", label: "Transform", hint: "Position, size and rotation as numbers" },
  { key: "blend", label: "Opacity & blending", hint: "See-through, blend mode, cut out in download" },
  { key: "transformation", label: "Transformation", hint: "Arch, circle and wave text" },
  { key: "effects", label: "Stroke & effects", hint: "Outline, shadow and gradient" },
  { key: "adjust", label: "Adjust", hint: "Brightness, contrast, blur and the rest, for pictures" },
  { key: "mask", label: "Mask", hint: "Clip a picture to a shape or to text" },
  { key: "pattern", label: "Pattern", hint: "Repeat an element across the page" },
  { key: "svg", label: "SVG colours", hint: "Recolour the parts of an SVG" },
  { key: "follow", label: "Follow object", hint: "A text that copies another text" },
  { key: "glyphs", label: "Glyphs", hint: "The font’s swashes, ornaments and special characters" },
  { key: "arrange", label: "Arrange", hint: "Group, and the front-to-back order" },
] as const;

/**
 * The union of the keys above, so a new entry in the list extends it by itself. This depends on
 * the list being declared as const: without that, key would be a plain string and a misspelt one
 * would compile. With it, setVisible accepts "mask" but not "masks", while visible takes any
 * string and answers true for one that isn't hidden.
 */
export type FeatureKey = (typeof EDITOR_FEATURES)[number]["key"];
