/** The keyboard, and where it stays out of the way. */
import { addElements, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

/**
 * `as const` gives FrameOf the literal texts, and the check calls below repeat them, so the two
 * have to be changed together.
 */
const checks = [
  "shortcuts: duplicate and undo",
  "shortcuts: select all and Esc",
  "shortcuts: arrows move 1 and 10 px, one undo step",
  "shortcuts: bring to front / send to back",
  "shortcuts: group, ungroup, align left",
  "shortcuts: hide, zoom 100% and fit",
  "shortcuts leave fields, dialogs and text editing alone",
  "T makes a text box when nothing is selected, and only then",
  "keyboard shortcuts help lists them",
] as const;
type Run = FrameOf<typeof checks>;

export const shortcuts: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await addElements(frame);
  },
  async run(frame: Run) {
    await arranging(frame);
    await guarded(frame);
  },
};

async function arranging({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ select, objects, texts, count, canvas, wait, until, shortcut, pressKey, pageText, undo, undoTo }) => {
    await select();
    const start = pageText();
    const total = count();
    // The last object in the list is the topmost one, which the stacking steps below rely on.
    const rect = objects().at(-1)!;
    // Does the action, then polls until the expected state is reached. A state that doesn't come
    // in time gives false rather than an error, so the remaining shortcuts are still tried.
    const press = async (act: () => void, settled: () => unknown = () => true) => {
      act();
      return Boolean(await until(settled, 200));
    };
    const active = () => canvas().getActiveObject();
    await select(rect);
    const duplicate = await press(() => shortcut("KeyD"), () => count() === total + 1);
    // Undoes by pressing the shortcut itself, so the comparison with the starting page tests KeyZ
    // along with the duplicate.
    await undo(() => shortcut("KeyZ"));
    const duplicateUndone = pageText() === start;
    // Hidden, locked, unselectable and non-evented objects must stay out of Select all, so they
    // are left out of the expected number too.
    const all = await press(() => shortcut("KeyA"), () => canvas().getActiveObjects().length === objects().filter((object) => object.visible && !object.locked && object.selectable && object.evented).length);
    const escape = await press(() => pressKey("Escape"), () => !active());

    // Looked up by id at each use, so the steps don't depend on the same object surviving an undo.
    const subject = () => objects().find(({ id }) => id === rect.id)!;
    await select(subject());
    const [left, top] = [subject().left, subject().top];
    // One plain step right and one with Shift down should give 1 and 10. The two presses follow
    // each other without a pause because together they must form one undo step, which the single
    // undo below tests.
    pressKey("ArrowRight");
    pressKey("ArrowDown", { shiftKey: true });
    await wait(700);
    const nudge = [subject().left - left, subject().top - top].map(Math.round);
    await undo(() => shortcut("KeyZ"));
    const oneStep = pageText() === start;

    await select(subject());
    // Sending to the back goes first: the subject starts as the topmost object, so bringing it to
    // the front straight away would pass without doing anything.
    const toBack = await press(() => shortcut("BracketLeft", { shift: true }), () => objects()[0] === subject());
    const toFront = await press(() => shortcut("BracketRight", { shift: true }), () => objects().at(-1) === subject());
    await undoTo(start);

    await select(...texts().slice(0, 2));
    // Grouping turns two objects into one, so the count drops to total - 1. Ungrouping brings it
    // back to total and must leave the two selected.
    const group = await press(() => shortcut("KeyG"), () => active()?.type === "group" && count() === total - 1);
    const ungroup = await press(() => shortcut("KeyG", { shift: true }), () => active()?.type === "activeSelection" && count() === total);
    // Taken while ungrouping still has both texts selected, as their left edges are compared after
    // the alignment.
    const members = canvas().getActiveObjects();
    pressKey("KeyA", { altKey: true });
    await wait(300);
    const lefts = members.map((object) => Math.round(object.getBoundingRect().left));
    await undoTo(start);

    await select(subject());
    const hide = await press(() => shortcut("KeyH", { shift: true }), () => !subject().visible);
    await undoTo(start);
    // 100% comes first so that the fit has something to change: the zoom must be exactly 1, then
    // drop below 1, which needs a page larger than its view.
    const zoom100 = await press(() => shortcut("Digit1"), () => canvas().getZoom() === 1);
    const zoomFit = await press(() => shortcut("Digit0"), () => canvas().getZoom() < 1);
    return { duplicate, duplicateUndone, all, escape, nudge, oneStep, toBack, toFront, group, ungroup, align: lefts[0] === lefts[1], hide, zoom100, zoomFit };
  });
  check("shortcuts: duplicate and undo", seen.duplicate && seen.duplicateUndone, JSON.stringify({ added: seen.duplicate, undone: seen.duplicateUndone }));
  check("shortcuts: select all and Esc", seen.all && seen.escape);
  check("shortcuts: arrows move 1 and 10 px, one undo step", seen.nudge.join() === "1,10" && seen.oneStep, JSON.stringify(seen.nudge));
  check("shortcuts: bring to front / send to back", seen.toBack && seen.toFront);
  check("shortcuts: group, ungroup, align left", seen.group && seen.ungroup && seen.align, JSON.stringify({ group: seen.group, ungroup: seen.ungroup, align: seen.align }));
  check("shortcuts: hide, zoom 100% and fit", seen.hide && seen.zoom100 && seen.zoomFit, JSON.stringify({ hide: seen.hide, zoom100: seen.zoom100, zoomFit: seen.zoomFit }));
}

async function guarded({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ select, objects, texts, count, canvas, need, find, all, wait, until, shortcut, pressKey, undo }) => {
    const before = count();
    const rect = objects().at(-1)!;
    // Checks the object as well as the number, since deleting one and adding another would leave
    // the count the same.
    const isThere = () => count() === before && objects().includes(rect);
    await select(rect);
    const input = need("wenu-inspector input[type=number]");
    input.focus();
    // Sent to the focused field while the rectangle is still selected, so a shortcut that ignored
    // the focus would delete it.
    pressKey("Backspace", {}, input);
    await wait(300);
    const field = isThere();
    input.blur();

    need("header .add-qr").click();
    await until(() => find("wenu-qr-dialog [role=dialog]"), 300);
    // Selected again with the dialog open, so that Backspace has something to delete and the
    // dialog is what must hold it back.
    await select(rect);
    pressKey("Backspace");
    await wait(300);
    const dialog = isThere();
    need("wenu-qr-dialog .scrim").click();
    await until(() => !find("wenu-qr-dialog"), 300);

    const text = texts()[0]!;
    // Sends a key to the textarea that Fabric types through and tells whether the text is still
    // selected and being edited afterwards. Backspace must neither delete the box nor end the
    // editing.
    const edit = async (code: string, held = {}) => {
      await select(text);
      text.enterEditing();
      pressKey(code, held, text.hiddenTextarea!);
      await wait(400);
      return canvas().getActiveObject() === text && text.isEditing;
    };
    const editing = await edit("Backspace");
    // If the key ended the editing this is null, which is not the 0 the check wants, so a lost
    // edit can't pass as "nothing added".
    const whileTyping = (await edit("KeyT")) ? count() - before : null;
    pressKey("Escape", {}, text.hiddenTextarea!);
    const escape = Boolean(await until(() => !text.isEditing, 200));

    await select(rect);
    pressKey("KeyT");
    // A fixed wait, because the expected result is that no text box appears.
    await wait(700);
    const withSelection = count() - before;
    await select();
    pressKey("KeyT");
    await until(() => count() > before, 300);
    // Joins the number added and the type of the topmost object, so "1 textbox" covers both in one
    // comparison.
    const made = [count() - before, objects().at(-1)!.type].join(" ");
    await undo(() => shortcut("KeyZ"));

    pressKey("Slash", { shiftKey: true });
    await until(() => find("wenu-shortcuts-help .row"), 300);
    const help = all("wenu-shortcuts-help .row").length;
    find("wenu-shortcuts-help .scrim")?.click();
    await until(() => !find("wenu-shortcuts-help"), 200);
    return { guards: { field, dialog, text: editing, escape }, bare: { made, withSelection, whileTyping }, help };
  });
  check("shortcuts leave fields, dialogs and text editing alone", Object.values(seen.guards).every(Boolean), JSON.stringify(seen.guards));
  const { made, withSelection, whileTyping } = seen.bare;
  check("T makes a text box when nothing is selected, and only then", made === "1 textbox" && withSelection === 0 && whileTyping === 0, JSON.stringify(seen.bare));
  // More than 25 rows are wanted, so a help window that opens empty or half filled fails.
  check("keyboard shortcuts help lists them", seen.help > 25, `${seen.help} row(s)`);
}
