import type { PageObject } from "../../editing/editing";
import { labelFor } from "../../editing/label";
import type { TextObject } from "../../editing/texts";

export interface FollowSummary {
  leaderId: string | null;
  percent: number;
  leaders: Leader[];
}

export interface Leader {
  id: string;
  name: string;
}

/** Which text this one repeats, and which it could. */
export function readFollow(text: TextObject, page: PageObject[]): FollowSummary {
  const { id, zunFlowObjectId: leader, zunFlowObjectPercent: percent } = text;
  const isLeader = (other: PageObject) => other !== text && other.zunElementType === "text" && !(id && other.zunFlowObjectId === id);
  return {
    leaderId: leader && leader !== "__None__" ? leader : null,
    percent: Number(percent ?? 100),
    leaders: page.filter(isLeader).map((other) => ({ id: other.id ?? "", name: labelFor(other) })),
  };
}
