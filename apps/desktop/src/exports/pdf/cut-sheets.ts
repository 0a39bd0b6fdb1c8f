import { matchesIn } from "./matches-in";
import { grown } from "./sheet-document";
import type { PdfPlan } from "./sheet-plan";

const POINTS = 72;

/** Cuts printed sheets to their exact size, at the right and at the bottom, and moves the file's index along. Answers its pieces: one more copy of an album is too many. */
export function cutSheets(bytes: Buffer, plan: PdfPlan, pages: number): Buffer[] {
  const { width, height } = plan.plan.sheet;
  const boxes = matchesIn(bytes, "/MediaBox", /\/MediaBox \[0 0 ([\d.]+) ([\d.]+)\]/).map(({ index, 0: old, 1: w, 2: h }) => {
    const right = Math.min(Number(w), width * POINTS);
    const bottom = Math.max(0, Number(h) - height * POINTS);
    return { index, end: index + old.length, box: Buffer.from(`/MediaBox [0 ${short(bottom)} ${short(right)} ${short(Number(h))}]${finishedPage(plan, Number(h))}`) };
  });
  if (boxes.length !== pages) throw new Error(`The PDF came out with ${boxes.length} pages in place of ${pages}.`);
  const pieces = boxes.flatMap(({ index, box }, i) => [bytes.subarray(boxes[i - 1]?.end ?? 0, index), box]);
  const movedBy = (place: number) => boxes.reduce((sum, { index, end, box }) => (index < place ? sum + box.length - (end - index) : sum), 0);
  return [...pieces, ...reindexed(bytes.subarray(boxes.at(-1)?.end ?? 0), (place) => place + movedBy(place))];
}

/** Tells print programs where the page will be cut: they would take the marks and the bleed for a part of it. */
function finishedPage({ bleed, plan: { cell, centres, rotated } }: PdfPlan, top: number): string {
  const [centre, ...others] = centres;
  if (!centre || others.length > 0) return "";
  const box = (margin: number) => {
    const size = grown(cell, margin);
    const [across, down] = rotated ? [size.height / 2, size.width / 2] : [size.width / 2, size.height / 2];
    const sides = [centre.x - across, top / POINTS - centre.y - down, centre.x + across, top / POINTS - centre.y + down];
    return `[${sides.map((side) => short(side * POINTS)).join(" ")}]`;
  };
  return ` /BleedBox ${box(0)} /TrimBox ${box(-bleed)}`;
}

const short = (points: number) => Number(points.toFixed(3));

/** The end of the file: the places of all objects, and where that list itself begins. */
function reindexed(rest: Buffer, moved: (place: number) => number): Buffer[] {
  const start = rest.lastIndexOf("\nxref\n");
  const index = rest
    .subarray(start)
    .toString("latin1")
    .replace(/^(\d{10})(?= \d{5} n)/gm, (place) => `${moved(Number(place))}`.padStart(10, "0"))
    .replace(/(?<=\nstartxref\n)\d+/, (place) => `${moved(Number(place))}`);
  return [rest.subarray(0, start), Buffer.from(index, "latin1")];
}
