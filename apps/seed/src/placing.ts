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
