import { dropMissingAssets } from "@wenucraft/design-format";
import type { App } from "../app";
import { assetUrl } from "../page-form/asset-url";
import { asText, type Handlers } from "./handlers";

/** Takes off a design what can't be drawn any more because its file has left the library. */
export const lostFileChannels = ({ vault }: App) => ({
  "design:drop-missing": (design) => {
    const id = asText(design);
    const document = vault.get(id)?.document;
    if (!document) throw new Error(`design ${id} not found`);
    const actions = dropMissingAssets(document, (ref) => ref.startsWith("assets/") && assetUrl(vault, ref) === null);
    if (actions.length === 0) return { dropped: 0, cleared: 0 };
    vault.updateDocument(id, document);
    const dropped = actions.filter(({ action }) => action === "dropped").length;
    const cleared = actions.length - dropped;
    console.log(`design ${id}: dropped ${dropped} element(s), cleared ${cleared} dead reference(s)`);
    return { dropped, cleared };
  },
}) satisfies Partial<Handlers>;
