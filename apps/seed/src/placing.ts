import type { ElementRecord } from "@wenucraft/design-format";
import { round } from "./elements";

/** Sized from the page's corner, then moved. */
export function placed(record: ElementRecord, { by = 1, dx = 0, dy = 0 }): ElementRecord {
  const place = { left: round(Number(record["left"]) * by + dx), top: round(Number(record["top"]) * by + dy) };
  if (record.type === "textbox") {
    const [width, height, fontSize] = [record.width, record.height, record["fontSize"]].map((size) => round(Number(size) * by));
    return { ...record, ...place, width, height, fontSize };
  }
  return { ...record, ...place, scaleX: (record.scaleX ?? 1) * by, scaleY: (record.scaleY ?? 1) * by };
}

/** As on the facing page. */
export const mirrored = (record: ElementRecord, pageWidth: number): ElementRecord => ({
  ...record,
  left: round(pageWidth - Number(record["left"]) - record.width! * (record.scaleX ?? 1)),
  flipX: true,
});

/** A print shop cuts a little off or leaves a little on: what reaches an edge of the page goes on beyond it. */
export function intoBleed(record: ElementRecord, page: { width: number; height: number }, bleed: number): ElementRecord {
  if (record.type === "textbox" || record["angle"] || record.clipPath) return record;
  const across = goOn(Number(record["left"]), record.width!, record.scaleX ?? 1, page.width, bleed);
  const down = goOn(Number(record["top"]), record.height!, record.scaleY ?? 1, page.height, bleed);
  return { ...record, left: across.start, scaleX: across.scale, top: down.start, scaleY: down.scale };
}

function goOn(start: number, length: number, scale: number, side: number, bleed: number): { start: number; scale: number } {
  const end = start + length * scale;
  const from = Math.abs(start) < 1 ? -bleed : start;
  const to = Math.abs(end - side) < 1 ? side + bleed : end;
  return { start: round(from), scale: from === start && to === end ? scale : (to - from) / length };
}
