/** A design that moves has clips, music and effects; one that stands still has none of them. */
import { join } from "node:path";
import { answering } from "../../page-driver/answers";
import { openDesign, openOwnDesign } from "../example-design";
import type { FrameOf, Group } from "../group";

/**
 * Checks the tools that a video design has for clips, music and page effects, then that a still
 * design lacks them. The first three steps share the new video design made in prepare, and the
 * last leaves it for a still one, so it must come last. The clips step also returns its menu
 * labels, which the music step compares together with its own.
 */
const checks = [
  "a new video template starts with Effect 1, new pages too",
  "a video clip is added to a video template",
  "a video design has its own Clips and Music tools, and Clips lists what is there",
  "the Music panel adds the soundtrack",
  "Clips and Music offer the same actions as Images",
  "and renaming a clip renames it in the library",
  "putting a clip on the page leaves the Clips panel open",
  "and opening a clip's menu does not also put it on the page",
  "a still template never offers video",
  "and it has no Clips or Music tools at all",
] as const;
type Run = FrameOf<typeof checks>;

export const movingTemplate: Group = {
  checks,
  async prepare(frame) {
    await openOwnDesign(frame, { name: "Selftest video", width: 540, height: 960, video: true });
  },
  async run(frame: Run) {
    const media = join(frame.app.places.folder, "../fixtures/video");
    await answering(frame.app, { forcedVideoPath: join(media, "clip.mp4"), forcedAudioPath: join(media, "music.m4a") }, async () => {
      // The inner call runs first: clips finishes and its menu becomes an argument of music. Both
      // stay inside answering because each adds a file from the forced paths.
      await music(frame, await clips(frame));
    });
    await effects(frame);
    await still(frame);
  },
};

/**
 * Compared with the labels joined by commas, so a change in wording or order fails for either
 * panel.
 */
const ACTIONS = "Add to favourites,Rename…,Save to computer…,Delete";

/** Answers what a clip's menu offers. */
async function clips({ scene, check }: Run): Promise<string[]> {
  const seen = await scene(async ({ count, until, need, objects, showTool, find, all, tidy, canvas, buttons, enter, openTool, wait, select }) => {
    const before = count();
    need("header .add-video").click();
    await until(() => count() > before);
    // The last object in the list is taken as the one just added.
    const clip = objects().at(-1)!;
    const added = { added: count() - before, video: Boolean(clip.videoSrc?.endsWith(".mp4")), width: Math.round(clip.getScaledWidth()) };
    // Starts from no chosen object, so that an active clip further down comes from the click in
    // the list.
    await select();
    await showTool("Clips", () => find("wenu-video-panel .tile"));
    // The .clip entries stand for clips already in the design, and clicking one selects it. The
    // .tile entries are the library's, and clicking one adds to the page.
    const listed = all("wenu-video-panel .clip");
    listed[0]!.click();
    const chosen = await until(() => canvas().getActiveObject()?.videoSrc, 200);

    // Counted after the first clip was added. Both later counts start from here, so an object
    // placed by the menu would make byMenu 1 and placed 2.
    const objectsBefore = count();
    // The menu is opened twice, once to read its labels and once to rename.
    const openMenu = async () => {
      need("wenu-video-panel .tile .more").click();
      await until(() => find("wenu-asset-actions .menu button"), 200);
      return buttons("wenu-asset-actions .menu");
    };
    const menu = (await openMenu()).map((button) => tidy(button.textContent));
    need("wenu-asset-actions .scrim").click();
    // There is no event to wait for when nothing should happen, so a fixed pause gives an unwanted
    // object time to appear before the count.
    await wait(500);
    const byMenu = count() - objectsBefore;
    // Index 1 is "Rename…", the second entry in ACTIONS. A new entry above it would make this
    // click something else.
    (await openMenu())[1]!.click();
    enter((await until(() => find<HTMLInputElement>("wenu-asset-actions .rename-field"), 200))!, "party clip.mp4");
    need("wenu-asset-actions .go").click();
    const captions = () => all("wenu-video-panel .caption").map((caption) => tidy(caption.textContent));
    // Waits for the new name to reach the panel, as the captions are read again for the result.
    await until(() => captions().includes("party clip.mp4"), 200);

    need("wenu-video-panel .tile").click();
    await until(() => count() > objectsBefore);
    // The wait above ends at the first new object. This pause lets a second one, or a change of
    // panel, show up too.
    await wait(300);
    return { added, listed: listed.length, chosen: Boolean(chosen), menu, byMenu, captions: captions(), placed: count() - objectsBefore, panel: openTool() };
  });
  const { added, menu } = seen;
  check("a video clip is added to a video template", added.added === 1 && added.video && added.width > 0, JSON.stringify(added));
  check("a video design has its own Clips and Music tools, and Clips lists what is there", seen.listed === 1 && seen.chosen, `${seen.listed} clip(s), choosing one selected it: ${seen.chosen}`);
  check("and renaming a clip renames it in the library", seen.captions.includes("party clip.mp4"), `captions now ${JSON.stringify(seen.captions)}`);
  check("putting a clip on the page leaves the Clips panel open", seen.placed === 1 && seen.panel === "Clips", `panel after placing: ${seen.panel}`);
  check("and opening a clip's menu does not also put it on the page", seen.byMenu === 0, `${seen.byMenu} object(s) left over`);
  // Judged in music, where one check covers both menus.
  return menu;
}

async function music({ scene, check }: Run, ofClips: string[]): Promise<void> {
  const seen = await scene(async ({ showTool, find, need, until, tidy, buttons }) => {
    await showTool("Music", () => find("wenu-audio-panel"));
    // Noted before adding, to show that the track seen later was not there from the start.
    const before = Boolean(find("wenu-audio-panel .track"));
    need("wenu-audio-panel .add-music").click();
    const name = tidy((await until(() => find("wenu-audio-panel .track .name")))?.textContent);
    (await until(() => find("wenu-audio-panel .list .more")))!.click();
    await until(() => find("wenu-asset-actions .menu button"), 200);
    const menu = buttons("wenu-asset-actions .menu").map((button) => tidy(button.textContent));
    // The menu is closed without choosing anything, so the file stays for the pick below.
    need("wenu-asset-actions .scrim").click();
    need("wenu-audio-panel .remove-music").click();
    // Without this wait the name read below could still be that of the track being removed, and
    // the check would pass without a pick.
    await until(() => !find("wenu-audio-panel .track"));
    need("wenu-audio-panel .pick").click();
    const chosen = tidy((await until(() => find("wenu-audio-panel .track .name")))?.textContent);
    return { before, name, menu, chosen };
  });
  check("Clips and Music offer the same actions as Images", ofClips.join() === ACTIONS && seen.menu.join() === ACTIONS, `clips: ${ofClips.join(", ")}; music: ${seen.menu.join(", ")}`);
  // Removing the track takes it off the design but leaves it in the list, so picking it there must
  // bring back the same name.
  check("the Music panel adds the soundtrack", !seen.before && seen.name !== "" && seen.chosen === seen.name, `none before, then "${seen.name}"; chosen from the list: "${seen.chosen}"`);
}

async function effects({ scene, check, app, state }: Run): Promise<void> {
  // Read from the vault before the second page is added, so it is the effect the design was made
  // with.
  const stored = app.vault.get(state.designId)!.document.pages[0]!.effect;
  const shown = await scene(async ({ select, need, clickInPageBar, pageLabel }) => {
    // Looks the list up again on each call, since the panel shows another page after one is added.
    const effect = () => need<HTMLSelectElement>("wenu-page-panel .page-effect").value;
    await select();
    const first = effect();
    // The label "2 / 2" shows that the new page exists and is the open one, so the next reading is
    // about that page.
    await clickInPageBar("Add a blank page", 300, () => pageLabel().includes("2 / 2"));
    return [first, effect()];
  });
  check("a new video template starts with Effect 1, new pages too", stored === "effect1" && shown.join() === "effect1,effect1", `stored ${stored}, panel ${shown[0]}, new page ${shown[1]}`);
}

async function still(frame: Run): Promise<void> {
  const { scene, check } = frame;
  await scene(async ({ need, until, find }) => {
    need("header .back").click();
    await until(() => find("wenu-library"));
  });
  await openDesign(frame, "Graduation");
  const seen = await scene(async ({ need, buttons, tidy, wait, rail }) => {
    need("wenu-export-menu button.primary").click();
    await wait(300);
    const formats = buttons("wenu-export-menu .formats").map((button) => tidy(button.textContent));
    // A second click on the same button closes the menu again before the tools are read.
    need("wenu-export-menu button.primary").click();
    return { formats, tools: rail().map((button) => tidy(button.textContent)) };
  });
  const { formats, tools } = seen;
  // The other formats must be there as well, otherwise an export menu that failed to open would
  // pass for one without video.
  check("a still template never offers video", !formats.includes("Video") && formats.includes("PDF") && formats.includes("Cricut"), formats.join(", "));
  // The pattern matches the start of a label, so extra text after the tool's name does not hide
  // it. Requiring "Images" keeps an empty tool list from passing.
  check("and it has no Clips or Music tools at all", !tools.some((tool) => /^(Clips|Music)/.test(tool)) && tools.includes("Images"), tools.join(" / "));
}
