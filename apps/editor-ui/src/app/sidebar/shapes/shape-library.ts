import type { BuiltInShape } from "../../state/canvas-bridge";
import { annulus, circle, polygon, star, sun } from "./outlines";

interface ShapeGroup {
  name: string;
  shapes: BuiltInShape[];
}

/** The shapes that come with the editor. People's favourites are stored by `id`. */
export const SHAPE_GROUPS: readonly ShapeGroup[] = [
  {
    name: "Basic",
    shapes: [
      { id: "circle", name: "Circle", d: circle(48) },
      { id: "oval", name: "Oval", d: "M 2 50 a 48 32 0 1 0 96 0 a 48 32 0 1 0 -96 0 Z" },
      { id: "square", name: "Square", d: "M 4 4 H 96 V 96 H 4 Z" },
      { id: "rectangle", name: "Rectangle", d: "M 2 18 H 98 V 82 H 2 Z" },
      { id: "rounded-rect", name: "Rounded rectangle", d: "M 14 18 H 86 a 12 12 0 0 1 12 12 V 70 a 12 12 0 0 1 -12 12 H 14 a 12 12 0 0 1 -12 -12 V 30 a 12 12 0 0 1 12 -12 Z" },
      { id: "triangle", name: "Triangle", d: polygon(3) },
      { id: "diamond", name: "Diamond", d: "M 50 2 L 98 50 L 50 98 L 2 50 Z" },
    ],
  },
  {
    name: "Polygons",
    shapes: [
      { id: "pentagon", name: "Pentagon", d: polygon(5) },
      { id: "hexagon", name: "Hexagon", d: polygon(6) },
      { id: "heptagon", name: "Heptagon", d: polygon(7) },
      { id: "octagon", name: "Octagon", d: polygon(8) },
      { id: "nonagon", name: "Nonagon", d: polygon(9) },
      { id: "decagon", name: "Decagon", d: polygon(10) },
    ],
  },
  {
    name: "Symbols",
    shapes: [
      { id: "star", name: "Star", d: star(5) },
      { id: "star-6", name: "Six-pointed star", d: star(6, 0.55) },
      { id: "heart", name: "Heart", d: "M 50 92 C 20 70 4 52 4 34 A 22 22 0 0 1 50 24 A 22 22 0 0 1 96 34 C 96 52 80 70 50 92 Z" },
      { id: "arrow", name: "Arrow", d: "M 2 38 H 58 V 16 L 98 50 L 58 84 V 62 H 2 Z" },
      { id: "double-arrow", name: "Double arrow", d: "M 2 50 L 30 20 V 38 H 70 V 20 L 98 50 L 70 80 V 62 H 30 V 80 Z" },
      { id: "cross", name: "Cross", d: "M 22 8 L 50 36 L 78 8 L 92 22 L 64 50 L 92 78 L 78 92 L 50 64 L 22 92 L 8 78 L 36 50 L 8 22 Z" },
      { id: "plus", name: "Plus", d: "M 38 4 H 62 V 38 H 96 V 62 H 62 V 96 H 38 V 62 H 4 V 38 H 38 Z" },
      { id: "minus", name: "Minus", d: "M 4 38 H 96 V 62 H 4 Z" },
      { id: "bolt", name: "Lightning bolt", d: "M 58 2 L 20 56 H 44 L 38 98 L 80 40 H 54 Z" },
    ],
  },
  {
    name: "Curves & circular",
    shapes: [
      { id: "semicircle", name: "Semicircle", d: "M 2 74 A 48 48 0 0 1 98 74 Z" },
      { id: "quarter-circle", name: "Quarter circle", d: "M 6 94 V 6 A 88 88 0 0 1 94 94 Z" },
      { id: "ring", name: "Ring", d: annulus(48, 38), evenOdd: true },
      { id: "donut", name: "Donut", d: annulus(48, 24), evenOdd: true },
      { id: "arc", name: "Arc", d: "M 2 82 A 48 48 0 0 1 98 82 H 80 A 30 30 0 0 0 20 82 Z" },
      { id: "pie", name: "Pie", d: "M 50 50 V 2 A 48 48 0 1 1 16 84 Z" },
      { id: "crescent", name: "Crescent", d: "M 68 6 A 48 48 0 1 0 68 94 A 44 44 0 1 1 68 6 Z" },
      { id: "moon", name: "Moon", d: "M 78 8 A 48 48 0 1 0 78 92 A 56 56 0 0 1 78 8 Z" },
    ],
  },
  {
    name: "Badges & labels",
    shapes: [
      { id: "shield", name: "Shield", d: "M 50 4 L 92 18 V 52 C 92 76 72 90 50 98 C 28 90 8 76 8 52 V 18 Z" },
      { id: "badge", name: "Badge", d: star(12, 0.82) },
      { id: "ribbon", name: "Ribbon", d: `M 38 56 L 24 98 L 50 86 L 76 98 L 62 56 Z ${circle(30, 50, 34)}`, faces: [circle(12, 50, 34)] },
      { id: "banner", name: "Banner", d: "M 2 24 H 98 V 76 H 2 L 18 50 Z" },
      { id: "tag", name: "Tag", d: "M 4 22 H 62 L 96 50 L 62 78 H 4 Z M 26 50 a 9 9 0 1 0 0.1 0 Z", evenOdd: true },
      { id: "capsule", name: "Capsule", d: "M 26 26 H 74 a 24 24 0 0 1 0 48 H 26 a 24 24 0 0 1 0 -48 Z" },
    ],
  },
  {
    name: "Objects",
    shapes: [
      { id: "cloud", name: "Cloud", d: "M 26 80 A 20 20 0 0 1 24 40 A 24 24 0 0 1 68 32 A 18 18 0 0 1 82 80 Z" },
      { id: "sun", name: "Sun", d: sun() },
      { id: "teardrop", name: "Teardrop", d: "M 50 2 C 74 32 86 50 86 64 A 36 36 0 0 1 14 64 C 14 50 26 32 50 2 Z" },
      { id: "cylinder", name: "Cylinder", d: "M 18 22 H 82 V 78 a 32 12 0 0 1 -64 0 Z", faces: ["M 18 22 a 32 12 0 0 1 64 0 a 32 12 0 0 1 -64 0 Z"] },
      { id: "cube", name: "Cube", d: "M 50 6 L 92 28 V 72 L 50 94 L 8 72 V 28 Z", faces: ["M 50 50 L 92 28 V 72 L 50 94 Z"] },
      { id: "cone", name: "Cone", d: "M 50 6 L 84 78 a 34 12 0 0 1 -68 0 Z" },
      { id: "pyramid", name: "Pyramid", d: "M 50 6 L 96 86 H 4 Z", faces: ["M 50 6 L 96 86 H 50 Z"] },
      { id: "speech-bubble", name: "Speech bubble", d: "M 12 10 H 88 a 10 10 0 0 1 10 10 V 62 a 10 10 0 0 1 -10 10 H 44 L 22 94 V 72 H 12 A 10 10 0 0 1 2 62 V 20 A 10 10 0 0 1 12 10 Z" },
      { id: "thought-bubble", name: "Thought bubble", d: "M 30 14 A 18 18 0 0 1 64 12 A 20 20 0 0 1 90 44 A 18 18 0 0 1 66 66 H 34 A 20 20 0 0 1 30 14 Z M 26 74 a 8 8 0 1 1 0.1 0 Z M 14 92 a 6 6 0 1 1 0.1 0 Z" },
    ],
  },
];
