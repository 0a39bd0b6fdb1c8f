import { type FabricObject, StaticCanvas } from "../../model";
import type { Hook } from "../../util/install-once";

type Member = FabricObject | { object: FabricObject };
type Holder = { _objects?: Member[] };

/** The fonts of an SVG are those of every text on the page, the tiles of patterns among them. */
export const SvgFontFacesHook: Hook = {
  hook() {
    const write = StaticCanvas.prototype.createSVGFontFacesMarkup;
    StaticCanvas.prototype.createSVGFontFacesMarkup = function () {
      const own = new Map<Holder, Member[]>();
      showTiles(this, own);
      try {
        return write.call(this);
      } finally {
        own.forEach((members, holder) => (holder._objects = members));
      }
    };
  },
};

/** A pattern lists its tiles as records of their places: puts the tiles themselves there for the moment. */
function showTiles(holder: Holder, own: Map<Holder, Member[]>) {
  const members = holder._objects ?? [];
  if (members.some(isTile)) {
    own.set(holder, members);
    holder._objects = members.map((member) => (isTile(member) ? member.object : member)).filter((object) => object !== holder);
  }
  holder._objects?.forEach((member) => showTiles(member as Holder, own));
}

const isTile = (member: Member): member is { object: FabricObject } => !("type" in member) && "object" in member;
