/** Undo, pictures and packages on their way out and back, covers, and the pages of a design. */
import { existsSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { addElements, coverFile, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

/**
 * Drives one open design through undo, export, import and page changes, acting in the page through
 * scenes and then comparing the results with the files and the vault on this side. The steps share
 * that design, a temporary folder and the forced export path, and their order matters: undoing
 * expects the object count that prepare left, and arrangingPages has to end on page 1 of 5, where
 * changingPage begins. The names are a constant tuple, so Run is typed from these exact strings.
 */
const checks = [
  "the inspector has a Duplicate button that duplicates",
  "undo removes the last change",
  "redo restores it",
  "keyboard undo/redo",
  "history buttons reflect state",
  "undo checks leave no residue",
  "a picture can be saved back to the computer",
  "the saved file is the library's own bytes, not a re-encode",
  "export a .wenu package",
  "re-import the package",
  "re-import shares every asset",
  "re-import replaces rather than duplicates",
  "imported designs get a cover",
  "a corrupt package fails cleanly",
  "add page",
  "duplicate page",
  "move page",
  "delete pages",
  "page navigation returns to the start",
  "another page shows its own elements",
  "changing page clears the selection",
  "undo does not reach across pages",
] as const;
type Run = FrameOf<typeof checks>;

export const pages: Group = {
  checks,
  // The residue check in undoing expects two objects above state.baseCount, so the additions
  // belong to the preparation.
  async prepare(frame) {
    await openExample(frame);
    await addElements(frame);
  },
  async run(frame: Run) {
    // mkdtempSync appends random characters, so a folder left by another run cannot collide with
    // this one.
    const folder = mkdtempSync(join(tmpdir(), "wenu-selftest-"));
    try {
      await undoing(frame);
      await savingAPicture(frame, folder);
      await travelling(frame, folder);
      await arrangingPages(frame);
      await changingPage(frame);
    } finally {
      // A step that throws between setting and clearing the path would leave it pointing into the
      // folder deleted on the next line, so it is cleared here too.
      frame.app.seams.forcedExportPath = null;
      rmSync(folder, { recursive: true, force: true });
    }
  },
};

/**
 * Works in two scenes that both put the page back as they found it, because the last check
 * compares the object count with the prepared one.
 */
async function undoing({ scene, check, state, ledger }: Run): Promise<void> {
  const copied = await scene(async ({ canvas, select, count, find, until, tidy }) => {
    await select(canvas().getObjects().at(-1)!);
    const before = count();
    // The button belongs to the inspector of the selected object, so it is waited for after the
    // selection; if it does not turn up, the check fails with that reason instead of a click on
    // nothing.
    const copy = await until(() => find("wenu-inspector .acts .copy"));
    if (!copy) return { why: "no Duplicate button", ok: false };
    copy.click();
    await until(() => count() > before, 300);
    const after = count();
    // Deletes the fresh copy through the inspector, so that six objects go to seven and back to
    // six before the undo scene starts counting.
    find("wenu-inspector .acts .danger")?.click();
    await until(() => count() === before, 300);
    const why = `${before} -> ${after} -> ${count()} object(s), tooltip "${copy.title}"`;
    return { ok: after === before + 1 && tidy(copy.textContent) === "Duplicate", why };
  });
  check("the inspector has a Duplicate button that duplicates", copied.ok, copied.why);

  const undone = await scene(async ({ buttons, headerButton, count, until, shortcut }) => {
    const start = count();
    const counts: number[] = [];
    // Waits for the expected count but records the real one, so a step without effect shows up as
    // a wrong number in the checks below.
    const step = async (act: () => void, expected: number) => {
      act();
      await until(() => count() === expected, 300);
      counts.push(count());
    };
    // With six objects at the start, the six steps should record 7, 6, 7, 6, 7, 6: add, undo,
    // redo, the undo shortcut, the redo shortcut and a last undo.
    await step(() => buttons("header .add").find(({ title }) => /ellipse/i.test(title))!.click(), start + 1);
    await step(() => headerButton("Undo")!.click(), start);
    await step(() => headerButton("Redo")!.click(), start + 1);
    await step(() => shortcut("KeyZ"), start);
    await step(() => shortcut("KeyZ", { shift: true }), start + 1);
    // Read while the ellipse is back on the page, when there is a change to undo; after the next
    // step that change is gone.
    const states = { undo: !headerButton("Undo")!.disabled, redo: !headerButton("Redo")!.disabled };
    await step(() => headerButton("Undo")!.click(), start);
    return { counts, states };
  });
  // The names follow the order of the step calls, so a step added or moved above has to be
  // mirrored here.
  const [added, back, again, byKey, againByKey, left] = undone.counts as [number, number, number, number, number, number];
  check("undo removes the last change", back === added - 1, `${added} -> ${back} object(s)`);
  check("redo restores it", again === added, `${back} -> ${again} object(s)`);
  check("keyboard undo/redo", byKey === again - 1 && againByKey === again, `${again}->${byKey}, then ->${againByKey}`);
  check("history buttons reflect state", undone.states.undo, `undo ${able(undone.states.undo)}, redo ${able(undone.states.redo)}`);
  // For a base count of 10 this expects 12, the two extra being the elements added in prepare.
  const expected = state.baseCount + 2;
  check("undo checks leave no residue", left === expected,
    left === expected ? `back to ${left} object(s)` : `expected ${expected}, found ${left}. What moved the count: ${ledger.movedSince(expected)}`);
  // Cleared after the check, because the failure message above still reads the recorded movements.
  ledger.clear();
}

const able = (on: boolean) => (on ? "enabled" : "disabled");

async function savingAPicture({ scene, check, app }: Run, folder: string): Promise<void> {
  const picture = await scene(async ({ wenu }) => (await wenu.listPictures())[0] ?? null);
  // With an empty library there is nothing to write or compare, so the function ends on a failed
  // check that says so.
  if (!picture) return void check("a picture can be saved back to the computer", false, "no pictures in the library to try");
  const target = join(folder, `picture.${picture.ext}`);
  // The path is set just before the save and cleared straight after it, so it applies to this one
  // export.
  app.seams.forcedExportPath = target;
  const answer = await scene(({ wenu }, { hash, ext, name }) => wenu.savePicture(hash, ext, name ?? ""), picture);
  app.seams.forcedExportPath = null;
  const written = existsSync(target) ? readFileSync(target) : null;
  const sizes = JSON.stringify({ wrote: written?.length ?? 0, expected: picture.bytes });
  check("a picture can be saved back to the computer", answer && written?.length === picture.bytes, sizes);
  // Equal length does not prove equal content, so the bytes are compared with the vault's own
  // file. When nothing was written this is undefined, which counts as a failure.
  const identical = written?.equals(readFileSync(join(app.places.VAULT_DIR, app.vault.assetPath(picture.hash, picture.ext))));
  const comparison = identical ? "identical" : "differs from the vault copy";
  check("the saved file is the library's own bytes, not a re-encode", identical, written ? comparison : "nothing written");
}

/**
 * Exports the open design, imports it over itself and then tries a damaged file. Since the design
 * is still in the vault, a correct import adds neither a design nor an asset.
 */
async function travelling(frame: Run, folder: string): Promise<void> {
  const { scene, check, app, state } = frame;
  const file = join(folder, "roundtrip.wenu");
  app.seams.forcedExportPath = file;
  const exported = await scene(({ wenu }, id) => wenu.exportDesign(id), state.designId);
  app.seams.forcedExportPath = null;
  // Rounds to whole kilobytes, so a file below 512 bytes becomes 0 and fails the check just like a
  // missing one.
  const size = existsSync(file) ? Math.round(statSync(file).size / 1024) : 0;
  check("export a .wenu package", exported && size > 0, `${size}KB, ${exported?.fontWarnings?.length ?? 0} font warning(s)`);

  const count = () => app.vault.list({ limit: 100 }).length;
  const before = count();
  const importing = (path: string) => scene(async ({ wenu }, from) => (await wenu.importDesigns([from]))?.[0] ?? null, path);
  // Gives the error text of a refused import, and an empty text for a missing result or one
  // without an error.
  const refusal = (result: Awaited<ReturnType<typeof importing>>) => String(result && "error" in result ? result.error : "");
  // The cover has to go before the import; otherwise the old file could satisfy the cover check
  // below. Without the force option rmSync throws if the file is not there.
  rmSync(coverFile(frame));
  const result = await importing(file);
  const imported = result?.ok ? result : null;
  const told = imported ? `"${imported.name}" · ${imported.assetsAdded} new, ${imported.assetsShared} shared` : refusal(result);
  check("re-import the package", imported, told);
  // After a failed import the value is undefined rather than 0, so this check fails along with the
  // one above.
  check("re-import shares every asset", imported?.assetsAdded === 0, "nothing was stored twice");
  check("re-import replaces rather than duplicates", count() === before, `still ${count()} design(s) — same id, so it updates in place`);

  const damaged = join(folder, "damaged.wenu");
  writeFileSync(damaged, "this is not a zip");
  const refused = await importing(damaged);
  const covers = await scene(async ({ wenu }) => {
    // Resolves to false on a loading error instead of rejecting, so one broken cover does not
    // abort Promise.all and the rest are still counted.
    const loads = (address: string | null) => new Promise<boolean>((done) => {
      const picture = new Image();
      picture.onload = () => done(true);
      picture.onerror = () => done(false);
      picture.src = address ?? "";
    });
    return Promise.all((await wenu.listDesigns("")).map(({ cover }) => loads(cover)));
  });
  // The length is tested first because every() is true for an empty list.
  check("imported designs get a cover", covers.length > 0 && covers.every(Boolean), `${covers.filter(Boolean).length}/${covers.length} have previews`);
  // A clean refusal is a result whose ok is false; a null result fails here.
  check("a corrupt package fails cleanly", refused && !refused.ok, refusal(refused).slice(0, 60));
}

/**
 * Starts on page 1 of 5. Adding leads to 2 / 6, duplicating to 3 / 7, moving earlier to 2 / 7, and
 * two deletions bring the total back to 5.
 */
async function arrangingPages({ scene, check }: Run): Promise<void> {
  const labels = await scene(async ({ clickInPageBar, pageLabel, count }) => {
    const shows = (part: string) => () => pageLabel().includes(part);
    // Waits for the empty canvas as well as the label, because the object count is read right
    // afterwards.
    await clickInPageBar("Add a blank page", 300, () => pageLabel().includes("2 / 6") && count() === 0);
    const added = pageLabel();
    const objects = count();
    await clickInPageBar("Duplicate this page", 300, shows("3 / 7"));
    const duplicated = pageLabel();
    await clickInPageBar("Move page earlier", 300, shows("2 / 7"));
    const moved = pageLabel();
    // The deletions wait for the total alone, which leaves open which page is shown after each of
    // them.
    await clickInPageBar("Delete this page", 300, shows("/ 6"));
    await clickInPageBar("Delete this page", 300, shows("/ 5"));
    return { added, objects, duplicated, moved, deleted: pageLabel() };
  });
  const at = (label: string) => /\d+ \/ \d+/.exec(label)?.[0] ?? "? / ?";
  check("add page", labels.added.includes("2 / 6") && labels.objects === 0, `-> ${at(labels.added)}, new page is blank`);
  check("duplicate page", labels.duplicated.includes("3 / 7"), `-> ${at(labels.duplicated)}`);
  check("move page", labels.moved.includes("2 / 7"), `-> ${at(labels.moved)}`);
  check("delete pages", labels.deleted.includes("/ 5"), `-> ${at(labels.deleted)} (back to the original count)`);

  const first = await scene(async ({ buttons, pageLabel, until, count }) => {
    const previous = () => buttons(".pagebar").find(({ title }) => title === "Previous page")!;
    // Five pages need at most four clicks. The limit of six ends the loop even if the button is
    // never disabled.
    for (let i = 0; i < 6 && !previous().disabled; i += 1) {
      const before = pageLabel();
      previous().click();
      await until(() => pageLabel() !== before, 300);
    }
    // The next scene takes its starting count from this page, so its elements have to be on the
    // canvas first.
    await until(() => count() > 0, 300);
    return pageLabel();
  });
  check("page navigation returns to the start", first.includes("1 / 5"), at(first));
}

async function changingPage({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ canvas, select, count, find, until, wait, headerButton, clickInPageBar, shortcut, pageLabel, idOf }) => {
    const start = count();
    // A copy made and deleted again: two steps to undo on a page as it was.
    await select(canvas().getObjects().at(-1)!);
    (await until(() => find("wenu-inspector .acts .copy")))!.click();
    await until(() => count() === start + 1, 300);
    find("wenu-inspector .acts .danger")!.click();
    await until(() => count() === start, 300);
    // The joined ids identify a page's content, so two pages with the same number of objects still
    // differ.
    const ids = () => canvas().getObjects().map(idOf).join();
    // Selects an object again after the deletion, so that there is a selection for the page change
    // to clear.
    await select(canvas().getObjects()[0]!);
    const selected = () => Boolean(find("wenu-inspector .panel"));
    await until(selected);
    const one = { count: start, ids: ids(), undo: !headerButton("Undo")!.disabled, selected: selected() };
    await clickInPageBar("Next page", 300, () => pageLabel().includes("2 / 5"));
    // Page 3 is measured next, so this waits for its elements too; page 2 is passed through on its
    // label alone.
    await clickInPageBar("Next page", 300, () => pageLabel().includes("3 / 5") && count() > 0);
    const three = { count: count(), ids: ids(), undo: !headerButton("Undo")!.disabled, selected: selected() };
    shortcut("KeyZ");
    // The expected result is that nothing happens, which offers no condition to wait for, so the
    // shortcut gets a fixed time to do damage.
    await wait(1000);
    const afterKey = count();
    await clickInPageBar("Previous page", 300, () => pageLabel().includes("2 / 5"));
    await clickInPageBar("Previous page", 300, () => pageLabel().includes("1 / 5") && count() === start);
    return { one, three, afterKey, back: count() };
  });
  const { one, three, afterKey, back } = seen;
  check("another page shows its own elements", three.count > 0 && three.ids !== one.ids, `page 1: ${one.count} objects; page 3: ${three.count}`);
  check("changing page clears the selection", one.selected && !three.selected);
  const steps = `undo on page 1 ${one.undo ? "available" : "unavailable"}, on page 3 ${three.undo ? "AVAILABLE" : "empty"}`;
  // The history has to exist on page 1 and be empty on page 3, and the shortcut pressed on page 3
  // must change the count of neither page.
  const isApart = one.undo && !three.undo && afterKey === three.count && back === one.count;
  check("undo does not reach across pages", isApart, `${steps}; the shortcut left page 3 at ${afterKey} object(s)`);
}
