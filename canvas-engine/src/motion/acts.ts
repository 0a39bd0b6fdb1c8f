import type { Size } from "@wenucraft/design-format";
import { CurvedText } from "../lib/curved-text/curved-text";
import { type FabricObject, Group, Rect, util } from "../model";
import { withMembers } from "../objects/with-members";
import { type Anchor, getEasingConfig, type Scene } from "./element-animation";
import { hasLetters, lettersOf } from "./letters";
import type { AnimationItem } from "./page-effects";
import { measure, Performer } from "./performer";
import { type Tween, tween } from "./tween";

/** What an element does while its page plays. */
export interface Act {
  /** The second on the design's clock from which on it stands as its page has it. */
  readonly end: number;
  /** Brings everything to that second, and answers what is drawn then. */
  at(second: number): FabricObject[];
  putBack(): void;
}

export const standStill = (object: FabricObject): Act => ({ end: 0, at: () => [object], putBack() {} });

export function enter(object: FabricObject, item: AnimationItem, page: Size, isMask: boolean): Act {
  const { animation, splitText } = item;
  if (animation.through === "bar") return uncover(object, item, page);
  // A text that masks something moves whole.
  if ((animation.byLetters || splitText) && !isMask && hasLetters(object)) return enterByLetters(object, item, page);
  const performer = new Performer(object, animation.anchor);
  const act = perform(item.startTime, [performer], [movesOf(item, page, performer)], object);
  return object instanceof Group ? bringMasks(object, act) : act;
}

const TOP_LEFT: Anchor = ["left", "top"];

function enterByLetters(text: Parameters<typeof lettersOf>[0], item: AnimationItem, page: Size): Act {
  const { anchor = TOP_LEFT, through } = item.animation;
  const element = measure(text, TOP_LEFT);
  const layers = lettersOf(text);
  const letters = layers.at(-1)!;
  if (through === "window") {
    const clipPath = boxOver(text, 2);
    clipPath.absolutePositioned = true;
    for (const letter of layers.flat()) letter.clipPath = clipPath;
  }
  const performers = letters.map((letter) => new Performer(letter, anchor));
  const tweens = performers.map((performer, index) => movesOf(item, page, performer, { element, index, count: letters.length }));
  const act = perform(item.startTime, performers, tweens, text, layers.slice(0, -1));
  if (!text.backgroundColor || text instanceof CurvedText) return act;
  const ground = boxOver(text, 1, text.backgroundColor);
  return { ...act, at: (second) => (second < act.end ? [ground, ...act.at(second)] : act.at(second)) };
}

function movesOf({ startTime, endTime, ease, animation }: AnimationItem, page: Size, { rest }: Performer, more: Partial<Scene> = {}): Tween {
  const scene: Scene = { element: rest, target: rest, index: 0, count: 1, page, span: endTime - startTime, ease: getEasingConfig(ease), ...more };
  return tween(rest, animation.moves(scene), scene);
}

/** Afterwards the element itself is drawn, as its page has it. `behind` are layers of what lies behind each performer. */
function perform(start: number, performers: Performer[], tweens: Tween[], element: FabricObject, behind: FabricObject[][] = []): Act {
  const end = start + Math.max(...tweens.map((tween) => tween.end));
  const putBack = () => performers.forEach((performer) => performer.putBack());
  return {
    end,
    putBack,
    at(second) {
      if (second >= end) {
        putBack();
        return [element];
      }
      performers.forEach((performer, index) => performer.show(tweens[index].lookAt(second - start)));
      for (const layer of behind) layer.forEach((object, index) => performers[index].take(object));
      return [...behind.flat(), ...performers.map(({ object }) => object)];
    },
  };
}

/** A bar grows over the element's place and shrinks off the element. */
function uncover(object: FabricObject, item: AnimationItem, page: Size): Act {
  const bar = boxOver(object, 1.2);
  const grows = new Performer(bar, ["left", "center"]);
  const shrinks = new Performer(bar, ["right", "center"]);
  const { lookAt } = movesOf(item, page, grows);
  const { startTime: start, endTime: end } = item;
  return {
    end,
    putBack() {},
    at(second) {
      if (second >= end) return [object];
      const isOpening = second >= (start + end) / 2;
      const performer = isOpening ? shrinks : grows;
      performer.show({ ...performer.rest, scaleX: lookAt(second - start).scaleX });
      return isOpening ? [object, bar] : [bar];
    },
  };
}

/** As wide as the object, and so many times as high. */
function boxOver(object: FabricObject, height: number, fill = object.fill || "#000000"): Rect {
  const box = new Rect({ width: object.width, height: height * object.height, strokeWidth: 0, fill, opacity: object.opacity });
  util.applyTransformToObject(box, object.calcTransformMatrix());
  box.canvas = object.canvas;
  return box;
}

/** The masks of a group's pictures stand on the page, and would stay there. */
function bringMasks(group: Group, act: Act): Act {
  const masks = withMembers(group.getObjects()).flatMap(({ clipPath }) => (clipPath?.absolutePositioned ? [clipPath as FabricObject] : []));
  const followers = follow(masks, group);
  return {
    end: act.end,
    putBack() {
      act.putBack();
      followers.putBack();
    },
    at(second) {
      const shown = act.at(second);
      followers.putBack();
      if (second < act.end) followers.comeAlong();
      return shown;
    },
  };
}

/** A masked picture moves as its mask does. */
export function comeAlong(picture: FabricObject, mask: FabricObject, act: Act): Act {
  const copy = picture.clipPath as FabricObject;
  const opacity = mask.opacity;
  const followers = follow(copy.absolutePositioned ? [picture, copy] : [picture], mask);
  return {
    end: act.end,
    putBack: followers.putBack,
    at(second) {
      // A bar may hide both.
      if (!act.at(second).includes(mask)) return [];
      followers.putBack();
      if (second < act.end) {
        followers.comeAlong();
        if (opacity > 0) picture.opacity *= mask.opacity / opacity;
      }
      return [picture];
    },
  };
}

/** They keep their places on what leads them. */
function follow(objects: FabricObject[], leader: FabricObject) {
  const back = util.invertTransform(leader.calcTransformMatrix());
  const performers = objects.map((object) => ({
    performer: new Performer(object),
    fromLeader: util.multiplyTransformMatrices(back, object.calcTransformMatrix()),
  }));
  return {
    putBack: () => performers.forEach(({ performer }) => performer.putBack()),
    comeAlong() {
      for (const { performer, fromLeader } of performers) util.applyTransformToObject(performer.object, util.multiplyTransformMatrices(leader.calcTransformMatrix(), fromLeader));
    },
  };
}
