/** From the sign-in to a design that is open and saved. */
import type { Frame } from "../frame";
import type { PageTools } from "../page-tools";
import { signIn } from "../steps";
import { addElements, addingElements, DESIGN, editingAText, rememberDesign, savingIt } from "./editing";
import { libraryChecks } from "./library";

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
  await frame.scene(openDesign, DESIGN);
  await rememberDesign(frame);
  await addElements(frame);
}

async function signingIn({ scene, check, win }: Frame): Promise<void> {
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

async function openDesign({ all, until, count, tidy, find }: PageTools, part: string) {
  const cards = () => all("wenu-library .grid li");
  await until(() => cards().length > 0);
  const card = cards().find((item) => item.textContent?.includes(part)) ?? cards()[0]!;
  const name = tidy(card.querySelector(".name")?.textContent);
  card.querySelector("button")!.click();
  await until(() => count() > 0, 3500);
  return { name, objects: count(), error: tidy(find("wenu-canvas .error")?.textContent), header: tidy(find("header")?.textContent), pageBar: tidy(find(".pagebar")?.textContent) };
}

async function openingADesign({ scene, check }: Frame): Promise<void> {
  const opened = await scene(openDesign, DESIGN);
  check("design opens and draws", opened.objects > 0 && !opened.error, `"${opened.name}" -> ${opened.objects} objects`);
  check("editor chrome", opened.header.includes("Library") && /\d+ \/ \d+.*\d+%/.test(opened.pageBar), `${opened.header.slice(0, 50)} | ${opened.pageBar}`);
}

async function editorControls({ scene, check, capture }: Frame): Promise<void> {
  const regions = await scene(async ({ need, all, find, wait }) => {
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
    const controls = [...new Set(all("header button, header input, header select, header [role=dialog] button"))];
    const dead = controls.filter((control) => region(control) === "drag").map((control) => (control.textContent || control.title || control.tagName).trim().slice(0, 20));
    const open = Boolean(find("wenu-export-menu [role=dialog]"));
    menu.click();
    return { count: controls.length, dead, open };
  });
  check("every header control receives clicks (not window-drag)", regions.count > 5 && regions.dead.length === 0 && regions.open,
    regions.dead.length > 0 ? `dead: ${regions.dead.join(", ")}` : `${regions.count} controls, export menu included`);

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
    return { inside, board: await closedBy("wenu-canvas .stage"), inspector: await closedBy("wenu-inspector") };
  });
  check("the export panel closes when the pointer goes down outside it", Object.values(closing).every(Boolean), JSON.stringify(closing));

  const pan = await scene(async ({ canvas, select, need, wait, until }) => {
    const objects = canvas().getObjects();
    const object = objects.find(({ type }) => type === "image") ?? objects[0]!;
    await select(object);
    const place = () => `${object.left.toFixed(2)} ${object.top.toFixed(2)}`;
    const [before, stage] = [place(), need("wenu-canvas .stage")];
    const key = (type: string) => document.dispatchEvent(new KeyboardEvent(type, { code: "Space", key: " ", bubbles: true, cancelable: true }));
    const { left, top, width, height } = stage.getBoundingClientRect();
    const pointer = async (type: string, dx: number, dy: number) => {
      stage.dispatchEvent(new PointerEvent(type, { pointerId: 31, clientX: left + width / 2 + dx, clientY: top + height / 2 + dy, button: 0, buttons: type === "pointerup" ? 0 : 1, bubbles: true, cancelable: true }));
      await wait(100);
    };
    key("keydown");
    const hand = Boolean(await until(() => stage.classList.contains("hand"), 150, 3000));
    await pointer("pointerdown", 0, 0);
    await pointer("pointermove", -40, -30);
    await pointer("pointerup", -40, -30);
    key("keyup");
    const handOff = Boolean(await until(() => !stage.classList.contains("hand"), 250, 3000));
    return { hand, handOff, keptSelection: canvas().getActiveObject() === object, artworkStayedPut: place() === before };
  });
  check("panning with space keeps the selection", Object.values(pan).every(Boolean), JSON.stringify(pan));
  await capture("app-editor.png");
}
