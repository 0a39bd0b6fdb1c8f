import type { SelectionSummary } from "../../../state/canvas-bridge";

export function followSummary({ follow }: SelectionSummary): string {
  if (!follow?.leaderId) return "";
  return `Follows ${follow.leaders.find(({ id }) => id === follow.leaderId)?.name ?? "a text"}`;
}
