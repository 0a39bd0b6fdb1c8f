import type { FabricImage } from "../model";
import { loadVideo } from "../util/video";

interface Source {
  src: string;
  width: number;
  height: number;
}

declare module "../model" {
  interface FabricImage {
    /** The picture shows a clip. */
    isVideo(): boolean;
    /** Puts a new source into the picture; the callback runs once it has loaded. */
    replaceSrc(img: Source, callback?: (picture: FabricImage) => void): void;
  }
}

const FIRST_FRAME = 0.1;

export const pictureOperations = {
  isVideo(this: FabricImage): boolean {
    return this.zunMineType?.includes("video") ?? false;
  },

  async replaceSrc(this: FabricImage, img: Source, callback?: (picture: FabricImage) => void) {
    try {
      if (this.isVideo()) {
        const { src, width, height } = img;
        this.setElement(await loadVideo({ url: `${src}#t=${FIRST_FRAME}`, width, height, currentTime: FIRST_FRAME }), this);
      } else {
        await this.setSrc(img.src, { crossOrigin: "anonymous" });
      }
    } catch (reason) {
      console.warn("picture kept, its new source did not load:", reason);
      return;
    }
    callback?.(this);
  },
};
