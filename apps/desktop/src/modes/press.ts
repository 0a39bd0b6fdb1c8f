/*
 * Leads the app along a fixed route and writes a PNG of the window at each stop. The stops build
 * on one another: packages are imported before the library is shown, and the design must be open
 * before its panels, inspector sections, font list and export menu can be reached. A design that
 * is missing or shows nothing ends the run with code 1, while a missing panel, section or font
 * list only costs its own picture. Functions given to `page` travel as text, so values reach them
 * as arguments only.
 */
import { writeFileSync } from "node:fs";
import { join, resolve } from "node:path";
import type { App } from "../app";
import { valueOf, valuesOf } from "../arguments";
import { inPage, type PageTools } from "../page-driver/page-tools";
import { openCard, signIn, steadyPage } from "../page-driver/steps";
import { designNamed, pressFolder } from "./parts";

/** A section of the inspector, and the picture that shows it. */
const SECTIONS = [
  ["element", "text-style"],
  ["transformation", "transformation"],
  ["effects", "outlines-and-shadows"],
] as const;

/** Takes the same pictures of the app with every run: the library, then one design being edited. */
export async function press(app: App): Promise<void> {
  const { args } = app.launch;
  const window = app.mainWindow!;
  const page = inPage(window);
  await window.setBackgroundThrottling(false);
  // Nobody is there to answer.
  app.seams.forcedRecoverChoice = "keep";
  const out = pressFolder(app, "--press-out=");
  const capture = async (name: string) => {
    // Gives the page time to follow the last step, so callers needn't wait for short changes
    // themselves.
    await page(({ wait }) => wait(600));
    writeFileSync(join(out, `${name}.png`), await window.capture());
    console.log(`  ${name}.png`);
  };

  await page(({ wait }) => wait(2500));
  const theme = valueOf(args, "--press-theme=");
  // The theme is handed over as an argument because the function can't see this variable in the
  // page. Without a theme nothing happens.
  const setTheme = () => theme && page((_, value) => void (document.documentElement.dataset["theme"] = value), theme);
  await setTheme();
  // Relative paths are taken from the working directory here, before they go to the page.
  const files = valuesOf(args, "--press-import=").map((file) => resolve(file));
  if (files.length > 0) {
    for (const result of (await page(({ wenu }, paths) => wenu.importDesigns(paths), files)) ?? []) {
      console.log(`  imported ${result.ok ? `"${result.name}"` : `FAILED ${result.error ?? ""}`}`);
    }
    // Loading the page anew drops the theme set on its root element, so it is set again
    // afterwards.
    await window.reload();
    await page(({ wait }) => wait(3000));
    await setTheme();
  }
  await page(signIn, "Wenucraft");

  const design = designNamed(app, "--press-design=");
  if (!design) {
    // Tells a name that matches nothing from a vault that has no designs.
    const part = valueOf(args, "--press-design=");
    console.error(part ? `no design matching "${part}" in ${app.vault.root}` : `no designs in ${app.vault.root}`);
    return app.end(1);
  }
  console.log(`PRESS "${design.name}" -> ${out}`);
  // Nothing looks pointed at.
  await window.input.mouse({ type: "move", x: 0, y: 0 });
  await capture("library");
  await page(({ find }) => find("wenu-library button.create")?.click());
  await capture("new-design");
  await page(({ find }) => find("wenu-new-design .actions button")?.click());

  await page(openCard, design.name);
  await page(steadyPage, 200);
  if (!(await page(drawn))) {
    console.error(`could not open "${design.name}" — every picture after this would be of the library`);
    return app.end(1);
  }
  await capture("editor");

  await page(({ showTool }) => showTool("Shapes"));
  await page(({ wait }) => wait(900));
  if (await page(({ find }) => Boolean(find("wenu-shapes .shape")))) await capture("shapes");
  else console.log("  (no shape panel — skipped shapes.png)");
  await page(({ showTool }) => showTool("Layers"));

  await page(selectLargestText);
  await capture("text-selected");
  for (const [section, name] of SECTIONS) {
    if (await page(showSection, section)) await capture(name);
    else console.log(`  (no "${section}" section — skipped ${name}.png)`);
  }
  if (await page(openFonts)) {
    await capture("fonts");
    // The same button that opened the list is clicked again, so the list is not left open for the
    // export picture.
    await page(({ find }) => find("wenu-font-picker .current")?.click());
  } else console.log("  (no font list — skipped fonts.png)");

  await page(openPdfExport);
  await capture("export-pdf");
  console.log("PRESS DONE");
  await app.end(0);
}

/** Waits until the open page has its fonts and has stopped changing; false when it shows nothing. */
async function drawn({ find, wait, count }: PageTools): Promise<boolean> {
  // Text is drawn differently once its font arrives, so the sampling starts after the fonts.
  await document.fonts.ready;
  // A coarse JPEG, cut to its first 4096 characters, is cheap to compare. Without a canvas each
  // sample is undefined, which also counts as unchanged; the count at the end tells the two apart.
  const sample = () => find<HTMLCanvasElement>("wenu-canvas canvas")?.toDataURL("image/jpeg", 0.3).slice(0, 4096);
  let last = sample();
  // Five equal samples in a row, 200 ms apart, mean about a second of stillness; one change starts
  // the count again. After 80 samples, some 16 seconds, it goes on even if the page still changes.
  for (let same = 0, i = 0; same < 5 && i < 80; i += 1) {
    await wait(200);
    const now = sample();
    same = now === last ? same + 1 : 0;
    last = now;
  }
  await wait(800);
  // `count` gives -1 without a canvas and 0 for a page without objects; both answer false.
  return count() > 0;
}

async function selectLargestText({ objects, select, wait }: PageTools): Promise<void> {
  const area = (object: ReturnType<typeof objects>[number]) => object.getScaledWidth() * object.getScaledHeight();
  const texts = objects().filter(({ selectable, type }) => selectable && /text/i.test(type));
  // `filter` has made a new list, so sorting it leaves the stacking order of the page alone.
  const largest = texts.sort((a, b) => area(b) - area(a))[0];
  if (largest) await select(largest);
  await wait(700);
}

/** A section that is open stays open. False when there is none. */
function showSection({ find }: PageTools, key: string): boolean {
  const header = find(`wenu-inspector [data-section="${key}"]`);
  header?.scrollIntoView({ block: "start" });
  // A click toggles the section, so only one that says it is closed gets it.
  if (header?.ariaExpanded === "false") header.click();
  return header !== null;
}

async function openFonts({ find, wait }: PageTools): Promise<boolean> {
  const list = find("wenu-font-picker .current");
  find('wenu-inspector [data-section="element"]')?.scrollIntoView({ block: "start" });
  list?.click();
  await wait(2500);
  return list !== null;
}

async function openPdfExport({ find, wait }: PageTools): Promise<void> {
  find("wenu-export-menu .primary")?.click();
  await wait(400);
  find("wenu-export-menu [data-format=pdf]")?.click();
  await wait(100);
  for (const box of ["pdf-bleed", "pdf-marks"]) {
    const option = find<HTMLInputElement>(`wenu-export-menu .${box}`);
    // A click would untick a box that is ticked already. It also raises the events that setting
    // `checked` from code would not.
    if (option && !option.checked) option.click();
  }
}
