import { verify } from "node:crypto";
import type { AppDescription } from "../places";

/** A release as the feed offers it. Addresses are relative to the feed's folder. */
export interface Release {
  version: string;
  files: ReleaseFile[];
}

export interface ReleaseFile {
  url: string;
  size: number;
  /** In Base64. */
  sha512: string;
}

const FEED_FILE = "latest.json";

/** Where updates come from; empty when this copy gets none. */
export const updateFolder = ({ wenuUpdates }: AppDescription) => (process.env["WENU_UPDATE_URL"] || wenuUpdates?.url || "").replace(/\/+$/, "");

/** Reads what the feed offers. What isn't signed with the build's key is refused before it is looked at. */
export async function readFeed(folder: string, publicKey: string | undefined): Promise<Release> {
  if (!publicKey) throw new Error("this copy carries no key to check updates with");
  const feed = await bytesOf(`${folder}/${FEED_FILE}`);
  const signature = Buffer.from((await bytesOf(`${folder}/${FEED_FILE}.sig`)).toString("latin1"), "base64");
  if (!verify(null, feed, publicKey, signature)) throw new Error("the update feed is not signed by Wenucraft");
  return JSON.parse(feed.toString("utf8")) as Release;
}

export const fileUrl = (folder: string, file: ReleaseFile) => `${folder}/${encodeURI(file.url)}`;

async function bytesOf(url: string): Promise<Buffer> {
  const response = await fetch(url, { signal: AbortSignal.timeout(60_000) });
  if (!response.ok) throw new Error(`the update server said ${response.status}`);
  return Buffer.from(await response.arrayBuffer());
}

export function isNewer(version: string, than: string): boolean {
  const [ours, theirs] = [than, version].map((text) => text.split(".").map((part) => Number.parseInt(part, 10) || 0));
  for (let place = 0; place < 3; place++) {
    const difference = (theirs?.[place] ?? 0) - (ours?.[place] ?? 0);
    if (difference !== 0) return difference > 0;
  }
  return false;
}
