/** The library's screen, its search and what can be done with designs and stored files. */
import type { Frame } from "../frame";

export async function libraryChecks(frame: Frame): Promise<void> {
  await listing(frame);
  await managing(frame);
}

async function listing({ scene, check, capture }: Frame): Promise<void> {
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

async function managing({ scene, check, app, win, capture }: Frame): Promise<void> {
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
    return { before, renamed, found, copy, after, tags, tagged };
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
      shared: assets.find(({ usedBy }) => usedBy > 1)?.usedBy ?? 0,
    };
  });
  const usage = `${files.total} asset(s), ${files.withUrl} previewable, ${files.unused} unused`;
  check("assets list with usage", files.total > 0 && files.withUrl > 0, usage);
  check("duplicate shares assets", files.shared >= 2, files.shared ? `one asset used by ${files.shared} designs` : "none shared");

  app.vault.remove(managed.copy);
  const left = await scene(async ({ wenu }) => (await wenu.listDesigns("")).length);
  check("library restored after management", left === managed.before, `${left} design(s)`);

  await scene(async ({ buttons, find, until }) => {
    buttons("header .nav").find((button) => button.textContent?.includes("Assets"))?.click();
    await until(() => find("wenu-assets"), 1200, 3000);
  });
  await capture("app-assets.png");
  await win.reload();
}
