import type { CanvasBridge, TextStyleSummary } from "../../../state/canvas-bridge";

type Value = number | boolean | string;

interface Control {
  /** Under which the shape reads and writes it. */
  key: string;
  label: string;
}

export interface NumberControl extends Control {
  kind: "number";
  unit?: string;
  min: number;
  max: number;
}

export type TransformationControl =
  | NumberControl
  | (Control & { kind: "switch" })
  | (Control & { kind: "choice"; options: readonly { value: string; label: string }[] });

/** One way of shaping a text. It holds nothing: whoever asks hands it the text's style. */
export interface TransformationDescriptor {
  id: string;
  label: string;
  hint: string;
  /** Known on designs that use it, but not offered. */
  legacy?: boolean;
  controls: readonly TransformationControl[];
  active(style: TextStyleSummary): boolean;
  read(style: TextStyleSummary, key: string): Value;
  write(bridge: CanvasBridge, style: TextStyleSummary, key: string, value: Value, commit: boolean): void;
  /** Gives the selected text this shape, in one undo step. */
  enable(bridge: CanvasBridge, style: TextStyleSummary): void;
}
