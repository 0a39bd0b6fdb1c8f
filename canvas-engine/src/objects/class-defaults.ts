import { BaseFabricObject, BESIDE_LETTERS, config, Control, controlsUtils, FabricObject, FabricText, filters, Group, hasBesideLetters, InteractiveFabricObject, Line, Path, Point, Polyline, Rect, Textbox, Triangle, util } from "../model";
import { swingOf } from "./letter-swing";
import { atLineEnd, isLine, thickenTowardsMouse } from "./line-handles";
import { sharpenBitmaps } from "./sharp-bitmaps";
import { withMembers } from "./with-members";

/** How every object of this page behaves and is stored. */
export function setClassDefaults(): void {
  config.configure({ NUM_FRACTION_DIGITS: 10, textureSize: 4096 });

  BaseFabricObject.ownDefaults.strokeUniform = true;
  Object.assign(InteractiveFabricObject.ownDefaults, { lockScalingFlip: true, cornerStrokeColor: "#b8b8b8" });

  shareControls();
  keepMiddleForMoving();
  showLineEndsOnly();
  measureLinesByTheirEnds();
  refuseTypingOnTouchDevices();
  placeBlendedPicture();
  keepBitmapsOfTexts();
  sharpenBitmaps();
  keepPointsOfOutlines();
  castShadowsOfOutlines();
  clipGroupsOnBitmaps();
  drawMasksDirectly();
  drawMaskedMembersAnew();
  splitPlainTextsAtOnce();
}

// One set of handles for all objects: nine fresh ones for each would slow down every load.
function shareControls() {
  const ofObjects = controlsUtils.createObjectDefaultControls();
  const ofTexts = controlsUtils.createTextboxDefaultControls();
  ofObjects.mtr.offsetY = ofTexts.mtr.offsetY = -20;
  thickenTowardsMouse(ofObjects.ml, ofObjects.mr, "X");
  thickenTowardsMouse(ofObjects.mt, ofObjects.mb, "Y");
  FabricObject.createControls = () => ({ controls: ofObjects });
  Textbox.createControls = () => ({ controls: ofTexts });

  const { ml, mr } = controlsUtils.createObjectDefaultControls();
  const ofLines = { ...ofObjects, ml: atLineEnd(ml), mr: atLineEnd(mr) };
  Line.createControls = () => ({ controls: ofLines });
}

/** On a small element the handles lie over all of it. Its middle still moves it, or opens its words. */
function keepMiddleForMoving() {
  const { shouldActivate } = Control.prototype;
  Control.prototype.shouldActivate = function (name, object, place, corners) {
    // The corners of a thin bar lie on its ends: whoever pulls there makes it longer, not thicker.
    const isOnEnd = /^[tb][lr]$/.test(name) && object instanceof Rect && isLine(object);
    return shouldActivate.call(this, name, object, place, corners) && !isInMiddle(object, place) && !isOnEnd;
  };
}

function isInMiddle(object: InteractiveFabricObject, place: Point): boolean {
  const matrix = util.multiplyTransformMatrices(object.getViewportTransform(), object.calcTransformMatrix());
  const { x, y } = place.transform(util.invertTransform(matrix));
  const { scaleX, scaleY } = util.qrDecompose(matrix);
  // A thin line, such as one that parts a menu, is moved by all of its thickness, and by three pixels where it is thinner.
  const reach = (side: number, scale: number) => (Math.abs(side * scale) < object.cornerSize / 2 ? Math.max(side / 2, 1.5 / Math.abs(scale)) : side / 3);
  return Math.abs(x) <= reach(object.width, scaleX) && Math.abs(y) <= reach(object.height, scaleY);
}

function showLineEndsOnly() {
  const hidden = ["tl", "tr", "bl", "br", "mt", "mb"].map((handle) => [handle, false]);
  Line.ownDefaults = { padding: 5, perPixelTargetFind: false, _controlsVisibility: Object.fromEntries(hidden) };
  // The map above is every line's: a line that changes its handles needs one of its own.
  FabricObject.prototype.setControlVisible = function (handle, visible) {
    this._controlsVisibility = { ...this._controlsVisibility, [handle]: visible };
  };
}

/** The box of a line has room for an outline beyond its ends, which isn't drawn: lined up by it, the line would stand beside the others. */
function measureLinesByTheirEnds() {
  const { getBoundingRect } = Line.prototype;
  Line.prototype.getBoundingRect = function () {
    const { left, top, width, height } = getBoundingRect.call(this);
    if (this.height || this.strokeLineCap !== "butt") return { left, top, width, height };
    const angle = util.degreesToRadians(this.getTotalAngle());
    const x = (this.strokeWidth / 2) * Math.abs(util.cos(angle));
    const y = (this.strokeWidth / 2) * Math.abs(util.sin(angle));
    return { left: left + x, top: top + y, width: width - 2 * x, height: height - 2 * y };
  };
}

function refuseTypingOnTouchDevices() {
  const { enterEditing } = Textbox.prototype;
  Textbox.prototype.enterEditing = function (event) {
    if (!globalThis.isMobile) enterEditing.call(this, event);
  };
}

function placeBlendedPicture() {
  filters.BlendImage.prototype.calculateMatrix = function () {
    const { scaleX, scaleY, left, top, width, height } = this.image;
    return [1 / scaleX, 0, 0, 0, 1 / scaleY, 0, -left / width, -top / height, 1];
  };
}

/** A bitmap's sides are whole: asked for a fraction more, it would count as outgrown and be drawn anew with every frame. */
function keepBitmapsOfTexts() {
  const { _getCacheCanvasDimensions: measure } = FabricText.prototype;
  FabricText.prototype._getCacheCanvasDimensions = function () {
    const needed = measure.call(this);
    // There is room for half a letter on each side.
    const { x, y } = swingOf(this).scalarMultiply(2).scalarSubtract(this.fontSize);
    return { ...needed, width: Math.ceil(needed.width + x * needed.zoomX), height: Math.ceil(needed.height + y * needed.zoomY) };
  };
}

/** A sharp corner's outline stands out further than it is wide. */
function keepPointsOfOutlines() {
  for (const { prototype } of [Path, Polyline, Triangle, Group] as { prototype: FabricObject }[]) {
    const measure = prototype._getCacheCanvasDimensions;
    prototype._getCacheCanvasDimensions = function () {
      const needed = measure.call(this);
      const reach = 2 * outlineReach(this);
      const { x, y } = this.getObjectScaling();
      return { ...needed, width: needed.width + Math.ceil((reach * needed.zoomX) / x), height: needed.height + Math.ceil((reach * needed.zoomY) / y) };
    };
  }
}

/** How far the outlines of an element or of a group's members may stand out, in page units. */
function outlineReach(object: FabricObject): number {
  if (object instanceof Group) return Math.max(0, ...object.getObjects().map(outlineReach));
  if (!object.hasStroke()) return 0;
  const { x, y } = object.strokeUniform ? { x: 1, y: 1 } : object.getObjectScaling();
  return (object.strokeWidth / 2) * (object.strokeLineJoin === "miter" ? object.strokeMiterLimit : 1) * Math.max(x, y);
}

/** Drawn without a bitmap, only what is filled first casts a shadow: a line would have none, nor letters with a line under them. */
function castShadowsOfOutlines() {
  const { needsItsOwnCache } = BaseFabricObject.prototype;
  BaseFabricObject.prototype.needsItsOwnCache = function () {
    return needsItsOwnCache.call(this) || (!!this.shadow && (this.hasStroke() || isMoreThanLetters(this)));
  };
}

const isMoreThanLetters = (object: BaseFabricObject): boolean =>
  object instanceof FabricText && BESIDE_LETTERS.some((look) => hasBesideLetters(object, look));

/** A group whose members cast shadows is drawn straight onto the page, where a mask can't cut it. */
function clipGroupsOnBitmaps() {
  const { shouldCache } = Group.prototype;
  Group.prototype.shouldCache = function () {
    const isOnBitmap = shouldCache.call(this) || !!this.clipPath;
    this.ownCaching = isOnBitmap;
    return isOnBitmap;
  };
}

/** A mask's members don't know how large it is drawn: with bitmaps of their own, its edges would be blurred. */
function drawMasksDirectly() {
  const { drawObject } = Group.prototype;
  Group.prototype.drawObject = function (ctx, forClipping, context) {
    if (forClipping) this.ownCaching = true;
    drawObject.call(this, ctx, forClipping, context);
  };
}

/** A masked picture stands still on the page where its mask does, while its group moves: its part of the group's bitmap changes. */
function drawMaskedMembersAnew() {
  const { isCacheDirty } = Group.prototype;
  Group.prototype.isCacheDirty = function (skipCanvas) {
    this.dirty ||= withMembers(this.getObjects()).some(({ clipPath }) => clipPath?.absolutePositioned);
    return isCacheDirty.call(this, skipCanvas);
  };
}

/** Latin letters are one character each; the rules for other scripts take their time to load, for every page anew. */
function splitPlainTextsAtOnce() {
  const { graphemeSplit } = FabricText.prototype;
  FabricText.prototype.graphemeSplit = function (text) {
    return /^[ -~\u00a0-\u02ff]*$/.test(text) ? text.split("") : graphemeSplit.call(this, text);
  };
}
