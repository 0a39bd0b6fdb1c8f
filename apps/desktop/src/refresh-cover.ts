import { type App, sendToPage } from "./app";
import { coverAddress } from "./exports/covers/cover-address";
import { resolveDesign } from "./page-form/resolve-design";

/** Draws the design's cover in the background; a second call while it is being drawn does nothing. */
export function refreshCover(app: App, id: string): void {
  if (app.redrawing.has(id)) return;
  app.redrawing.add(id);
  app.vault.noteCoverDue(id, true);
  setImmediate(async () => {
    try {
      await drawCovers(app, [id]);
      tellDrawn(app, id);
    } catch (error) {
      console.log(`cover for ${id} could not be drawn: ${(error as Error).message}`);
    } finally {
      app.redrawing.delete(id);
    }
  });
}

/** Draws what the app's last run didn't come to: a save while closing ends the app before its cover is there. */
export async function drawCoversDue(app: App): Promise<void> {
  const ids = app.vault.coversDue();
  if (ids.length === 0) return;
  try {
    await drawCovers(app, ids);
    for (const id of ids) tellDrawn(app, id);
  } catch (error) {
    console.log(`covers could not be drawn: ${(error as Error).message}`);
  }
}

function tellDrawn(app: App, id: string): void {
  app.vault.noteCoverDue(id, false);
  const row = app.vault.row(id);
  if (row) sendToPage(app, "cover:drawn", { id, cover: coverAddress(app.vault, row) });
}

export const drawCovers = async (app: App, ids: string[]) =>
  app.exporters.generateCovers({
    shell: app.shell,
    vault: app.vault,
    ids,
    resolve: (id) => resolveDesign(app.vault, id),
    rendererHtml: app.places.RENDERER_HTML,
  });
