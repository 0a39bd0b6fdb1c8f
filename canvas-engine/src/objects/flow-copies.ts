import { type FabricObject, type FabricText, iMatrix, Path, Textbox, TextPath, util } from "../model";
import { stylesOfCurve, stylesOfLines } from "./letter-styles";
import { writeText } from "./write-text";

declare module "../model" {
  interface BaseFabricObject {
    /** The texts that follow this one. */
    zunGetObjectsFlowObject(): FabricObject[];
    /** These, those that follow them, and so on: each comes after the one that it follows. */
    zunGetFollowers(): FabricObject[];
    /** Brings all of them in line with this one; true when there are any. */
    zunUpdateFlowObject(): boolean | undefined;
    /** All that say the same as this one, itself included: first the one that the others follow. */
    zunGetSameTexts(): FabricObject[];
  }
}

/** What a flow copy keeps of its own. */
const OWN = new Set([
  "type",
  "version",
  "id",
  "fill",
  "locked",
  "selectable",
  "evented",
  "editable",
  "customerLocked",
  "visible",
  "hasBorders",
  "hasControls",
  "zunFlowObjectId",
  "zunFlowObjectPercent",
  "zunStyles",
  "stroke",
  "strokeWidth",
  "paintFirst",
  "shadow",
  "strokeLineJoin",
  "clipPath",
  // Placed from the leader's transform below.
  "left",
  "top",
  "scaleX",
  "scaleY",
]);

type Settings = Record<string, unknown>;

export const flowOperations = {
  zunGetObjectsFlowObject(this: FabricObject): FabricObject[] {
    const { id } = this;
    return this.canvas?.getObjects().filter(({ zunFlowObjectId }) => zunFlowObjectId !== undefined && zunFlowObjectId === id) ?? [];
  },

  zunGetFollowers(this: FabricObject): FabricObject[] {
    // A set takes what is added while it is gone through, and nothing twice: texts may follow each other in a circle.
    const found = new Set([this]);
    for (const leader of found) for (const copy of leader.zunGetObjectsFlowObject()) found.add(copy);
    return [...found].slice(1);
  },

  zunUpdateFlowObject(this: FabricObject): boolean | undefined {
    if (this.zunElementType !== "text") return undefined;
    const followers = this.zunGetFollowers();
    for (const leader of [this, ...followers]) {
      const copies = leader.zunGetObjectsFlowObject().filter((copy) => copy !== this);
      if (copies.length === 0) continue;
      const settings = leader.toObject() as Settings;
      for (const copy of copies) {
        follow(copy, leader, settings);
        place(copy, leader);
      }
    }
    return followers.length > 0;
  },

  zunGetSameTexts(this: FabricObject): FabricObject[] {
    const passed = new Set([this]);
    for (const text of passed) {
      const id = text.zunFlowObjectId;
      // One in a group isn't reached by its leader, and goes its own way.
      const leader = id && this.canvas?.getObjects().find((object) => object.id === id && object.zunGetObjectsFlowObject().includes(text));
      if (leader) passed.add(leader);
    }
    const first = [...passed].at(-1)!;
    return [first, ...first.zunGetFollowers()];
  },
};

/** What only texts of one form take from each other: left is a side of a box, of a circle, or the start of a line. */
const OF_ITS_FORM = new Set(["textAlign", "path", "pathAlign", "pathStartOffset", "pathSide", "zunTextPathType"]);
/** Only boxes are as large as they are set. */
const OF_BOXES = new Set(["width", "height"]);

function formOf(text: FabricObject): "line" | "curve" | "plain" {
  if (text instanceof TextPath && text.path) return "line";
  return "setText" in text ? "curve" : "plain";
}

function follow(copy: FabricObject, leader: FabricObject, record: Settings) {
  const { text } = record;
  if ((copy as unknown as FabricText).text !== text) writeText(copy, text as string);
  const settings = { ...record, styles: stylesFor(copy, leader as FabricText) ?? record["styles"] };
  const haveOneForm = formOf(copy) === formOf(leader);
  const areBoxes = copy instanceof Textbox && leader instanceof Textbox;
  const isTaken = (name: string) => !OWN.has(name) && (haveOneForm || !OF_ITS_FORM.has(name)) && (areBoxes || !OF_BOXES.has(name));
  // Setting a text's settings lays it out again, which a mere move doesn't need.
  const changes = Object.entries(settings).filter(([name, value]) => isTaken(name) && !isSame((copy as unknown as Settings)[name], value));
  // Several copies take the same record, and looks are changed in place.
  if (changes.length > 0) copy.set(Object.fromEntries(changes.map(([name, value]) => [name, name === "path" ? revivePath(value) : structuredClone(value)])));
}

/** A curve counts its letters through, other texts by lines: undefined where both count alike. */
function stylesFor(copy: FabricObject, leader: FabricText) {
  const [isCurve, followsCurve] = [formOf(copy) === "curve", formOf(leader) === "curve"];
  if (isCurve === followsCurve) return undefined;
  return isCurve ? stylesOfCurve(leader) : stylesOfLines(leader);
}

const isSame = (a: unknown, b: unknown) => a === b || (typeof a === "object" && JSON.stringify(a) === JSON.stringify(b));

function revivePath(record: unknown) {
  const { type: _type, path, ...settings } = record as Settings;
  return new Path(path as Path["path"], settings);
}

function place(copy: FabricObject, leader: FabricObject) {
  if (copy.group === leader.group) {
    copy.set({ scaleX: leader.scaleX, scaleY: leader.scaleY });
  } else {
    // Within a selection the leader's own values are relative to it.
    const plane = copy.group ? util.invertTransform(copy.group.calcTransformMatrix()) : iMatrix;
    util.applyTransformToObject(copy, util.multiplyTransformMatrices(plane, leader.calcTransformMatrix()));
  }
  const share = (copy.zunFlowObjectPercent ?? 100) / 100;
  copy.set({ scaleX: copy.scaleX * share, scaleY: copy.scaleY * share });
  copy.setXY(leader.getCenterPoint(), "center", "center");
  copy.setCoords();
}
