import { type App, sendToPage } from "./app";
import { coverAddress } from "./exports/covers/cover-address";
import { exporter } from "./exports";
import { resolveDesign } from "./page-form/resolve-design";

/** Draws the design's cover in the background; a second call while it is being drawn does nothing. */
export function refreshCover(app: App, id: string): void {
  if (app.redrawing.has(id)) return;
  app.redrawing.add(id);
  setImmediate(async () => {
    try {
      await drawCovers(app, [id]);
      const design = app.vault.get(id);
      if (design) sendToPage(app, "cover:drawn", { id, cover: coverAddress(app.vault, design.row) });
    } catch (error) {
      console.log(`cover for ${id} could not be drawn: ${(error as Error).message}`);
    } finally {
      app.redrawing.delete(id);
    }
  });
}

export const drawCovers = async (app: App, ids: string[]) =>
  exporter(app.exporters, "generateCovers")({
    shell: app.shell,
    vault: app.vault,
    ids,
    resolve: (id) => resolveDesign(app.vault, id),
    rendererHtml: app.places.RENDERER_HTML,
  });
