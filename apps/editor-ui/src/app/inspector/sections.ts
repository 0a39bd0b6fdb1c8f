import type { InputSignal, Type } from "@angular/core";
import type { SelectionSummary } from "../state/canvas-bridge";
import { joined } from "./joined";
import { AdjustmentsPanel } from "./sections/adjust/adjust.component";
import { adjustmentNames } from "./sections/adjust/tones";
import { PlaceControls } from "./sections/align/place-controls.component";
import { ArrangeControls } from "./sections/arrange/arrange-controls.component";
import { BlendControls } from "./sections/blend/blend-controls.component";
import { blendSummary } from "./sections/blend/summary";
import { EffectsPanel } from "./sections/effects/effects.component";
import { effectsSummary } from "./sections/effects/summary";
import { ElementControls } from "./sections/element/element-controls.component";
import { textSummary } from "./sections/element/summaries";
import { Follow } from "./sections/follow/follow.component";
import { followSummary } from "./sections/follow/summary";
import { Letters } from "./sections/letters/letters.component";
import { lettersSummary } from "./sections/letters/summary";
import { MotionPanel } from "./sections/motion/motion.component";
import { motionSummary } from "./sections/motion/summary";
import { MaskPanel } from "./sections/mask/mask.component";
import { maskSummary } from "./sections/mask/summary";
import { PatternPanel } from "./sections/pattern/pattern.component";
import { Svg } from "./sections/svg/svg.component";
import { TransformControls } from "./sections/transform/transform-controls.component";
import { TransformationPanel } from "./sections/transformation/transformation.component";
import { transformationSummary } from "./sections/transformation/transformations";

/** A group of controls for one selected element. */
export interface InspectorSection {
  /** Names the folder in `sections`, the stored fold and, where a person may hide it, the feature in the settings. */
  key: string;
  title: string | ((sel: SelectionSummary) => string);
  /** Always, when left out. */
  shown?: (sel: SelectionSummary, design: { isVideo: boolean }) => boolean;
  /** What the header says while the section is folded. */
  summary?: (sel: SelectionSummary, fontName: (stack: string) => string) => string;
  component: Type<{ sel: InputSignal<SelectionSummary> }>;
}

/** Every section, in the order of the panel. */
export const SECTIONS: readonly InspectorSection[] = [
  {
    key: "element",
    title: ({ textStyle }) => (textStyle ? "Text Style" : "Element"),
    summary: textSummary,
    component: ElementControls,
  },
  {
    key: "svg",
    title: "SVG colours",
    shown: ({ svg }) => svg !== null,
    summary: ({ svg }) => `${svg!.colors.length} colour${svg!.colors.length === 1 ? "" : "s"}`,
    component: Svg,
  },
  { key: "letters", title: "Letter colours", shown: ({ letters }) => letters !== null, summary: lettersSummary, component: Letters },
  {
    key: "align",
    title: "Align, rotate & flip",
    summary: ({ flipX, flipY }) => joined(flipX && "Flipped ↔", flipY && "Flipped ↕"),
    component: PlaceControls,
  },
  {
    key: "transform",
    title: "Transform",
    summary: ({ angle, width, height }) => joined(angle !== 0 && `${angle}°`, `${Math.round(width)} × ${Math.round(height)}`),
    component: TransformControls,
  },
  { key: "blend", title: "Opacity & blending", summary: blendSummary, component: BlendControls },
  {
    key: "transformation",
    title: "Transformation",
    shown: ({ textStyle }) => Boolean(textStyle?.curved ?? textStyle?.path),
    summary: ({ textStyle }) => transformationSummary(textStyle),
    component: TransformationPanel,
  },
  { key: "effects", title: "Stroke & effects", summary: effectsSummary, component: EffectsPanel },
  {
    key: "adjust",
    title: "Adjust",
    shown: ({ adjustments }) => adjustments !== null,
    summary: ({ adjustments }) => joined(...adjustmentNames(adjustments!)),
    component: AdjustmentsPanel,
  },
  { key: "mask", title: "Mask", shown: ({ mask }) => mask !== null, summary: maskSummary, component: MaskPanel },
  { key: "pattern", title: "Pattern", shown: ({ pattern }) => pattern !== null, summary: ({ pattern }) => (pattern!.on ? "On" : ""), component: PatternPanel },
  { key: "follow", title: "Follow object", shown: ({ follow }) => follow !== null, summary: followSummary, component: Follow },
  { key: "motion", title: "Motion", shown: (_, { isVideo }) => isVideo, summary: motionSummary, component: MotionPanel },
  { key: "arrange", title: "Arrange", component: ArrangeControls },
];
