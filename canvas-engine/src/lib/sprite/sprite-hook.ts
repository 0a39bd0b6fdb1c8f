import { classRegistry } from "../../model";
import type { Hook } from "../../util/install-once";
import { Sprite } from "./sprite";

/** Makes animated pictures known to whoever loads a page for a timeline. */
export const SpriteHook: Hook = {
  hook() {
    classRegistry.setClass(Sprite);
  },
};
