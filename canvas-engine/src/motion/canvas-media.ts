import { type Size, timelineSeconds } from "@wenucraft/design-format";
import { drawAgainAfterRestart } from "../canvas/driver-restart";
import { Sprite } from "../lib/sprite/sprite";
import { CanvasHelper } from "../loading/canvas-helper";
import { Fonts } from "../loading/fonts";
import { FabricImage, type FabricObject, Group, type ImageSource } from "../model";
import { type Act, comeAlong, enter, standStill } from "./acts";
import { type Clip, type OpenClip, openVideoClip, placeInClip } from "./clips";
import { Stage } from "./stage";
import { type Part, partsOf, type TimelineData } from "./timeline-data";

export interface StageOptions {
  /** Pixels; the design's own when left out. */
  size?: Size;
  /** As many pixels as the screen has, where one of the page's stands for several. */
  sharp?: boolean;
  openClip?: OpenClip;
}

interface Player {
  part: Part;
  object: FabricObject;
  /** At rest. */
  opacity: number;
  /** What changes by itself: the object, or some of a group's members. */
  pictures: Moving[];
}

interface Moving {
  picture: FabricImage;
  clip?: Clip;
}

/** Sums of page times miss by less than this. */
const HAIR = 1e-6;

/** Shows a design that moves, page after page, at any second of it. Nothing in here runs by itself. */
export class CanvasMedia {
  private acts = new Map<Part, Act>();
  private readonly running = new Set<Clip>();

  private constructor(readonly stage: Stage, private readonly players: Player[], private readonly data: TimelineData) {
    this.rehearse();
  }

  static async open(canvas: HTMLCanvasElement, data: TimelineData, { size, sharp = false, openClip = openVideoClip }: StageOptions = {}): Promise<CanvasMedia> {
    const { canvas_width: width, canvas_height: height } = data;
    const parts = partsOf(data);
    const records = parts.map(({ record }) => record);
    await Fonts.awaitFontsLoaded(records);
    const pixels = size ?? { width, height };
    const stage = new Stage(canvas, { ...pixels, enableRetinaScaling: sharp, renderOnAddRemove: false, skipOffscreen: false });
    Object.assign(stage, { zun_canvas_width: width, zun_canvas_height: height });
    drawAgainAfterRestart(stage);
    // To the last pixel: rounding would leave a white line along an edge.
    stage.setZoom(Math.max(pixels.width / width, pixels.height / height));
    const clips = new Map<ImageSource, Clip>();
    try {
      await CanvasHelper.loadFromJSONWithVideos(stage, { objects: records }, true, async (record) => {
        const clip = await openClip(record);
        clips.set(clip.source, clip);
        return clip.source;
      });
    } catch (reason) {
      await stage.dispose();
      throw reason;
    }
    // Drawn once, what is damaged makes room for a stand-in.
    stage.show(stage.getObjects());
    const objects = stage.getObjects();
    return new CanvasMedia(stage, parts.map((part, index) => ({ part, object: objects[index], opacity: objects[index].opacity, pictures: movingIn(objects[index], clips) })), data);
  }

  get seconds(): number {
    return timelineSeconds(this.data);
  }

  /** Before each playing: some animations draw lots. */
  rehearse(): void {
    this.putBack();
    const page = { width: this.data.canvas_width, height: this.data.canvas_height };
    const objects = new Map(this.players.map(({ part, object }) => [part, object]));
    const actOf = (part: Part): Act => {
      const known = this.acts.get(part);
      if (known) return known;
      const object = objects.get(part)!;
      const { item, mask, isMask } = part;
      // Known before its mask is asked for: two may mask each other.
      this.acts.set(part, standStill(object));
      const act = mask ? comeAlong(object, objects.get(mask)!, actOf(mask)) : item ? enter(object, item, page, isMask) : standStill(object);
      this.acts.set(part, act);
      return act;
    };
    this.acts = new Map();
    for (const { part } of this.players) actOf(part);
  }

  /** Brings the clips to that second; one that is decoded frame by frame is waited for. */
  async bringClipsTo(second: number): Promise<void> {
    await Promise.all(this.players.flatMap(({ part, pictures }) => pictures.map(({ clip }) => {
      if (!clip) return undefined;
      if (!isOn(part, second)) return this.stop(clip);
      this.running.add(clip);
      return clip.showAt(Math.max(0, second - part.plays), this.playTimeOf(part));
    })));
  }

  /** Once: a clip that goes back to its start has no picture until it is there. */
  private stop(clip: Clip): void {
    if (this.running.delete(clip)) clip.stop();
  }

  draw(second: number): void {
    const on = this.players.filter(({ part }) => isOn(part, second));
    for (const { part, pictures } of on) {
      for (const { picture } of pictures) {
        if (picture instanceof Sprite) picture.showAt(this.placeOf(picture, part, second));
        else renew(picture);
        // A group is drawn from a bitmap of its own.
        for (let group = picture.parent; group; group = group.parent) group.dirty = true;
      }
    }
    const objects = on.flatMap(({ part }) => this.acts.get(part)!.at(second + HAIR));
    const fading = on.filter(({ object, opacity }) => object.opacity < opacity);
    this.stage.show(objects, new Map(fading.map(({ part, object, opacity }) => [object, { opacity, with: part.mask ?? part }])));
  }

  /** The first page as it stands. */
  drawCover(): void {
    this.stage.show(this.players.filter(({ part }) => part.isOnCover).map(({ object }) => object));
  }

  /** The last page as it stands, and then every clip back to its start. */
  rest(): void {
    this.draw(Infinity);
    this.running.forEach((clip) => this.stop(clip));
  }

  async close(): Promise<void> {
    this.running.forEach((clip) => this.stop(clip));
    await this.stage.dispose();
  }

  /** An animated picture plays as clips do, and in the end stays as it is. */
  private placeOf(sprite: Sprite, part: Part, second: number): number {
    const played = Math.min(second, this.seconds) + HAIR - part.plays;
    return placeInClip(sprite.length, 0, Math.max(0, played), this.playTimeOf(part)).place;
  }

  private playTimeOf({ plays, goes }: Part): number {
    return Math.min(goes, this.seconds) - plays;
  }

  private putBack(): void {
    for (const act of this.acts.values()) act.putBack();
  }
}

const isOn = ({ shows, goes }: Part, second: number) => shows <= second + HAIR && (goes === Infinity || second + HAIR < goes);

function movingIn(object: FabricObject, clips: Map<ImageSource, Clip>): Moving[] {
  if (object instanceof Group) return object.getObjects().flatMap((member) => movingIn(member, clips));
  if (!(object instanceof FabricImage)) return [];
  const clip = clips.get(object._originalElement);
  return clip || object instanceof Sprite ? [{ picture: object, clip }] : [];
}

/** A clip has another picture each time; its adjustments go through all of them. */
function renew(picture: FabricImage): void {
  picture.dirty = true;
  if (picture.filters.length > 0) picture.applyFilters();
}
