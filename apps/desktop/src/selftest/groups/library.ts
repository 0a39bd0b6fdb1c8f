/** From the sign-in through the library to an open design. */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";
import { signIn } from "../../page-driver/steps";

const checks = [
  "starts signed out",
  "signs in and reveals the library",
  "session survives a reload",
  "library renders",
  "FTS search",
  "rename a design",
  "duplicate a design",
  "tags are normalised",
  "a tag finds its design",
  "assets list with usage",
  "duplicate shares assets",
  "library restored after management",
  "design opens and draws",
  "editor chrome",
  "every header control receives clicks (not window-drag)",
  "the export panel closes when the pointer goes down outside it",
  "panning with space keeps the selection, and Quick Export still has it",
  "Quick Export offers only the formats that work, and says the size",
  "the file is named after the element, without doubling its extension",
  "and writes that element at twice the size when 2x is chosen",
] as const;
type Run = FrameOf<typeof checks>;

export const library: Group = {
  checks,
  async run(frame: Run) {
    await signingIn(frame);
    await listing(frame);
    await managing(frame);
    await openingADesign(frame);
    await headerClicks(frame);
    await exportPanel(frame);
    await panning(frame);
    await quickExport(frame);
    await frame.capture("app-editor.png");
  },
};

async function signingIn({ scene, check, win }: Run): Promise<void> {
  const start = await scene(async ({ until, find }) => {
    await until(() => find("wenu-sign-in, wenu-library"), 2000);
    localStorage.removeItem("wenu.inspector.collapsed");
    return { signIn: Boolean(find("wenu-sign-in")), library: Boolean(find("wenu-library")) };
  });
  check("starts signed out", start.signIn && !start.library, "sign-in shown, library not reachable");

  await scene(signIn, "Selftest User");
  const signedIn = await scene(async ({ find, tidy, wenu }) => ({
    library: Boolean(find("wenu-library")),
    who: tidy(find("header .who")?.textContent),
    provider: (await wenu.currentSession())?.provider,
  }));
  check("signs in and reveals the library", signedIn.library && signedIn.who.includes("Selftest User"), signedIn.provider);

  await win.reload();
  const back = await scene(async ({ until, find, tidy }) => {
    await until(() => find("wenu-sign-in, wenu-library, wenu-assets"), 2200);
    return { inside: Boolean(find("wenu-library, wenu-assets")) && !find("wenu-sign-in"), who: tidy(find("header .who")?.textContent) || null };
  });
  check("session survives a reload", back.inside, `still signed in as ${back.who}`);
}

async function openingADesign(frame: Run): Promise<void> {
  const { check } = frame;
  const opened = await openExample(frame);
  check("design opens and draws", opened.objects > 0 && !opened.error, `"${opened.name}" -> ${opened.objects} objects`);
  const isComplete = opened.header.includes("Library") && /\d+ \/ \d+.*\d+%/.test(opened.pageBar);
  check("editor chrome", isComplete, `${opened.header.slice(0, 50)} | ${opened.pageBar}`);
}

async function listing({ scene, check, capture }: Run): Promise<void> {
  const shown = await scene(async ({ all, find, until, tidy }) => {
    await until(() => all("wenu-library .grid li").length > 0, 500);
    const [cards, covers] = [all("wenu-library .grid li").length, all("wenu-library .grid img").length];
    return { cards, covers, note: tidy(find("wenu-library .note")?.textContent) };
  });
  check("library renders", shown.cards > 0, `${shown.cards} card(s), ${shown.covers} cover(s)${shown.note && `, note: ${shown.note}`}`);

  const found = await scene(async ({ wenu }) => (await wenu.listDesigns("graduation")).map(({ name }) => name));
  check("FTS search", found.length > 0, `"graduation" -> ${found.join(", ")}`);
  await capture("app-library.png");
}

async function managing({ scene, check, app, win, capture }: Run): Promise<void> {
  const managed = await scene(async ({ wenu }) => {
    const count = async () => (await wenu.listDesigns("")).length;
    const before = await count();
    const [target] = await wenu.listDesigns("");
    await wenu.renameDesign(target!.id, "Renamed By Selftest");
    const renamed = (await wenu.listDesigns("")).find(({ id }) => id === target!.id)?.name;
    const found = (await wenu.listDesigns("Renamed")).length;
    await wenu.renameDesign(target!.id, target!.name);
    const { id: copy } = await wenu.duplicateDesign(target!.id);
    const after = await count();
    const tags = JSON.stringify(await wenu.designTags(copy, ["Selftest", "selftest", " demo "]));
    const tagged = (await wenu.listDesigns("selftest")).some(({ id }) => id === copy);
    return { before, renamed, found, id: target!.id, copy, after, tags, tagged };
  });
  check("rename a design", managed.renamed === "Renamed By Selftest" && managed.found >= 1, "renamed and re-indexed for search");
  check("duplicate a design", managed.after === managed.before + 1, `${managed.before} -> ${managed.after} designs`);
  check("tags are normalised", managed.tags === '["selftest","demo"]', managed.tags);
  check("a tag finds its design", managed.tagged, "searched for “selftest”");

  const files = await scene(async ({ wenu }) => {
    const assets = await wenu.listAssets(false);
    return {
      total: assets.length,
      withUrl: assets.filter(({ url }) => url).length,
      unused: (await wenu.listAssets(true)).length,
    };
  });
  const usage = `${files.total} asset(s), ${files.withUrl} previewable, ${files.unused} unused`;
  check("assets list with usage", files.total > 0 && files.withUrl > 0, usage);
  // The library's own designs share some, too.
  const [own, shared] = [managed.id, managed.copy].map((design) => app.vault.listAssets().filter(({ hash }) => app.vault.designsUsing(hash).some(({ id }) => id === design)).length);
  check("duplicate shares assets", own! > 0 && shared === own, `the copy uses ${shared} of ${own} asset(s)`);

  app.vault.remove(managed.copy);
  const left = await scene(async ({ wenu }) => (await wenu.listDesigns("")).length);
  check("library restored after management", left === managed.before, `${left} design(s)`);

  await scene(async ({ buttons, find, until }) => {
    buttons("header .nav").find((button) => button.textContent?.includes("Assets"))?.click();
    await until(() => find("wenu-assets"), 1200);
  });
  await capture("app-assets.png");
  await win.reload();
}

async function headerClicks({ scene, check }: Run): Promise<void> {
  const { controls, dead, open, drags } = await scene(async ({ need, all, find, wait }) => {
    const menu = need("wenu-export-menu button.primary");
    menu.click();
    await wait(250);
    const region = (element: Element) => {
      for (let at: Element | null = element; at && at !== document.documentElement; at = at.parentElement) {
        const value = getComputedStyle(at).getPropertyValue("-webkit-app-region");
        if (value && value !== "none") return value;
      }
      return "none";
    };
    const found = [...new Set(all("header button, header input, header select, header [role=dialog] button"))];
    const isOpen = Boolean(find("wenu-export-menu [role=dialog]"));
    menu.click();
    return {
      controls: found.length,
      dead: found.filter((control) => region(control) === "drag").map((control) => (control.textContent || control.title || control.tagName).trim().slice(0, 20)),
      open: isOpen,
      // Were the header no handle itself, there would be nothing to look for.
      drags: region(need("header")) === "drag",
    };
  });
  check(
    "every header control receives clicks (not window-drag)",
    controls > 5 && dead.length === 0 && open && drags,
    dead.length > 0 ? `dead: ${dead.join(", ")}` : `${controls} controls, export menu included`,
  );
}

async function exportPanel({ scene, check }: Run): Promise<void> {
  const closing = await scene(async ({ need, find, wait }) => {
    const menu = need("wenu-export-menu button.primary");
    const panel = () => find("wenu-export-menu [role=dialog]");
    const press = async (element: Element) => {
      element.dispatchEvent(new PointerEvent("pointerdown", { pointerId: 21, bubbles: true, cancelable: true }));
      await wait(250);
    };
    const closedBy = async (selector: string) => {
      if (!panel()) menu.click();
      await wait(300);
      const opened = Boolean(panel());
      await press(need(selector));
      return opened && !panel();
    };
    menu.click();
    await wait(300);
    const opened = panel();
    if (opened) await press(opened);
    const inside = Boolean(opened && panel());
    return { inside, board: await closedBy("wenu-canvas .stage"), sidebar: await closedBy("wenu-sidebar"), inspector: await closedBy("wenu-inspector") };
  });
  check("the export panel closes when the pointer goes down outside it", Object.values(closing).every(Boolean), JSON.stringify(closing));
}

async function panning({ scene, check }: Run): Promise<void> {
  const pan = await scene(async ({ canvas, select, need, wait, until, find, tidy }) => {
    const picture = canvas().getObjects().find(({ type }) => type === "image");
    if (!picture) return { picture: false };
    await select(picture);
    const place = () => `${picture.left.toFixed(2)} ${picture.top.toFixed(2)}`;
    const [before, stage] = [place(), need("wenu-canvas .stage")];
    const key = (type: string) => document.dispatchEvent(new KeyboardEvent(type, { code: "Space", key: " ", bubbles: true, cancelable: true }));
    const box = stage.getBoundingClientRect();
    const pointer = async (type: string, dx: number, dy: number) => {
      const at = { clientX: box.left + box.width / 2 + dx, clientY: box.top + box.height / 2 + dy };
      stage.dispatchEvent(new PointerEvent(type, { ...at, pointerId: 31, button: 0, buttons: type === "pointerup" ? 0 : 1, bubbles: true, cancelable: true }));
      await wait(100);
    };
    key("keydown");
    const hand = Boolean(await until(() => stage.classList.contains("hand"), 150));
    await pointer("pointerdown", 0, 0);
    await pointer("pointermove", -40, -30);
    const holdsBoard = stage.classList.contains("grabbing");
    await pointer("pointerup", -40, -30);
    key("keyup");
    const handOff = Boolean(await until(() => !stage.classList.contains("hand"), 250));
    const keptSelection = canvas().getActiveObject() === picture;
    find("header .quick-export")?.click();
    const exportOffered = Boolean(await until(() => find("wenu-quick-export")));
    const named = tidy(find("wenu-quick-export .what")?.textContent) !== "";
    find("wenu-quick-export .acts button")?.click();
    const cancelled = Boolean(await until(() => !find("wenu-quick-export"))) && canvas().getActiveObject() === picture;
    return { hand, holdsBoard, handOff, keptSelection, artworkStayedPut: place() === before, exportOffered, named, cancelled };
  });
  check("panning with space keeps the selection, and Quick Export still has it", Object.values(pan).every(Boolean), JSON.stringify(pan));
}

async function quickExport({ scene, check, app }: Run): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), "wenu-quick-"));
  const before = app.seams.forcedExportDir;
  app.seams.forcedExportDir = folder;
  try {
    const said = await scene(async ({ canvas, select, need, all, find, until, tidy }) => {
      const element = canvas().getObjects().find(({ type }) => type === "image") ?? canvas().item(0);
      await select(element);
      need("header .quick-export").click();
      await until(() => find("wenu-quick-export"));
      const size = () => tidy(need("wenu-quick-export .size").textContent);
      const formats = all("wenu-quick-export [data-format]").map((button) => button.dataset["format"]);
      const once = size();
      need('wenu-quick-export [data-scale="2"]').click();
      await until(() => size() !== once);
      const twice = size();
      const { width, height } = element.getBoundingRect();
      need("wenu-quick-export .go").click();
      const closed = await until(() => !find("wenu-quick-export"));
      return { formats, once, twice, closed, width: Math.max(1, Math.round(width)), height: Math.max(1, Math.round(height)) };
    });
    const { formats, once, twice, closed, width, height } = said;
    check("Quick Export offers only the formats that work, and says the size",
      formats.join() === "png,jpg" && /\d × \d+ px/.test(once) && twice.includes("→"), `${formats.join(", ")} · 1x "${once}" · 2x "${twice}"`);
    const files = readdirSync(folder);
    const [file] = files;
    check("the file is named after the element, without doubling its extension", files.length === 1 && /\.png$/.test(file!) && !/\.png\.png$/i.test(file!), `wrote ${files.join(", ") || "nothing"}`);
    const header = file ? readFileSync(join(folder, file)) : Buffer.alloc(24);
    const written = [header.readUInt32BE(16), header.readUInt32BE(20)] as const;
    const fits = Math.abs(written[0] - 2 * width) <= 2 && Math.abs(written[1] - 2 * height) <= 2;
    check("and writes that element at twice the size when 2x is chosen", closed && fits, `${written.join("×")} from a ${width}×${height} element`);
  } finally {
    app.seams.forcedExportDir = before;
    rmSync(folder, { recursive: true, force: true });
  }
}
