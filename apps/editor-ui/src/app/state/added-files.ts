import { signal } from "@angular/core";
import type { AddedBytes } from "@wenucraft/bridge";
import { loadClip, loadPicture, loadTrack } from "./load-media";
import { checkDrawing } from "./operations/adding/svg-element";
import { hashIn, type PlatformBridge } from "./platform-bridge";

type Added = Pick<AddedBytes, "url" | "shared">;

/** How many have come into the library since the start, from wherever. */
export const filesAdded = signal(0);

/** A file that can't be shown or played here is refused when it is added, and leaves no empty tile in the library. */
export function onlyReadable(host: PlatformBridge): PlatformBridge {
  const checked = <Asked extends [design: string, ...unknown[]], Answer extends Added | null>(
    add: ((...asked: Asked) => Promise<Answer>) | undefined,
    load: (added: NonNullable<Answer>, ...asked: Asked) => Promise<unknown>,
  ) =>
    add && (async (...asked: Asked): Promise<Answer> => {
      const added = await add(...asked);
      if (!added) return added;
      await load(added, ...asked).catch((error) => refuse(asked[0], added, error));
      filesAdded.update((count) => count + 1);
      return added;
    });

  async function refuse(design: string, { url, shared }: Added, error: unknown): Promise<never> {
    const hash = hashIn(url);
    // What lay in the library before stays there.
    if (hash && !shared) await removeFrom(design, hash).catch(() => {});
    throw error;
  }

  /** Another design may have taken up the file, or miss it since it was lost. */
  async function removeFrom(design: string, hash: string): Promise<void> {
    const answer = await host.removePicture?.(hash);
    if (answer?.usedBy.every(({ id }) => id === design)) await host.removePicture?.(hash, { force: true });
  }

  return {
    ...host,
    addImage: checked(host.addImage, ({ url, name }) => loadPicture(url, name)),
    addAudio: checked(host.addAudio, ({ url, name }) => loadTrack(url, name)),
    addShape: checked(host.addShape, ({ url, name }) => checkDrawing(url, name)),
    addVideo: checked(host.addVideo, ({ url, name, mime }) => (mime.startsWith("video/") ? loadClip(url, name) : loadPicture(url, name))),
    addAssetBytes: checked(host.addAssetBytes, ({ url }, _design, _bytes, _extension, name = "the picture") => loadPicture(url, name)),
  };
}
