/*
 * Builds a two-page video design as plain data. Both fonts are resolved once, before the record is
 * made, and serve both pages. `music` and `pages` are functions of `files`, so the clip and the
 * track are read from disk and handed over only when a caller runs them, and again on each run.
 */
import { readFileSync } from "node:fs";
import { cutOut } from "./compose";
import { NIGHT } from "./cuttings";
import type { SeedDesign } from "./designs";
import { picture, text } from "./elements";
import { font } from "./fonts";

/** The sun sets behind the words, then the lanterns hang in a blue night. The app's own checks measure both pages. */
export function videoInvitation(): Pick<SeedDesign, "id" | "name" | "tags" | "video" | "music" | "pages"> {
  const headline = font("DM Serif Display", "400i");
  const caps = font("Josefin Sans");
  return {
    id: "wenu_seed_video",
    name: "Video Invitation",
    tags: ["social"],
    video: true,
    // `files.image` takes sound and video as well as pictures; its second argument names the kind
    // of file.
    music: (files) => ({
      url: files.image(bytes("../../desktop/fixtures/video/music.m4a"), "m4a"),
      name: "Garden evening",
      mime_type: "audio/mp4",
      total_time: 6,
    }),
    // The page times add up to 3 + 2 = 5, which stays within the track's total time of 6.
    pages: (files) => [
      {
        // The colour of the clip's nearest hill: it goes on below the clip.
        background: "#3f1d3b",
        effect: "effect1",
        time: 3,
        elements: [
          {
            ...picture({ ref: "", name: "dusk.mp4", mime: "video/mp4", width: 750, height: 750, left: 0, top: 0, shown: 750 }),
            videoSrc: files.image(bytes("../art/dusk.mp4"), "mp4"),
          },
          {
            ...text({ text: "Come outside", font: headline, size: 104, fill: "#fdeedd", x: 375, y: 872 }),
            zunAnimationType: "rise",
          },
          text({ text: "A GARDEN PARTY", font: caps, size: 25, fill: "#f6b26b", x: 375, y: 940, letterSpacing: 6 }),
        ],
      },
      {
        background: "#1f4478",
        effect: "effect2",
        time: 2,
        elements: [
          ...cutOut(files, "night", NIGHT),
          text({ text: "Friday, at dusk", font: headline, size: 92, fill: "#fff1c4", x: 375, y: 600 }),
          text({ text: "12 JUNE · THE OLD ORCHARD", font: caps, size: 25, fill: "#f6d9a6", x: 375, y: 674, letterSpacing: 5 }),
        ],
      },
    ],
  };
}

/**
 * Paths are resolved against this module rather than the working directory, so the seed can be
 * started from anywhere. A missing file throws.
 */
const bytes = (path: string) => readFileSync(new URL(path, import.meta.url));
