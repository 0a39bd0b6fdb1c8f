export interface RecoveryListRow {
  id: string;
  name: string;
  savedAt: string;
}

export type UnsavedChoice = "save" | "discard" | "cancel";
