import { BaseFabricObject, classRegistry, FabricImage, FabricText, Gradient, Group, LayoutManager, type LayoutStrategy, Pattern, StaticCanvas } from "fabric";
import { loadVideo } from "../util/video";
import type { ElementRecord } from "./element-record";
import { foldStopOpacity } from "./gradient-stops";
import { keptPattern } from "./kept-pattern";
import { pictures } from "./pictures";
import { Placeholder } from "./placeholder";
import { type Abortable, reviveFields, reviveObject, reviveObjects } from "./revive";
import { revivePicture } from "./revive-picture";
import { makeRoomForTexts } from "./room-for-texts";
import { readTextStyles } from "./text-styles";

/** How each kind comes back from its record. All of them go through `revive`, so that nothing is lost on the way. */

type Class = new (...args: unknown[]) => BaseFabricObject;

const replace = (target: object, operations: object) => Object.assign(target, operations);

replace(BaseFabricObject, {
  async _fromObject(this: Class, { type: _type, ...record }: ElementRecord, { extraParam, ...options }: Abortable & { extraParam?: string } = {}) {
    const settings = await reviveFields(record, options);
    if (!extraParam) return new this(settings);
    // Classes that are made from a text, points or a path take it as it was stored.
    delete settings[extraParam];
    return new this(record[extraParam], settings);
  },
});

replace(FabricText, {
  fromObject(this: typeof FabricText, record: ElementRecord) {
    const styles = readTextStyles(record["styles"], record.text ?? "");
    return this._fromObject({ ...record, styles }, { extraParam: "text" });
  },
});

replace(FabricImage, {
  fromObject(this: typeof FabricImage, record: ElementRecord, options?: Abortable) {
    return revivePicture(loadSource(record, options), record, options, this);
  },
  async fromURL(this: typeof FabricImage, url: string, { crossOrigin = null, signal }: Parameters<typeof pictures.load>[1] = {}, settings?: object) {
    return new this(await pictures.load(url, { crossOrigin, signal }), settings);
  },
});

/** What a picture is drawn from: a clip, which is there in any case, or else a file. */
async function loadSource({ src, videoSrc, zunCurrentTime, id, width, height, ...record }: ElementRecord, options?: Abortable) {
  if (videoSrc) {
    const currentTime = Number(zunCurrentTime) || 0;
    return loadVideo({ id, url: `${videoSrc}#t=${currentTime}`, width, height, currentTime });
  }
  if (!src) throw new Error("The picture has no file.");
  return pictures.load(src, { ...options, crossOrigin: record["crossOrigin"] as "anonymous" | null | undefined });
}

FabricImage.prototype.setSrc = async function (this: FabricImage, src, { crossOrigin, signal } = {}) {
  const element = await pictures.load(src, { crossOrigin, signal });
  if (crossOrigin !== undefined) this.set({ crossOrigin });
  this.setElement(element);
};

replace(Group, {
  async fromObject(this: typeof Group, { type: _type, objects = [], layoutManager, ...record }: ElementRecord, options?: Abortable) {
    const [members, settings] = await Promise.all([reviveObjects(objects, options), reviveFields(record, options)]);
    // The stored box holds: laying the members out again would move them by rounding.
    const group = new this(members, { ...settings, layoutManager: new StoredLayout() });
    group.layoutManager = reviveLayout(layoutManager as { strategy: string } | undefined);
    group.layoutManager.subscribeTargets({ type: "initialization", target: group, targets: members });
    makeRoomForTexts(group, objects);
    group.setCoords();
    return group;
  },
});

class StoredLayout extends LayoutManager {
  override performLayout() {}
}

function reviveLayout(stored?: { strategy: string }) {
  if (!stored) return new LayoutManager();
  return new LayoutManager(new (classRegistry.getClass<new () => LayoutStrategy>(stored.strategy))());
}

// A paint's id is a name in written SVG: one from a document might be markup, or the name of another paint.

const gradientFromRecord = Gradient.fromObject;

replace(Gradient, {
  fromObject(this: typeof Gradient, record: Parameters<typeof gradientFromRecord>[0]) {
    const { r1, r2, ...ends } = (record.coords ?? {}) as { r1?: number; r2?: number };
    // No circle is smaller than a point.
    const coords = record.type === "radial" ? { ...ends, r1: Math.max(0, Number(r1) || 0), r2: Math.max(0, Number(r2) || 0) } : record.coords;
    return gradientFromRecord.call(this, { ...record, coords, id: undefined, colorStops: record.colorStops?.map(foldStopOpacity) } as typeof record);
  },
});

replace(Pattern, {
  async fromObject(this: typeof Pattern, record: Record<string, unknown>, options?: Abortable) {
    const { type: _type, id: _id, source, patternTransform, ...settings } = record;
    const crossOrigin = settings["crossOrigin"] as "anonymous" | "" | null;
    try {
      const element = await pictures.load(source as string, { ...options, crossOrigin });
      return new this({ ...settings, patternTransform: patternTransform && [...(patternTransform as number[])], source: element } as never);
    } catch (reason) {
      if (options?.signal?.aborted) throw reason;
      console.warn("pattern kept without being drawn:", reason);
      return keptPattern(record);
    }
  },
});

StaticCanvas.prototype.loadFromJSON = async function (this: StaticCanvas, json, reviver, options = {}) {
  const { objects = [], background, backgroundImage, overlay, overlayImage, clipPath, ...settings } = typeof json === "string" ? JSON.parse(json) : json;
  const one = (record?: ElementRecord | null) => (record ? reviveObject(record, options) : undefined);
  const [members, fills, ...images] = await Promise.all([
    reviveObjects(objects, options),
    reviveFields({ backgroundColor: background ?? "", overlayColor: overlay ?? "" }, options),
    one(backgroundImage),
    one(overlayImage),
    one(clipPath),
  ]);
  // Only members are told their canvas, and a placeholder asks it whether to show.
  for (const image of images) if (image instanceof Placeholder) Object.assign(image, { canvas: this });
  if (reviver) await Promise.all(members.map((member, index) => reviver(objects[index], member as never)));

  const { renderOnAddRemove } = this;
  this.renderOnAddRemove = false;
  try {
    this.clear();
    this.add(...members);
    this.set({ ...settings, ...fills, backgroundImage: images[0], overlayImage: images[1], clipPath: images[2] });
  } finally {
    this.renderOnAddRemove = renderOnAddRemove;
  }
  return this;
};
