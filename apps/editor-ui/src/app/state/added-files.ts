import type { AddedBytes, AddedPicture } from "@wenucraft/bridge";
import { loadClip, loadPicture, loadTrack } from "./load-media";
import type { PlatformBridge } from "./platform-bridge";

type Added = Pick<AddedBytes, "url" | "shared"> & Partial<Pick<AddedPicture, "name" | "mime">>;

/** A file that can't be shown or played here is refused when it is added, and leaves no empty tile in the library. */
export function onlyReadable(host: PlatformBridge): PlatformBridge {
  const checked = <A extends unknown[], T extends Added | null>(add?: (...args: A) => Promise<T>) =>
    add && (async (...args: A) => {
      const added = await add(...args);
      if (added) await load(added, args[3]).catch((error) => refuse(added, error));
      return added;
    });

  async function refuse({ url, shared }: Added, error: unknown): Promise<never> {
    const hash = /[0-9a-f]{64}/.exec(url)?.[0];
    // What lay in the library before stays there.
    if (hash && !shared) await host.removePicture?.(hash, { force: true }).catch(() => {});
    throw error;
  }

  return {
    ...host,
    addImage: checked(host.addImage),
    addAudio: checked(host.addAudio),
    addShape: checked(host.addShape),
    addVideo: checked(host.addVideo),
    addAssetBytes: checked(host.addAssetBytes),
  };
}

function load({ url, mime = "", name }: Added, title: unknown): Promise<unknown> {
  const told = name ?? (typeof title === "string" ? title : "the picture");
  if (mime.startsWith("video/")) return loadClip(url, told);
  return mime.startsWith("audio/") ? loadTrack(url, told) : loadPicture(url, told);
}
