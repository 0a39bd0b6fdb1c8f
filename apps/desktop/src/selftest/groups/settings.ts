/** The person's own keys, features and theme, and boxes to type a value in. */
import { addElements, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

/**
 * `as const` keeps these texts as literal types for FrameOf, and the check calls further down
 * repeat them word for word. Rewording one here means rewording it there too.
 */
const checks = [
  "every slider has a value box that can be typed in",
  "a value out of range is brought back, nonsense is ignored",
  "Settings hides a feature, remembers it, and keeps the design untouched",
  "Settings rebinds a shortcut, which then works on the canvas",
  "a shortcut already in use is refused, and Reset all puts them back",
  "the light theme leaves no dark panel behind",
] as const;
type Run = FrameOf<typeof checks>;

export const settings: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await addElements(frame);
  },
  // The parts share one open design and run one at a time, so what one leaves behind is what the
  // next one meets.
  async run(frame: Run) {
    await valueBoxes(frame);
    await ownChoices(frame);
    await lightTheme(frame);
  },
};

async function valueBoxes({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ select, texts, all, need, enter, wait, set, pageText, undoTo }) => {
    await select();
    // Taken after the selection is cleared and before anything changes, so that undoTo has an
    // untouched page to return to.
    const start = pageText();
    const text = texts()[0]!;
    await select(text);
    // Both effects are switched on before counting, so that sliders belonging to them are counted
    // as well.
    for (const effect of ["stroke", "shadow"]) need(`wenu-effects .fx-${effect}`).click();
    await wait(300);
    const sliders = all("wenu-inspector wenu-slider");
    // A range input outside wenu-slider would have no value box and would be missed by the slider
    // count, so these are counted apart and must come to zero.
    const bare = all("wenu-inspector input[type=range]").filter((range) => !range.closest("wenu-slider")).length;
    // The slider and its box are looked up again at each use, so a panel that redraws between
    // steps can't leave the test holding a detached element.
    const range = () => need<HTMLInputElement>("wenu-inspector input.opacity");
    const box = () => range().closest("wenu-slider")!.querySelector<HTMLInputElement>(".value")!;
    // Types into the box, then reads the result from the text itself rather than from the panel.
    // Rounding matters because 0.29 * 100 gives 28.999999999999996.
    const type = async (value: string) => {
      enter(box(), value, "change");
      await wait(300);
      return Math.round(text.opacity * 100);
    };
    const typed = await type("40");
    const followed = Math.round(Number(range().value) * 100);
    const clamped = await type("900");
    // Follows the 900 on purpose: that was brought back to 100, so ignored nonsense must leave 100
    // standing. Placed after the 40, the expected answer would be 40.
    const nonsense = await type("abc");
    // The other direction: the slider moves to 0.7 and the box has to follow with "70".
    await set("input.opacity", "0.7");
    const dragged = box().value;
    await undoTo(start);
    return { sliders: sliders.length, boxes: sliders.filter((slider) => slider.querySelector("input.value")).length, bare, typed, followed, clamped, nonsense, dragged };
  });
  // With no sliders at all, boxes would equal sliders as 0 and 0, so more than three are demanded
  // first.
  const whole = seen.sliders > 3 && seen.boxes === seen.sliders && seen.bare === 0;
  check("every slider has a value box that can be typed in", whole && seen.typed === 40 && seen.followed === 40 && seen.dragged === "70", JSON.stringify(seen));
  check("a value out of range is brought back, nonsense is ignored", seen.clamped === 100 && seen.nonsense === 100, `900% → ${seen.clamped}%, "abc" → ${seen.nonsense}%`);
}

async function ownChoices({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ select, texts, need, find, until, wait, shortcut, pressKey, count, undo, objects, tidy }) => {
    // An unset key is read as an empty object, which leaves hidden and shortcuts undefined instead
    // of making the lookups fail.
    const stored = () => JSON.parse(localStorage.getItem("wenu.prefs") ?? "{}") as { hidden?: string[]; shortcuts?: Record<string, string> };
    const text = texts()[0]!;
    // A value that belongs to the design, set before the feature is hidden and compared at the
    // end: hiding the controls must not reset what they control.
    text.set({ opacity: 0.5 });
    await select(text);
    const open = async () => {
      need("header .settings-open").click();
      await until(() => find("wenu-settings-dialog .tabs"), 300);
    };
    const close = async () => {
      need("wenu-settings-dialog .scrim").click();
      await until(() => !find("wenu-settings-dialog"), 300);
    };
    const section = () => find("wenu-inspector [data-section=blend]");
    // Without this, a section that was missing from the start would count as successfully hidden.
    const before = Boolean(section());
    await open();
    const feature = () => need("wenu-settings-dialog [data-feature=blend]");
    feature().click();
    const hidden = before && Boolean(await until(() => !section(), 200));
    // Read between the two clicks on the same toggle, because the second click brings the feature
    // back.
    const remembered = stored().hidden?.includes("blend");
    feature().click();
    const back = Boolean(await until(section, 200));

    need("wenu-settings-dialog .tab-keys").click();
    const key = () => need("wenu-settings-dialog [data-shortcut=duplicate]");
    // Clicks the row so that it listens, sends the key, then returns the label now shown. The
    // label serves for both outcomes: a new key after an accepted binding, the previous one after
    // a refusal.
    const bind = async (code: string) => {
      key().click();
      await wait(200);
      shortcut(code);
      await wait(300);
      return tidy(key().textContent);
    };
    await wait(200);
    // Array items are evaluated in order, so keys[0] is the label before rebinding and keys[1] the
    // one after KeyJ. Both are compared with later labels.
    const keys = [tidy(key().textContent), await bind("KeyJ")];
    const saved = stored().shortcuts?.["duplicate"];
    const refused = await bind("KeyC");
    const message = tidy(find("wenu-settings-dialog .message")?.textContent);
    pressKey("Escape", {}, key());
    // Escape may or may not have closed the dialog by now, and close() needs a scrim to click.
    if (find("wenu-settings-dialog")) await close();

    await select(objects().at(-1)!);
    const objectsBefore = count();
    // The old key goes first and gets a fixed wait, since proving that nothing happens leaves no
    // change to poll for. Both differences count from objectsBefore, so the expected results are 0
    // for KeyD and 1 for KeyJ.
    shortcut("KeyD");
    await wait(700);
    const oldKey = count() - objectsBefore;
    shortcut("KeyJ");
    await until(() => count() > objectsBefore, 300);
    const duplicated = count() - objectsBefore;
    await undo();
    await open();
    need("wenu-settings-dialog .tab-keys").click();
    await until(() => find("wenu-settings-dialog .reset-all"), 200);
    need("wenu-settings-dialog .reset-all").click();
    await wait(300);
    const reset = tidy(key().textContent);
    await close();
    return { features: { hidden, remembered, back, keptOpacity: text.opacity === 0.5 }, keys, saved, refused, message, oldKey, duplicated, reset };
  });
  const { keys, saved, refused, message, reset } = seen;
  check("Settings hides a feature, remembers it, and keeps the design untouched", Object.values(seen.features).every(Boolean), JSON.stringify(seen.features));
  check("Settings rebinds a shortcut, which then works on the canvas", keys[1]!.includes("J") && saved === "mod+KeyJ" && seen.duplicated === 1 && seen.oldKey === 0,
    JSON.stringify({ keys, saved, duplicated: seen.duplicated, byTheOldKey: seen.oldKey }));
  check("a shortcut already in use is refused, and Reset all puts them back", message.includes("already") && refused === keys[1] && reset === keys[0], JSON.stringify({ message, refused, reset }));
}

async function lightTheme({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ all, until }) => {
    const root = document.documentElement;
    const before = root.dataset["theme"];
    /** Colours take a moment to change, and a busy machine's windows may show none of it in time. */
    const show = (theme: string) => {
      root.dataset["theme"] = theme;
      return until(() => document.getAnimations().length === 0, 100);
    };
    const look = (element: Element) => {
      const { backgroundColor, color } = getComputedStyle(element);
      return { background: backgroundColor, ink: color };
    };
    // Averages the three channels of a computed colour: "rgb(30, 30, 36)" gives 96 / 3 = 32. A
    // colour without a fourth number counts as opaque, and a fully transparent one gives null
    // because it shows nothing of its own.
    const brightness = (colour: string) => {
      const [red = 0, green = 0, blue = 0, alpha = 1] = (colour.match(/[\d.]+/g) ?? []).map(Number);
      return alpha === 0 ? null : (red + green + blue) / 3;
    };
    await show("dark");
    // offsetParent is null for elements that aren't displayed, and for fixed ones, so those are
    // left out along with the canvas, chips, swatches and thumbnails.
    const shown = all("body *").filter((element) => element.offsetParent && !element.closest("wenu-canvas, .chip, .swatch, .thumb"));
    // The dark look is stored per element, and the same list is measured again in the light theme,
    // which is why the later lookups in this map find an entry.
    const dark = new Map(shown.map((element) => [element, look(element)]));
    const darkBody = brightness(look(document.body).background);
    await show("light");
    // What was dark by night and is as dark by day didn't follow.
    const stuck = shown.filter((element) => {
      const [night, day] = [dark.get(element)!.background, look(element).background];
      // A transparent background counts as 255, that is as light, so an element that merely lets
      // its parent show through isn't reported.
      const isDark = (brightness(day) ?? 255) < 90;
      return isDark && night === day;
    });
    const body = look(document.body);
    // The reverse for text: ink that was nearly white in the dark and hasn't changed would be lost
    // on a light panel. Elements inside .primary, .on, .send or .save may keep theirs.
    const faint = shown.filter((element) => (brightness(look(element).ink) ?? 0) > 225 && look(element).ink === dark.get(element)!.ink && !element.closest(".primary, .on, .send, .save"));
    root.dataset["theme"] = before;
    // Shortens the report to tag and first class, so a div with the classes "panel open" becomes
    // "div.panel". Repeats are dropped and at most eight names kept.
    const names = (elements: HTMLElement[]) => [...new Set(elements.map(({ tagName, className }) => `${tagName.toLowerCase()}.${String(className).split(" ")[0]}`))].slice(0, 8);
    return { elements: shown.length, darkBody, lightBody: brightness(body.background), ink: brightness(body.ink), stuck: names(stuck), faint: names(faint) };
  });
  // The fallbacks are picked to fail: a missing brightness becomes 255 where a low number is
  // wanted and 0 where a high one is.
  const bodies = (seen.darkBody ?? 255) < 90 && (seen.lightBody ?? 0) > 180 && (seen.ink ?? 255) < 180;
  check("the light theme leaves no dark panel behind", seen.elements > 50 && bodies && seen.stuck.length === 0 && seen.faint.length === 0, JSON.stringify(seen));
}
