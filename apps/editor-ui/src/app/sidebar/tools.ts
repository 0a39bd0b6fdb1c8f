import type { Type } from "@angular/core";
import type { SidebarTab } from "../prefs/stored-prefs";
import type { IconName } from "../ui/icons";
import { Clips } from "./clips/clips.component";
import { Designs } from "./designs/designs.component";
import { Fonts } from "./fonts/fonts.component";
import { Help } from "./help/help.component";
import { Layers } from "./layers/layers.component";
import { Music } from "./music/music.component";
import { Pictures } from "./pictures/pictures.component";
import { Shapes } from "./shapes/shapes.component";

export interface SidebarTool {
  tab: NonNullable<SidebarTab>;
  icon: IconName;
  label: string;
  panel: Type<unknown>;
  /** Stands at the foot of the rail, in sight at every height. */
  foot?: boolean;
}

/** What the rail offers for a design, from the top. */
export const toolsFor = (isVideo: boolean): SidebarTool[] => [
  { tab: "designs", icon: "template", label: "Designs", panel: Designs },
  { tab: "text", icon: "text", label: "Text", panel: Fonts },
  { tab: "images", icon: "image", label: "Images", panel: Pictures },
  { tab: "shapes", icon: "shape", label: "Shapes", panel: Shapes },
  { tab: "video", icon: "video", label: isVideo ? "Clips" : "GIFs", panel: Clips },
  ...(isVideo ? [{ tab: "audio", icon: "audio", label: "Music", panel: Music } as const] : []),
  { tab: "layers", icon: "layers", label: "Layers", panel: Layers, foot: true },
  { tab: "help", icon: "help", label: "Help", panel: Help, foot: true },
];
