import { type DesignPage, pageSeconds, type Size } from "@wenucraft/design-format";
import type { ElementRecord } from "../model";
import { type AnimationItem, EffectFactory, NO_LEADER, type TimedElement } from "./page-effects";

export interface TimelineData {
  pages: DesignPage[];
  canvas_width: number;
  canvas_height: number;
}

/** One thing to be seen while a design plays. All times are seconds on the design's clock. */
export interface Part {
  record: ElementRecord;
  shows: number;
  goes: number;
  /** When its clip or its frames begin to play. */
  plays: number;
  item: AnimationItem | null;
  isOnCover: boolean;
  isMask: boolean;
  /** What masks it and takes it along. */
  mask: Part | null;
}

/** Everything that is seen in any page's time, in the order in which it is drawn. */
export function partsOf({ pages, canvas_width: width, canvas_height: height }: TimelineData): Part[] {
  const grounds: Part[] = [];
  const elements: Part[] = [];
  let start = 0;
  pages.forEach((page, index) => {
    const end = start + pageSeconds(page);
    // The last page stays.
    const time = { shows: start, plays: start, goes: index === pages.length - 1 ? Infinity : end, isOnCover: index === 0 };
    const ground = (record: ElementRecord): Part => ({ ...time, record, item: null, mask: null, isMask: false });
    // A bitmap of its own would be as large as the film.
    if (page.background) grounds.push(ground({ type: "rect", left: 0, top: 0, width, height, strokeWidth: 0, fill: page.background, objectCaching: false }));
    if (page.backgroundImage) grounds.push(ground(page.backgroundImage as ElementRecord));
    elements.push(...partsOfPage(page, time, { width, height, start, seconds: end - start }));
    start = end;
  });
  // What shows on all pages lies over the later ones' backgrounds.
  return [...grounds, ...elements];
}

function partsOfPage(page: DesignPage, time: Pick<Part, "shows" | "plays" | "goes" | "isOnCover">, clock: Size & { start: number; seconds: number }): Part[] {
  const records = page.elements as ElementRecord[];
  const byId = new Map(records.toReversed().map((record) => [record.id, record]));
  const leaderOf = ({ zunFlowObjectId: id }: ElementRecord) => (id && id !== NO_LEADER ? byId.get(id) : undefined);
  // A repeated text masks through the copy that repeats it.
  const maskOf = ({ clipPath }: ElementRecord) => (clipPath?.id ? (byId.get(clipPath.id) ?? leaderOf(clipPath)) : undefined);
  const masks = new Set(records.map(maskOf));

  const timed = records.map((record): TimedElement => (record.zunElementType === "shape" && masks.has(record) ? { ...record, isPhoto: true } : record));
  const items = page.effect ? EffectFactory.getEffect(page.effect).getItemsAnimationsWithEffect(timed, clock) : [];
  const own = new Map(items.map((item) => [records[timed.indexOf(item.element)], item]));

  /** An element's own animation, or that of what it comes with. */
  const itemOf = (record: ElementRecord, passed = new Set<ElementRecord>()): AnimationItem | null => {
    if (own.has(record)) return own.get(record)!;
    const other = maskOf(record) ?? leaderOf(record);
    if (!other || other.visible === false || passed.has(other)) return null;
    return itemOf(other, passed.add(other));
  };

  const parts = new Map<ElementRecord, Part>();
  for (const record of records) {
    if (record.visible === false) continue;
    const item = itemOf(record);
    parts.set(record, {
      ...time,
      record,
      item,
      shows: item?.startTime ?? time.shows,
      plays: own.get(record)?.startTime ?? time.plays,
      goes: record.zunShowOnAllPages ? Infinity : time.goes,
      isMask: masks.has(record),
      mask: null,
    });
  }
  for (const [record, part] of parts) {
    const mask = part.item && maskOf(record);
    if (mask) part.mask = parts.get(mask) ?? null;
  }
  return [...parts.values()];
}
