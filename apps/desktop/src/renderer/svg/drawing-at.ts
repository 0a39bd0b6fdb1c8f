import { svgText } from "@wenucraft/canvas-engine";

/** The drawing at this address, to be changed. Null for a damaged one, and where letters would be lost. */
export async function drawingAt(address: string): Promise<SVGSVGElement | null> {
  const svg = await svgText(address);
  if (!svg || svg.includes("\ufffd")) return null;
  const drawing = new DOMParser().parseFromString(svg, "text/xml");
  return drawing.querySelector("parsererror") ? null : (drawing.documentElement as Element as SVGSVGElement);
}
