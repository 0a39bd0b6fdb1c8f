/** What a folded header says: the items that apply, with a dot between them. */
export const joined = (...items: (string | false | null | undefined)[]) => items.filter(Boolean).join(" · ");
