import { type App, sendToPage } from "./app";
import { coverAddress } from "./exports/covers/cover-address";
import { resolveDesign } from "./page-form/resolve-design";

/** Draws the design's cover in the background, once those that wait already are there. */
export function refreshCover(app: App, id: string): void {
  app.vault.noteCoverDue(id, true);
  draw(app, [id]);
}

/** Draws what earlier runs didn't come to, or failed at: a save while closing ends the app before its cover is there. */
export const drawCoversDue = (app: App): void => draw(app, app.vault.coversDue());

function draw(app: App, ids: string[]): void {
  for (const id of ids) app.covers.waiting.add(id);
  if (app.covers.isDrawing || ids.length === 0) return;
  app.covers.isDrawing = true;
  setImmediate(() => void drawWaiting(app));
}

async function drawWaiting(app: App): Promise<void> {
  const { waiting } = app.covers;
  while (waiting.size > 0) {
    const ids = [...waiting];
    waiting.clear();
    await drawCovers(app, ids).catch((error: Error) => console.log(`cover for ${ids.join(", ")} could not be drawn: ${error.message}`));
  }
  app.covers.isDrawing = false;
}

export const drawCovers = async (app: App, ids: string[]) =>
  app.exporters.generateCovers({
    shell: app.shell,
    vault: app.vault,
    ids,
    resolve: (id) => resolveDesign(app.vault, id),
    rendererHtml: app.places.RENDERER_HTML,
    onCover(id, isMade) {
      const row = app.vault.row(id);
      // One that was saved meanwhile is due again. One that failed goes to the end: it must not keep the others waiting.
      app.vault.noteCoverDue(id, row !== null && (!isMade || app.covers.waiting.has(id)));
      if (row && isMade) sendToPage(app, "cover:drawn", { id, cover: coverAddress(app.vault, row), pageCount: row.page_count });
    },
  });
