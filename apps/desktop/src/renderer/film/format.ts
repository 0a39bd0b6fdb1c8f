import { registerAacEncoder } from "@mediabunny/aac-encoder";
import type { Size } from "@wenucraft/design-format";
import { canEncodeAudio, canEncodeVideo, Mp4OutputFormat, WebMOutputFormat } from "mediabunny";

/** Any computer that makes films makes them at this size. */
const USUAL = { width: 1280, height: 720 };

/** What every phone plays; else what this computer can make. */
export async function chooseFormat(size: Size, bitrate: number) {
  if (await canEncodeVideo("avc", { ...size, bitrate })) {
    if (!(await canEncodeAudio("aac"))) registerAacEncoder();
    return { format: new Mp4OutputFormat({ fastStart: "in-memory" }), video: "avc", sound: "aac", mimeType: "video/mp4" } as const;
  }
  if (await canEncodeVideo("vp9", { ...size, bitrate })) {
    return { format: new WebMOutputFormat(), video: "vp9", sound: "opus", mimeType: "video/webm" } as const;
  }
  if ((await canEncodeVideo("avc", USUAL)) || (await canEncodeVideo("vp9", USUAL))) {
    throw new Error(`${size.width} × ${size.height} px is too large for a film on this machine`);
  }
  throw new Error("no video format records on this machine — the graphics or media components may be missing");
}
