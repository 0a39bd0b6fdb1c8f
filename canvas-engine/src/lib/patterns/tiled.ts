import type { FabricObject, TSVGReviver } from "../../model";
import { FabricImage, util } from "../../model";
import { withProps } from "../../util/with-props";
import { sizeOf, spaceOf, visibleArea, writtenArea } from "./areas";
import { followGestures, rememberRelations, restoreRelations } from "./following";
import { pageMaskOf, renderBehind, svgBehind } from "./behind-mask";
import { type Box, type Cell, cellsTouching, type Lattice, latticeOf, MOST_TILES, placeOf } from "./lattice";
import type { Pattern, PatternOperations, PatternSettings } from "./pattern";
import { fillWithTiles, tilesAsSvg } from "./repeated-tiles";
import { canOverlap, overlapping, withoutSeams } from "./seams";

const spacing = {
  imagePatternAngle: 0,
  imagePatternHorizontalSpacing: 0,
  imagePatternVerticalSpacing: 0,
  imagePatternHorizontalOffset: 0,
  imagePatternVerticalOffset: 0,
};

type CacheSize = ReturnType<FabricObject["_limitCacheSize"]>;

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- what the language asks of a mixin's constructor
type Constructor<T> = new (...args: any[]) => T;

/** Makes a kind of object repeat itself over the page: it is drawn once more wherever its lattice has a tile. */
export function tiled<B extends Constructor<FabricObject>>(Base: B): B & Constructor<PatternSettings & PatternOperations> {
  class Tiled extends (Base as Constructor<FabricObject>) implements Pattern {
    static customProperties = Object.keys(spacing);

    declare imagePatternAngle: number;
    declare imagePatternHorizontalSpacing: number;
    declare imagePatternVerticalSpacing: number;
    declare imagePatternHorizontalOffset: number;
    declare imagePatternVerticalOffset: number;
    declare imagePatternRect: FabricObject | null;
    declare seenArea?: Box;

    constructor(content: unknown, settings: object = {}) {
      super(content, { ...spacing, imagePatternRect: null, ...settings });
      followGestures(this);
    }

    override render(ctx: CanvasRenderingContext2D): void {
      if (this.isNotVisible()) return;
      const mask = this instanceof FabricImage && pageMaskOf(this);
      if (mask) return renderBehind(mask, this, ctx);
      if (isSelectedOnBoard(this)) this.imagePatternRect?.render(ctx);

      const lattice = latticeFor(this);
      const area = visibleArea(ctx, this);
      const cells = cellsTouching(area, sizeOf(this), lattice, MOST_TILES);
      if (cells) {
        const draw = () => super.render(ctx);
        const drawTile = this instanceof FabricImage ? withoutSeams(this, ctx, draw) : draw;
        return cells.forEach((cell) => inCell(this, cell, lattice, drawTile));
      }

      ctx.save();
      ctx.transform(...spaceOf(this));
      ctx.globalCompositeOperation = this.globalCompositeOperation;
      fillWithTiles(ctx, area, lattice, sizeOf(this), (bitmap, cell, upright) =>
        inUprightCell(this, cell, upright, lattice, () => super.render(bitmap)),
      );
      ctx.restore();
    }

    /** The object model gives every bitmap a least size, which is too much to draw for each of thousands of small tiles. */
    override _limitCacheSize(needed: CacheSize): CacheSize {
      const { width, height } = needed;
      const limited = super._limitCacheSize(needed);
      return { ...limited, width: Math.min(width, limited.width), height: Math.min(height, limited.height) };
    }

    override toSVG(reviver?: TSVGReviver): string {
      if (!this.visible) return super.toSVG(reviver);
      const mask = this instanceof FabricImage && pageMaskOf(this);
      if (mask && !mask.inverted) return svgBehind(mask, this, reviver);
      const lattice = latticeFor(this);
      const area = this.seenArea ?? writtenArea(this);
      const cells = cellsTouching(area, sizeOf(this), lattice, MOST_TILES);
      if (cells) {
        const write = (look: () => Partial<Pattern>) =>
          cells.map((cell) => inCell(this, cell, lattice, () => withProps(this as Pattern, look(), () => super.toSVG(reviver)))).join("");
        if (!(this instanceof FabricImage) || !canOverlap(this)) return write(() => ({}));
        // Tiles that reach over their neighbours hide what is drawn along their edges: they only lie below the others.
        const below = write(() => ({ ...overlapping(this), opacity: 1, shadow: null, id: undefined }));
        const tiles = below + write(() => ({ opacity: 1 }));
        return this.opacity < 1 ? `<g opacity="${this.opacity}">${tiles}</g>\n` : tiles;
      }
      return tilesAsSvg(area, lattice, sizeOf(this), (cell, upright) =>
        inUprightCell(this, cell, upright, lattice, () => super.toSVG(reviver)),
      );
    }

    override toObject(names?: never[]): ReturnType<FabricObject["toObject"]> {
      const record = super.toObject(names);
      return this.imagePatternRect ? { ...record, imagePatternRect: this.imagePatternRect.toObject() } : record;
    }

    /** A tile may be anywhere; the hit test goes on to look for ink. */
    override containsPoint(): boolean {
      return true;
    }

    override isOnScreen(): boolean {
      return true;
    }

    beforeUpdateMinions(target?: FabricObject): void {
      if (target) rememberRelations(this, target);
    }

    updateMinions(target?: FabricObject): void {
      if (target) restoreRelations(this, target);
    }

    setCoordsObjects(): void {
      this.setCoords();
    }

    reCreateObjects(): void {
      this.setCoords();
    }
  }
  return Tiled as unknown as B & Constructor<PatternSettings & PatternOperations>;
}

/** A picture of the board, for an export or a cover, is drawn without what only helps to edit. */
const isSelectedOnBoard = (pattern: Pattern) => pattern.canvas?.getActiveObject?.() === pattern && !pattern.canvas["skipControlsDrawing"];

/** The tile's box is the object's, or that of its pattern rectangle. */
function latticeFor(pattern: Pattern): Lattice {
  const centre = pattern.getRelativeCenterPoint();
  const { imagePatternRect: rect, group } = pattern;
  if (!rect) return latticeOf(centre, pattern.angle, scaled(pattern, pattern), pattern);
  // The rectangle stays on the page while the pattern is in a selection.
  const toSpace = group ? util.invertTransform(group.calcTransformMatrix()) : undefined;
  const place = util.qrDecompose(toSpace ? util.multiplyTransformMatrices(toSpace, rect.calcOwnMatrix()) : rect.calcOwnMatrix());
  return latticeOf(centre, place.angle, scaled(rect, place), pattern);
}

const scaled = ({ width, height }: FabricObject, { scaleX, scaleY }: { scaleX: number; scaleY: number }) => ({
  width: width * scaleX,
  height: height * scaleY,
});

/** Runs `action` while the pattern stands in one of its cells. */
function inCell<R>(pattern: Pattern, cell: Cell, lattice: Lattice, action: () => R): R {
  if (cell.rowIndex === 0 && cell.colIndex === 0) return action();
  const { x, y } = placeOf(cell, lattice);
  // Only the source shows a caret, and only one element can have its id.
  return withProps(pattern as Pattern & { isEditing?: boolean }, { originX: "center", originY: "center", left: x, top: y, isEditing: false, id: undefined }, action);
}

/** The same in a lattice that was turned upright, on a surface of its own. */
const inUprightCell = <R>(pattern: Pattern, cell: Cell, upright: Lattice, { angle }: Lattice, action: () => R): R => {
  const { x, y } = placeOf(cell, upright);
  return withProps(pattern as Pattern, { originX: "center", originY: "center", left: x, top: y, angle: pattern.angle - angle, group: undefined }, action);
};
