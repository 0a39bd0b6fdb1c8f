import { type FabricObject, StaticCanvas } from "../model";
import type { Hook } from "../util/install-once";

declare module "../model" {
  interface StaticCanvas {
    /** Exchanges the places of pictures, and of the texts that belong to them, at random. */
    shuffleElements(): void;
  }
}

export const ShuffleElementsHook: Hook = {
  hook() {
    StaticCanvas.prototype.shuffleElements = function () {
      shuffleElements(this.getObjects());
      this.renderAll();
      this.zunDataChanged();
    };
  },
};

interface Place {
  left: number;
  top: number;
}

/** A picture's place with the place of the text that goes with it. */
interface Slot {
  picture: Place;
  text: Place | undefined;
}

function shuffleElements(objects: FabricObject[]) {
  const pictures = inReadingOrder(objects, "image");
  const texts = inReadingOrder(objects, "text");
  if (pictures.length === 0) {
    const places = shuffled(texts.map(placeOf));
    texts.forEach((text, i) => moveTo(text, places[i]));
    return;
  }
  const slots = shuffled(pictures.map((picture, i): Slot => ({ picture: placeOf(picture), text: texts[i] && placeOf(texts[i]) })));
  slots.forEach((slot, i) => {
    moveTo(pictures[i]!, slot.picture);
    if (texts[i]) moveTo(texts[i], slot.text);
  });
}

const inReadingOrder = (objects: FabricObject[], kind: string) =>
  objects
    .filter((object) => !object.locked && object.zunElementType === kind)
    .sort((a, b) => a.left + a.top - (b.left + b.top));

const placeOf = ({ left, top }: FabricObject): Place => ({ left, top });

function moveTo(object: FabricObject, place: Place | undefined) {
  if (!place) return;
  object.set({ ...place });
  object.setCoords();
}

function shuffled<T>(items: T[]): T[] {
  const result = [...items];
  for (let last = result.length - 1; last > 0; last--) {
    const other = Math.floor(Math.random() * (last + 1));
    [result[last], result[other]] = [result[other]!, result[last]!];
  }
  return result;
}
