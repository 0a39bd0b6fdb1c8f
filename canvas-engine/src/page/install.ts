import { AlignObjectsActiveHook } from "../canvas/align-objects";
import { AfterOrderHook, LoadingHook, ZunDataChangedHook } from "../canvas/announcements";
import { ClippingMaskHook } from "../canvas/clipping-mask";
import { DeleteObjectHook } from "../canvas/delete-object";
import { DragLayersHook } from "../canvas/drag-layers";
import { DriverRestartHook } from "../canvas/driver-restart";
import { EyeDropperHook } from "../canvas/eye-dropper";
import { GetIndexByIdHook } from "../canvas/get-index-by-id";
import { GetItemHook } from "../canvas/get-item";
import { GroupBitmapHook } from "../canvas/group-bitmap";
import { IsTargetTransparentHook } from "../canvas/is-target-transparent";
import { LayeredStyleHook } from "../canvas/layered-style";
import { OverrideHook } from "../canvas/override";
import { SelectObjectHook } from "../canvas/select-object";
import { SetObjectScaleHook } from "../canvas/set-object-scale";
import { TextHitTestHook } from "../canvas/text-hit-test";
import { initAligningGuidelines } from "../editing/aligning-guidelines";
import { initCenteringGuidelines } from "../editing/centering-guidelines";
import { CustomiseCornerIconsHook } from "../editing/customise-corner-icons";
import { DoubleClickHook } from "../editing/double-click";
import { DraggedWordsHook } from "../editing/dragged-words";
import { initGridlines } from "../editing/gridlines";
import { ObjectEventsHook } from "../editing/object-events";
import { TextEditHook } from "../editing/text-edit";
import "../lib/curved-text/curved-text";
import { FilterBackendHook } from "../lib/filter-backend/filter-backend-hook";
import "../lib/image-stroke/image-stroke";
import { HitBeyondBoxHook } from "../lib/hit-beyond-box";
import { ImagePatternHook } from "../lib/patterns/image-pattern-hook";
import { ImageEffectsHook } from "../lib/picture-effects/image-effects-hook";
import { StrokePatternHook } from "../lib/picture-effects/stroke-pattern-hook";
import { PictureWindowHook } from "../lib/picture-window/picture-window-hook";
import { SpriteHook } from "../lib/sprite/sprite-hook";
import { SvgIntrinsicSizeHook } from "../lib/svg-intrinsic-size/svg-intrinsic-size-hook";
import { SvgFontStackHook } from "../lib/svg-output/font-stack-hook";
import { SvgGroupBackgroundHook } from "../lib/svg-output/group-background-hook";
import { SvgImageSizeHook } from "../lib/svg-output/image-size-hook";
import { SvgPageColourHook } from "../lib/svg-output/page-colour-hook";
import { SvgTextClipHook } from "../lib/svg-output/text-clip-hook";
import { SvgTurnedLetterHook } from "../lib/svg-output/turned-letter-hook";
import { CurvedTextHook } from "../lib/text-forms/curved-text-hook";
import { TextPathHook } from "../lib/text-forms/text-path-hook";
import { BlinkingCaretHook } from "../objects/blinking-caret";
import { CaretLineHook } from "../objects/caret-line";
import { ChoosingByMouseHook } from "../objects/choosing-by-mouse";
import { GrownBoxHook } from "../objects/grown-box";
import { JustifiedTextHook } from "../objects/justified-text";
import { ObjectHook } from "../objects/object-hook";
import { DrawInOrderHook } from "../objects/reading-order/draw-in-order";
import { EditInOrderHook } from "../objects/reading-order/edit-in-order";
import { UnbrokenLinesHook } from "../objects/reading-order/unbroken-lines";
import { WriteInOrderHook } from "../objects/reading-order/write-in-order";
import { ToObjectHook } from "../objects/to-object";
import { TypedLettersHook } from "../objects/typed-letters";
import { TypingKeysHook } from "../objects/typing-keys";
import { WordsWithoutSpacesHook } from "../objects/words-without-spaces";
import { AddGridHook } from "../other-hosts/add-grid";
import { BackgroundHook } from "../other-hosts/page-background";
import { ShuffleElementsHook } from "../other-hosts/shuffle-elements";
import { SymmetryHook } from "../other-hosts/symmetry";
import type { Canvas } from "../model";
import { installOnce } from "../util/install-once";

/**
 * Everything that the engine adds to the classes of the object model, in the order in which it is added.
 * This is the only file that knows all of it.
 *
 * An extension is a module of its own that exports `SomethingHook = { hook() { … } }` and says in the same
 * file what it adds: `declare module "../model" { interface FabricObject { … } }`. `hook` runs once per page,
 * so it needs no marker of its own. What belongs to one canvas takes that canvas and is called by `draw`.
 */
export function registerHooks(): void {
  installOnce(
    ObjectHook,
    ToObjectHook,

    // On every canvas.
    LoadingHook,
    ClippingMaskHook,
    DeleteObjectHook,
    EyeDropperHook,
    GetIndexByIdHook,
    GetItemHook,
    ZunDataChangedHook,
    SelectObjectHook,
    OverrideHook,
    ShuffleElementsHook,
    AlignObjectsActiveHook,
    BackgroundHook,
    AddGridHook,
    SymmetryHook,
    SetObjectScaleHook,
    IsTargetTransparentHook,
    TextHitTestHook,
    AfterOrderHook,
    DragLayersHook,

    // The object kinds, and how objects draw and export.
    WordsWithoutSpacesHook,
    JustifiedTextHook,
    DrawInOrderHook,
    UnbrokenLinesHook,
    WriteInOrderHook,
    EditInOrderHook,
    CaretLineHook,
    BlinkingCaretHook,
    GrownBoxHook,
    ChoosingByMouseHook,
    TypingKeysHook,
    TypedLettersHook,
    CurvedTextHook,
    TextPathHook,
    SpriteHook,
    ImagePatternHook,
    HitBeyondBoxHook,
    FilterBackendHook,
    PictureWindowHook,
    SvgImageSizeHook,
    SvgIntrinsicSizeHook,
    ImageEffectsHook,
    LayeredStyleHook,
    GroupBitmapHook,
    DriverRestartHook,
    StrokePatternHook,
    SvgTextClipHook,
    SvgFontStackHook,
    SvgGroupBackgroundHook,
    SvgPageColourHook,
    SvgTurnedLetterHook,
  );
}

/** What belongs to one canvas. It listens before any host does, so that hosts find everything in step. */
export function installOnCanvas(canvas: Canvas): void {
  ObjectEventsHook.hook(canvas);
  initCenteringGuidelines(canvas);
  initAligningGuidelines(canvas);
  initGridlines(canvas);
  CustomiseCornerIconsHook.hook(canvas);
  TextEditHook.hook(canvas);
  DoubleClickHook.hook(canvas);
  DraggedWordsHook.hook(canvas);
}
