/*
 * Looks for the main parts of the library page, then takes each package given with `--import=`
 * through import, cover, search and export. All of this feeds one flag, which decides between PASS
 * with code 0 and FAIL with code 1. A package that throws is noted as failed and the next one
 * still gets its turn.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import type { App } from "../app";
import { valueOf, valuesOf } from "../arguments";
import { plainFileName } from "../dialogs/file-names";
import type { VideoJob } from "../exports";
import { resolveDesign } from "../page-form/resolve-design";
import { drawCovers } from "../refresh-cover";
import { inPage } from "../page-driver/page-tools";
import { signIn } from "../page-driver/steps";

/** Does an installed app start, and do the given packages come in and go out whole? */
export async function smoke(app: App): Promise<void> {
  const page = inPage(app.mainWindow!);
  await page(({ wait }) => wait(2500));
  await page(signIn, "Smoke Test");
  // Elements can't leave the page, so only booleans and a number are sent back.
  const ui = await page(({ find, buttons }) => ({
    root: Boolean(find("wenu-root")),
    library: Boolean(find("wenu-library")),
    create: Boolean(find("wenu-library button.create")),
    import: Boolean(find("wenu-library button.import")),
    nav: buttons("header .nav").length,
  }));
  const isSound = ui.root && ui.library && ui.create && ui.import && ui.nav === 2;
  const { places } = app;
  // These findings are only printed; the result rests on the page and the packages.
  const has = (path: string) => (existsSync(path) ? "found" : "MISSING");
  console.log(`SMOKE packaged=${places.PACKAGED}`);
  console.log(`  vault    : ${places.VAULT_DIR}`);
  console.log(`  editor   : ${has(places.EDITOR_HTML)}`);
  console.log(`  renderer : ${has(places.RENDERER_HTML)}`);
  console.log(`  assets   : ${has(places.APP_ASSETS)}`);
  console.log(`  ui        : library=${ui.library} new=${ui.create} import=${ui.import} nav=${ui.nav}`);

  const kept = valueOf(app.launch.args, "--smoke-out=");
  if (kept) {
    mkdirSync(kept, { recursive: true });
    writeFileSync(join(kept, "library.png"), await app.mainWindow!.capture());
  }
  // A folder given by the caller keeps the exports. A temporary one is removed at the end, even
  // after an error.
  const folder = kept || mkdtempSync(join(tmpdir(), "wenu-smoke-"));
  let passed = isSound;
  try {
    for (const file of valuesOf(app.launch.args, "--import=")) {
      const { ok, notes } = await tryPackage(app, file, folder);
      // One failure keeps the flag false, but the later packages are still tried because the call
      // stands before this line.
      passed &&= ok;
      console.log(`  ${ok ? "ok  " : "FAIL"} ${basename(file)}: ${notes.join(" · ")}`);
    }
  } finally {
    if (!kept) rmSync(folder, { recursive: true, force: true });
  }
  if (kept) console.log(`  exports  : ${kept}`);
  console.log(`RESULT: ${passed ? "PASS" : "FAIL"}`);
  await app.end(passed ? 0 : 1);
}

async function tryPackage(app: App, file: string, folder: string): Promise<{ ok: boolean; notes: string[] }> {
  const notes: string[] = [];
  try {
    const { id, name = "Untitled" } = app.vault.importPackage(readFileSync(file));
    const { made } = await drawCovers(app, [id]);
    // Searches for the first word, so "Summer Sale" is sought as "Summer"; a name that starts with
    // a space falls back to "a".
    const searchable = app.vault.search(name.split(" ")[0] || "a").length > 0;
    notes.push(`"${name}"`, `${made} cover`, searchable ? "search ok" : "search FAILED");

    const doc = resolveDesign(app.vault, id)!;
    const job = { shell: app.shell, doc, rendererHtml: app.places.RENDERER_HTML, vaultRoot: app.vault.root };
    // The cut keeps long names from making overlong file names, and "design" steps in when nothing
    // is left.
    const baseName = plainFileName(name).slice(0, 60) || "design";
    const pdf = await app.exporters.exportDesignPdf({ ...job, outFile: join(folder, `${baseName}.pdf`), options: {} });
    // A single page that went another way than "vector" fails the package.
    const isVector = pdf.pages.every(({ route }) => route === "vector");
    notes.push(`pdf ${pdf.pages.length}p ${isVector ? "vector" : "RASTER"}`);

    const png = await app.exporters.exportDesignImages({ ...job, outDir: folder, baseName, format: "png", scale: 1 });
    // A PNG file starts with one byte outside ASCII, followed by these three letters.
    const isPng = png.files.every((path) => readFileSync(path).toString("latin1", 1, 4) === "PNG");
    notes.push(isPng ? "png ok" : "png INVALID");

    // A design in which nothing moves passes without a film.
    const isFilm = !moves(doc) || (await tryFilm(app, { ...job, outDir: folder, baseName }, notes));
    // The checks are joined only here, so the notes name each finding and not just the first bad
    // one. Only an error cuts them short.
    return { ok: made === 1 && searchable && isVector && isPng && isFilm, notes };
  } catch (error) {
    notes.push(`FAILED — ${(error as Error).message}`);
    return { ok: false, notes };
  }
}

async function tryFilm(app: App, job: VideoJob, notes: string[]): Promise<boolean> {
  const film = await app.exporters.exportDesignVideo(job);
  const bytes = readFileSync(film.file);
  // MP4 has "ftyp" after the four bytes of its first length; WebM begins with the EBML mark.
  const isKnown = bytes.toString("latin1", 4, 8) === "ftyp" || bytes.readUInt32BE(0) === 0x1a45dfa3;
  // The least size turns away a film that has a proper beginning but hardly any content.
  const ok = bytes.length > 10_000 && isKnown;
  notes.push(`video ${film.format} ${film.width}×${film.height} ${film.seconds}s${film.audio ? " +sound" : ""}${ok ? " ok" : " INVALID"}`);
  return ok;
}

/**
 * A page effect or one element with a clip is enough to ask for a film.
 */
const moves = (doc: PageDesign) => doc.pages.some((page) => page.effect || page.elements.some((element) => element["videoSrc"]));
