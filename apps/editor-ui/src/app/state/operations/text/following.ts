import type { Editing, PageObject } from "../../editing/editing";
import { labelFor } from "../../editing/label";
import { finishTyping, isText, type TextObject } from "../../editing/texts";
import { takeFormOf } from "./shaping/forms";
import { renewMaskCopies } from "./shaping/mask-copies";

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
  const isLeader = (other: PageObject) => other !== text && other.zunElementType === "text" && !follows(other, text, page);
  return {
    leaderId: leaderIdOf(text) ?? null,
    percent: Number(text.zunFlowObjectPercent ?? 100),
    leaders: page.filter(isLeader).map((other) => ({ id: other.id ?? "", name: labelFor(other) })),
  };
}

const leaderIdOf = ({ zunFlowObjectId: id }: PageObject) => (id && id !== "__None__" ? id : undefined);

/** However many texts stand between them. */
function follows(text: PageObject, leader: PageObject, page: PageObject[], passed = new Set([text])): boolean {
  const id = leaderIdOf(text);
  if (!id) return false;
  if (id === leader.id) return true;
  const next = page.find((other) => other.id === id);
  return next !== undefined && !passed.has(next) && follows(next, leader, page, passed.add(next));
}

export const following = (editing: Editing) => ({
  /** Without a leader, the text stays as it is and follows nothing. */
  setFollow({ leaderId, percent }: { leaderId?: string | null; percent?: number }, commit = true): void {
    let text = editing.active();
    if (text?.zunElementType !== "text" || !isText(text)) return;
    if (leaderId !== undefined) {
      finishTyping(editing);
      text.set({ zunFlowObjectId: leaderId || undefined });
    }
    const id = leaderIdOf(text);
    const leader = id ? editing.find(id) : null;
    if (leaderId && isText(leader)) text = takeFormOf(editing, text, leader);
    editing.change([text], () => {
      if (percent !== undefined) text.set({ zunFlowObjectPercent: Math.min(200, Math.max(0, Number(percent) || 0)) });
      if (!leader?.zunUpdateFlowObject()) return;
      // The others that repeat it have come along, and may mask pictures, too.
      renewMaskCopies(editing.canvas()!, leader.zunGetFollowers());
    }, commit);
  },
});
