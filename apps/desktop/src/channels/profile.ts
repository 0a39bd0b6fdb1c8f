import type { LocalProfile } from "@wenucraft/bridge";
import type { App } from "../app";
import { clearProfile, readProfile, writeProfile } from "../profile";
import { asText, type Handlers } from "./handlers";

export const profileChannels = ({ vault }: App) => ({
  "auth:current": () => readProfile(vault.root),

  "auth:signIn": (name) => {
    const displayName = asText(name).trim().slice(0, 80);
    if (!displayName) throw new Error("A name is required.");
    const userId = readProfile(vault.root)?.userId ?? `local_${Date.now().toString(36)}`;
    const profile: LocalProfile = { userId, displayName, provider: "local-profile" };
    vault.withRoom(() => writeProfile(vault.root, profile));
    return profile;
  },

  "auth:signOut": () => {
    clearProfile(vault.root);
    return true;
  },
}) satisfies Partial<Handlers>;
