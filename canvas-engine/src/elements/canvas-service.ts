import type { FabricImage } from "../model";

interface Options {
  /** The next picture belongs into a frame: its host announces the change. */
  puttingImageIntoFrame: boolean;
  puttingImageIntoFrameItem: FabricImage | null;
  /** New texts take the last of these colours. */
  colors: string[];
}

const options: Options = { puttingImageIntoFrame: false, puttingImageIntoFrameItem: null, colors: [] };

/** What hosts and the element factories tell each other, for as long as the page lives. */
export const CanvasService = {
  getOptions: (): Options => options,
  getOption: <K extends keyof Options>(key: K): Options[K] => options[key],
  setOption<K extends keyof Options>(key: K, value: Options[K]): void {
    options[key] = value;
  },
};
