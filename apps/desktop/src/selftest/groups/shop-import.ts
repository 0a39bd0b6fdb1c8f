/** Designs from the shop: downloaded whole, completed later, and what may not be passed on. */
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { remoteAssetUrls } from "@wenucraft/design-format";
import { readPackage } from "@wenucraft/package-io";
import { answering } from "../../page-driver/answers";
import type { FrameOf, Group } from "../group";
import { signIn } from "../../page-driver/steps";

/**
 * Repeated word for word by the check calls below, with FrameOf taking them as literal types, so a
 * text has to be changed in both places.
 */
const checks = [
  "a orvane export imports whole: pictures, SVG, font and soundtrack downloaded",
  "a orvane export keeps its size, guides and origin; the SVG comes without its expired key",
  "a JSON file that is not a orvane export is refused with the reason",
  "a .wenu export leaves orvane's fonts out, and says so",
  "a Google font that arrived through orvane may still travel",
  "deleting a design removes the font that came only with it",
  "an import with a missing picture says which, and offers Retry",
  "Retry completes the same design in place, not a copy",
  "no internet: refused with a plain reason, and Retry is offered",
] as const;
type Run = FrameOf<typeof checks>;

export const shopImport: Group = {
  checks,
  async prepare({ scene }) {
    await scene(signIn, "Selftest User");
  },
  // Both parts write their export files into one temporary folder. The finally block removes it
  // even when a part throws, and `force` keeps the removal from failing if the folder is already
  // gone.
  async run(frame: Run) {
    const folder = mkdtempSync(join(tmpdir(), "wenu-selftest-"));
    try {
      await whole(frame, folder);
      await retried(frame, folder);
    } finally {
      rmSync(folder, { recursive: true, force: true });
    }
  },
};

/**
 * The content type comes first because openShop sends file[0] as the header and file[1] as the
 * body.
 */
type File = [type: string, bytes: Buffer | string];

/** A shop on this computer, with what `answer` has for a path. */
async function openShop(answer: (path: string) => File | null) {
  // Keeps the requested addresses with their query, although answer gets the bare path. A request
  // for "/design/view-svg/abc123?key=expired" would therefore still be served, but the leftover
  // key would show up here.
  const asked: string[] = [];
  const server = createServer(({ url = "" }, response) => {
    asked.push(url);
    const file = answer(url.split("?")[0]!);
    // No file means a 404 with no body, which is how a picture missing from the shop is played.
    response.writeHead(file ? 200 : 404, file ? { "content-type": file[0] } : {}).end(file?.[1]);
  });
  // Port 0 lets the system choose a free one. The number is known only once the server is
  // listening, so this has to finish before the base address is built.
  await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
  return { base: `http://127.0.0.1:${(server.address() as AddressInfo).port}`, asked, close: () => new Promise((done) => server.close(done)) };
}

/**
 * The same name is used by the text element, the fontUrls table and the lookups in the vault. They
 * have to agree, or the font would not be tied to the text that uses it.
 */
const FONT = "zunFont5d1b241e38dd91097666b726";
/**
 * The scale of 0.2 puts a 764 px wide picture on the page at about 153 px.
 */
const picture = (id: string, src: string, left: number) =>
  ({ type: "image", id, zunElementType: "image", left, top: 10, width: 764, height: 765, scaleX: 0.2, scaleY: 0.2, src, crossOrigin: "anonymous" });
/**
 * Wraps a design in the envelope of an export. fontUrls maps a family name to the address of its
 * file, and source ends up as the address the design came from.
 */
const exportOf = (design: object, fontUrls = {}, source = "") => JSON.stringify({ format: "orvane-design", version: 1, source, exportedAt: new Date().toISOString(), fontUrls, design });

async function whole({ scene, check, app }: Run, folder: string): Promise<void> {
  const fixture = (name: string) => readFileSync(join(app.places.folder, "../fixtures", name));
  // Keyed by path without the query, as openShop asks for it. The soundtrack is listed under its
  // url_full path only, so asking for the relative song.m4a would get a 404.
  const files: Record<string, File> = {
    "/design/view-svg/abc123": ["image/svg+xml", '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40"><rect width="40" height="40" fill="#ff0000"/></svg>'],
    "/assets/zun_images/a.png": ["image/png", fixture("pattern.png")],
    "/assets/zun_audios/song.mp3": ["audio/mpeg", fixture("video/music.m4a")],
    // No other file of the library is the same: a font that somebody has added as well is theirs to share.
    "/fonts/regular.ttf": ["font/ttf", Buffer.concat([fixture("fonts/Roboto-Regular-6.ttf"), Buffer.alloc(4)])],
  };
  const shop = await openShop((path) => files[path] ?? null);
  const [ours, others] = [join(folder, "card.orvane.json"), join(folder, "other.json")];
  writeFileSync(ours, exportOf({
    _id: "6aa8a3007bd2c9c92e008d01", name: "Exported party card", type: "digital", width: 5, height: 7, unit: "in", dpi: 300, canvas_width: 750, canvas_height: 1050,
    grid: { unit: "in", v: [{ value: 1 }], h: [{ value: 2 }] },
    music: { audio_id: "a9", url: "assets/zun_audios/song.m4a", url_full: `${shop.base}/assets/zun_audios/song.mp3`, total_time: 3, type: "audio/mpeg", name: "song.mp3" },
    pages: [{ page_num: 1, background: "#ffffff", elements: [
      picture("e1", `${shop.base}/assets/zun_images/a.png`, 10),
      { ...picture("e2", `${shop.base}/design/view-svg/abc123?key=expired`, 400), zunMineType: "image/svg+xml", zunColors: [], width: 40, height: 40, scaleX: 1, scaleY: 1 },
      { type: "textbox", id: "e3", zunElementType: "text", text: "Party time", left: 60, top: 600, width: 500, fontSize: 60, fontFamily: FONT, fill: "#222222" },
    ] }],
  }, { [FONT]: `${shop.base}/fonts/regular.ttf` }, `${shop.base}/designs/w1`));
  writeFileSync(others, JSON.stringify({ hello: "world" }));
  // Both files go through one call, so the refusal of the second must not stop the first. The
  // results are taken in the order of the paths.
  const [imported, refused] = (await scene(({ wenu }, paths) => wenu.importDesigns(paths), [ours, others]))!;
  // From here on the shop is gone, and the checks and exports below have to work from what the
  // vault holds.
  await shop.close();

  const id = imported!.ok ? imported!.id : "";
  const stored = app.vault.get(id);
  const document = stored?.document;
  // Whole means that no remote address is left in the document, the font is registered, the music
  // points into assets/ and the three elements are there.
  const isWhole = document && remoteAssetUrls(document).length === 0 && document.fonts?.[FONT] && String(document.music?.url).startsWith("assets/") && document.pages[0]!.elements.length === 3;
  check("a orvane export imports whole: pictures, SVG, font and soundtrack downloaded", isWhole && imported!.ok && !imported!.missing?.length, JSON.stringify(imported).slice(0, 200));
  // Comparing the joined list with one bare path proves two things at once: the SVG was asked for
  // once, and without its key.
  const svg = shop.asked.filter((url) => url.includes("view-svg"));
  // Guides are given in inches and stored in canvas pixels: 750 px across 5 in is 150 px per inch,
  // so the guide at 1 in becomes 150 and the one at 2 in becomes 300. The dpi of 300 plays no part
  // in that.
  const kept = document?.width === 750 && document.print?.width === 5 && String(document.grid?.v) === "150" && String(document.grid?.h) === "300";
  check("a orvane export keeps its size, guides and origin; the SVG comes without its expired key",
    kept && JSON.stringify(stored?.manifest.origin).includes("6aa8a3007bd2c9c92e008d01") && svg.join() === "/design/view-svg/abc123", JSON.stringify({ grid: document?.grid, svg }));
  check("a JSON file that is not a orvane export is refused with the reason", !refused!.ok && refused!.error.includes("not a orvane export"), refused!.ok ? "imported" : refused!.error);

  // Exports through the app to a path fixed in advance, then reads the package back. When no file
  // was written contents is null, so the checks that use it fail instead of throwing.
  const packed = async (design: string) => {
    const file = join(folder, `${design}.wenu`);
    const report = await answering(app, { forcedExportPath: file }, () => scene(({ wenu }, design) => wenu.exportDesign(design), design));
    return { report, contents: existsSync(file) ? await readPackage(readFileSync(file)) : null };
  };
  const { report, contents } = await packed(id);
  // Looks at the font table and at the packed files, because a package could drop the entry and
  // still carry the font itself.
  const leftOut = contents && !contents.document.fonts?.[FONT] && ![...contents.assets.keys()].some((ref) => ref.startsWith("assets/fonts/"));
  // The last condition looks at the vault again: the font is left out of the package, while the
  // stored design must keep it.
  check("a .wenu export leaves orvane's fonts out, and says so",
    leftOut && contents.license?.fontRedistribution?.[FONT] === "forbidden" && report?.fontsOmittedNames?.length === 1 && app.vault.get(id)!.document.fonts?.[FONT],
    JSON.stringify({ omitted: report?.fontsOmittedNames, told: contents?.license?.fontRedistribution }));

  // This design has to be in the vault already and use at least one font. The length is checked as
  // well because every() is true for an empty list.
  const open = Object.keys(app.vault.get("wenu_seed_kivu")!.document.fonts!);
  const free = await packed("wenu_seed_kivu");
  const travelling = Object.keys(free.contents?.document.fonts ?? {});
  check("a Google font that arrived through orvane may still travel", open.length > 0 && open.every((family) => travelling.includes(family)), `${travelling.length} of ${open.length} font(s)`);

  const listed = () => app.vault.listFonts().some(({ family }) => family === FONT);
  const before = listed();
  // Comes after the export, which still needs the design. The font is looked up before and after,
  // so one that was never listed can't pass as removed.
  const removal = app.vault.remove(id);
  check("deleting a design removes the font that came only with it", before && removal.removed && !listed(), JSON.stringify(removal));
}

async function retried({ scene, check, app, win }: Run, folder: string): Promise<void> {
  const png: File = ["image/png", readFileSync(join(app.places.folder, "../fixtures/pattern.png"))];
  // The server's answer reads this variable at each request, so setting it to true later makes the
  // same address turn from a 404 into a picture while the shop keeps running.
  let late = false;
  const shop = await openShop((path) => (path === "/a.png" || (path === "/late.png" && late) ? png : null));
  const design = (name: string, elements: object[]) =>
    exportOf({ name, width: 800, height: 600, unit: "px", canvas_width: 800, canvas_height: 600, pages: [{ page_num: 1, background: "#ffffff", elements }] });
  const [retry, offline] = [join(folder, "retry.orvane.json"), join(folder, "offline.orvane.json")];
  writeFileSync(retry, design("Retry card", [picture("a", `${shop.base}/a.png`, 10), picture("b", `${shop.base}/late.png`, 300)]));
  writeFileSync(offline, design("Offline card", [picture("a", `${shop.base}/a.png`, 10)]));

  await win.reload();
  const designs = () => app.vault.list({ limit: 500 });
  // Counted before the first import, so that the incomplete design and its completion are measured
  // together.
  const before = designs().length;
  // The import is started from the library's own button, with the chosen file supplied through
  // forcedImportPaths.
  const issue = await answering(app, { forcedImportPaths: [retry] }, () => scene(async ({ until, find, tidy }) => {
    (await until(() => find("wenu-library .bar .import")))!.click();
    const told = await until(() => find("wenu-library .issue"));
    return { text: tidy(told?.textContent), retry: Boolean(told?.querySelector(".retry")) };
  }));
  check("an import with a missing picture says which, and offers Retry", issue.text.includes("Retry card") && issue.text.includes("late.png") && issue.text.includes("no longer on the server") && issue.retry, issue.text.slice(0, 160));
  // Must be set before Retry is clicked, or the second attempt would meet the same 404.
  late = true;
  const left = await scene(async ({ need, until, find, all, tidy }) => {
    need("wenu-library .issue .retry").click();
    const cards = () => all("wenu-library .name").filter((name) => tidy(name.textContent) === "Retry card").length;
    // Waits for both signs, the notice gone and a card with the name present, since either one
    // alone could be seen halfway through.
    await until(() => !find("wenu-library .issue") && cards() > 0);
    return { issues: all("wenu-library .issue").length, cards: cards() };
  });
  const stored = designs().find(({ name }) => name === "Retry card");
  const document = stored && app.vault.get(stored.id)?.document;
  const complete = document && remoteAssetUrls(document).length === 0 && document.pages[0]!.elements.length === 2;
  // The incomplete import already added one design, so completing it in place keeps the total at
  // before + 1. A copy would make it before + 2 and show a second card.
  check("Retry completes the same design in place, not a copy", left.issues === 0 && left.cards === 1 && designs().length === before + 1 && complete, JSON.stringify({ ...left, added: designs().length - before }));

  // Closing the shop is what plays the missing connection: the address in the offline file is one
  // that worked a moment ago, and nothing listens there any more.
  await shop.close();
  const [refused] = (await scene(({ wenu }, path) => wenu.importDesigns([path]), offline))!;
  const told = refused!.ok ? "imported" : refused!.error;
  check("no internet: refused with a plain reason, and Retry is offered", !refused!.ok && refused!.retryable && told.includes("no internet connection"), told);
  // Takes the completed card out of the vault again. The offline one was expected to be refused,
  // so it has nothing to remove.
  if (stored) app.vault.remove(stored.id);
}
