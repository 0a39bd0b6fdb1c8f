import { mkdir } from "node:fs/promises";
import { dirname, join } from "node:path";
import type { App } from "../app";
import { closeAhead, openAhead } from "../exports/render-window";
import { fileNameFrom, plainFileName } from "./file-names";
import { askWhereToSave } from "./save-dialog";

/**
 * The file that an export goes to, or null when the person cancelled.
 * `writes` names every file that the export will make of the chosen one.
 */
export async function chooseExportFile(
  app: App,
  { name }: { name?: string },
  extension: string,
  label: string,
  writes?: (target: string) => string[],
): Promise<string | null> {
  const proposed = fileNameFrom(name || "design", 80, "design");
  const { forcedExportDir } = app.seams;
  if (forcedExportDir) {
    await mkdir(forcedExportDir, { recursive: true });
    return join(forcedExportDir, plainFileName(`${proposed}.${extension}`));
  }
  openAhead({ shell: app.shell, rendererHtml: app.places.RENDERER_HTML });
  const target = await askWhereToSave(app, {
    title: `Export ${label}`, button: "Export", name: proposed, extension, label, folder: app.lastExportDir, writes,
  });
  if (target) app.lastExportDir = dirname(target);
  else void closeAhead(app.shell);
  return target;
}
