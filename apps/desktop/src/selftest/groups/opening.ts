/** From the sign-in to a design that is open and saved. */
import type { Frame } from "../frame";
import { signIn } from "../steps";
import { addElements, addingElements, editingAText, savingIt } from "./editing";
import { editorControls } from "./editor-controls";
import { openExample } from "./example-design";
import { libraryChecks } from "./library";

/**
 * Plays one continuous session, in which each step starts from the screen the previous one left:
 * the sign-in comes first, then the library, then an opened design that is edited, saved and added
 * to. Reordering the calls would leave a step without the view it looks for. openWithAdditions
 * repeats just the sign-in, the opening and the adding.
 */
export async function opening(frame: Frame): Promise<void> {
  await signingIn(frame);
  await libraryChecks(frame);
  await openingADesign(frame);
  await editorControls(frame);
  await editingAText(frame);
  await savingIt(frame);
  await addingElements(frame);
}

/** What this group leaves to the next, without its checks. */
export async function openWithAdditions(frame: Frame): Promise<void> {
  await frame.scene(signIn, "Selftest User");
  await openExample(frame);
  await addElements(frame);
}

async function signingIn({ scene, check, win }: Frame): Promise<void> {
  const start = await scene(async ({ until, find }) => {
    await until(() => find("wenu-sign-in, wenu-library"), 2000);
    // localStorage outlives a reload, so a value kept from an earlier run would still shape this
    // one.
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

  // A reload drops what the page held in memory, so a user who is still inside afterwards was
  // restored from somewhere else.
  await win.reload();
  const back = await scene(async ({ until, find, tidy }) => {
    // Either wenu-library or wenu-assets counts as inside, provided the sign-in is gone as well.
    await until(() => find("wenu-sign-in, wenu-library, wenu-assets"), 2200);
    return { inside: Boolean(find("wenu-library, wenu-assets")) && !find("wenu-sign-in"), who: tidy(find("header .who")?.textContent) || null };
  });
  check("session survives a reload", back.inside, `still signed in as ${back.who}`);
}

async function openingADesign(frame: Frame): Promise<void> {
  const { check } = frame;
  const opened = await openExample(frame);
  check("design opens and draws", opened.objects > 0 && !opened.error, `"${opened.name}" -> ${opened.objects} objects`);
  // The page bar needs a position and a zoom: "1 / 5 · 80%" matches, "1 / 5" alone does not.
  const isComplete = opened.header.includes("Library") && /\d+ \/ \d+.*\d+%/.test(opened.pageBar);
  check("editor chrome", isComplete, `${opened.header.slice(0, 50)} | ${opened.pageBar}`);
}
