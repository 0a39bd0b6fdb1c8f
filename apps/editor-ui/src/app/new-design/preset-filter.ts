import { PRESETS, type SizePreset } from "./size-presets";

interface PresetGroup {
  name: string;
  /** Each with its place in the list of all presets. */
  items: { i: number; p: SizePreset }[];
}

/** "5 × 7" and "5x7" are one size to a person. */
const loosely = (text: string): string => text.toLowerCase().replace(/[×✕✖]/g, "x").replace(/\s/g, "");

const matches = ({ label, group }: SizePreset, query: string): boolean => loosely(label).includes(query) || loosely(group).includes(query);

export const matchCount = (query: string): number => PRESETS.filter((preset) => matches(preset, loosely(query))).length;

/** The presets that a text finds, by their groups; the chosen one is always among them. */
export function presetGroups(query: string, chosen: number): PresetGroup[] {
  const wanted = loosely(query);
  const groups: PresetGroup[] = [];
  PRESETS.forEach((p, i) => {
    if (i !== chosen && !matches(p, wanted)) return;
    if (groups.at(-1)?.name !== p.group) groups.push({ name: p.group, items: [] });
    groups.at(-1)!.items.push({ i, p });
  });
  return groups;
}
