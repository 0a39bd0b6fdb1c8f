import { readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import type { LocalProfile } from "@wenucraft/bridge";
import { writeWhole } from "./files/write-whole";

/** The name under which a person uses the app: there is no account behind it. */
const profilePath = (library: string) => join(library, "profile.json");

export function readProfile(library: string): LocalProfile | null {
  try {
    const profile = JSON.parse(readFileSync(profilePath(library), "utf8")) as Partial<LocalProfile> | null;
    return profile?.userId ? (profile as LocalProfile) : null;
  } catch {
    return null;
  }
}

export const writeProfile = (library: string, profile: LocalProfile) => writeWhole(profilePath(library), JSON.stringify(profile, null, 2));

export const clearProfile = (library: string) => rmSync(profilePath(library), { force: true });
