/** Puts the picture in the middle of a transparent border, its colours multiplied by their alpha. */
export const PAD = `
precision highp float;
uniform sampler2D uTexture;
uniform vec2 uThickness;
varying vec2 vTexCoord;

void main() {
  vec2 place = (vTexCoord - uThickness) / (1.0 - 2.0 * uThickness);
  vec4 color = texture2D(uTexture, place);
  bool inside = place == clamp(place, 0.0, 1.0);
  gl_FragColor = inside ? vec4(color.rgb * color.a, color.a) : vec4(0.0);
}`;

/** Paints the outline behind the picture: as much of it as is covered by copies of the picture moved onto a circle, or also into it. */
export const OUTLINE = `
precision highp float;
uniform sampler2D uTexture;
uniform vec2 uThickness;
uniform vec4 uColor;
uniform vec2 uSpread;
varying vec2 vTexCoord;

void main() {
  vec4 picture = texture2D(uTexture, vTexCoord);
  float uncovered = 1.0;
  if (picture.a < 1.0) {
    for (int i = 0; i < 360; i++) {
      float angle = float(i) * uSpread.y;
      vec2 move = min(1.0, sqrt(float(i + 1) / uSpread.x)) * uThickness * vec2(cos(angle), sin(angle));
      uncovered *= 1.0 - texture2D(uTexture, vTexCoord + move).a;
      if (uncovered < 0.002) break;
    }
  }
  float alpha = (1.0 - uncovered) * uColor.a * (1.0 - picture.a);
  vec4 color = picture + vec4(uColor.rgb * alpha, alpha);
  gl_FragColor = color.a > 0.0 ? vec4(color.rgb / color.a, color.a) : vec4(0.0);
}`;
