/** What is possible where the person clicked. */
export interface ContextMenuState {
  hasSelection?: boolean;
  canPaste?: boolean;
  canPasteStyle?: boolean;
  canFitText?: boolean;
}

export type ContextMenuCommand =
  | "copy"
  | "cut"
  | "paste"
  | "duplicate"
  | "delete"
  | "text:fit"
  | "export:object"
  | "style:copy"
  | "style:paste"
  | "bring_to_front"
  | "bring_forward"
  /** One step back: the engine's command for it is called so. */
  | "bring_backward"
  | "send_to_back"
  | `align:${"center_both" | "horizontal_center" | "vertical_center" | "top" | "bottom" | "left" | "right"}`;
