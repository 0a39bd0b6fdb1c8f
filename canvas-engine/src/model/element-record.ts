/** A stop of an element's gradient, as its panel stores it. */
export interface GradientStop {
  pos?: number;
  color: string;
  opacity?: number;
}

/** A further outline, drawn behind the element. */
export interface StrokeLayer {
  color?: string;
  width?: number;
  opacity?: number;
  enabled?: boolean;
}

/** A further shadow, drawn behind the element; placed by `x` and `y`, or by `angle` and `distance`. */
export interface ShadowLayer {
  color?: string;
  x?: number;
  y?: number;
  angle?: number;
  distance?: number;
  blur?: number;
  opacity?: number;
  enabled?: boolean;
}

/** An element's style settings, as the panels write them. */
export interface ElementStyles {
  color?: string;
  strokeChecked?: boolean;
  strokeValue?: number;
  strokeColor?: string;
  strokeOpacity?: number;
  strokeLayers?: StrokeLayer[];
  shadowChecked?: boolean;
  shadowColor?: string;
  shadowAngle?: number;
  shadowDistance?: number;
  shadowBlur?: number;
  shadowOpacity?: number;
  shadowLayers?: ShadowLayer[];
  gradientChecked?: boolean;
  gradientStyle?: string;
  gradientAngle?: number;
  gradientStartColor?: string;
  gradientMiddleColor?: string;
  gradientEndColor?: string;
  gradientOpacity?: number;
  gradientStops?: GradientStop[];
  zunFillBefore?: string;
  clipToInverted?: boolean;
  /** Its alignment follows from its lines. Older texts without it stay as they were stored. */
  justified?: boolean;
  imageStrokeChecked?: boolean;
  imageStrokeStroke?: string;
  imageStrokeStrokeWidth?: number;
  [setting: string]: unknown;
}

/** When and how an element's own animation runs. */
export interface AnimationOption {
  startTime?: number;
  duration?: number;
  easing?: string;
  splitText?: boolean;
}

/**
 * The document's own fields on an element; objects carry them as properties of the same names.
 * A field that names a file also goes into `ASSET_KEYS`, or its file counts as unused.
 */
export interface ElementFields {
  id?: string;
  zunElementId?: string;
  zunElementType?: string;
  zunElementType2?: string | null;
  zunStyles?: ElementStyles;
  zunName?: string;
  zunMineType?: string;
  zunColors?: string[];
  locked?: boolean;
  hidden?: unknown;
  customerLocked?: boolean;
  zunTagId?: string;
  zunReplacePhoto?: unknown;
  zunShapeSrc?: string;
  zunIsWatermark?: boolean;
  globalCompositeOperationInDownload?: GlobalCompositeOperation | null;
  zunFlowObjectId?: string;
  zunFlowObjectPercent?: number;
  zunForceText?: string;
  zunSelectionControl?: string;
  zunTypeText?: unknown;
  zunMultipleStyles?: string;
  zunTurnOffDelete?: boolean;
  zunCanClipPath?: boolean;
  zunIsFrame?: unknown;
  zunReviewSrc?: string;
  zunActiveFirst?: unknown;
  zunIsFreeze?: unknown;
  zunAnimations?: { startTime: number; endTime: number }[];
  zunAnimationType?: string;
  videoSrc?: string;
  spriteSrc?: string | null;
  zunCurrentTime?: number | string;
  zunShowOnAllPages?: boolean;
  zunFrameTime?: number;
  zunAnimationOption?: AnimationOption;
  groupId?: string;
  zunIsEndPage?: boolean;
  zunTextPathType?: string;
  zunIsRemoveBg?: unknown;
  canRemoveBg?: boolean;
  zunFixCutOffText?: unknown;
  zunAllowWhitespace?: unknown;
  zunActivateCalendar?: boolean;
  zunCalendarDate?: unknown;
}

/** One canvas object as a design stores it. */
export interface ElementRecord extends ElementFields {
  type: string;
  version?: string;
  left?: number;
  top?: number;
  width?: number;
  height?: number;
  scaleX?: number;
  scaleY?: number;
  angle?: number;
  text?: string;
  fontFamily?: string;
  src?: string;
  objects?: ElementRecord[];
  clipPath?: ElementRecord;
  [key: string]: unknown;
}

declare module "fabric" {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface BaseFabricObject extends ElementFields {}
}
