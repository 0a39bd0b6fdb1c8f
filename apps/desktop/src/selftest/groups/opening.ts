/** Sign-in, the library, opening a design, a first edit and its way into the library. */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { type Frame, within } from "../frame";
import type { PageTools } from "../page-tools";
import { signIn } from "../steps";
import { libraryChecks } from "./library";

const NEW_TEXT = "EDITED BY SELFTEST";
const DESIGN = "customer copy";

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

async function editingAText({ scene, check }: Frame): Promise<void> {
  const picked = await scene(async ({ canvas, select, idOf }) => {
    const text = canvas().getObjects().find((object) => String((object as { text?: unknown }).text ?? "").trim());
    if (!text) return null;
    await select(text);
    return { id: idOf(text), text: (text as unknown as { text: string }).text };
  });
  check("selects an element", picked, picked ? `"${picked.text.slice(0, 24)}"` : "no text element found");
  if (picked?.text === NEW_TEXT) check("vault is clean before editing", false, "an earlier run left its edit behind: make a fresh library with npm run seed");

  const shown = await scene(async ({ find, all, until, tidy }) => {
    await until(() => find("wenu-inspector .panel"), 0, 3000);
    return { panel: Boolean(find("wenu-inspector .panel")), labels: all("wenu-inspector label").length, kind: tidy(find("wenu-inspector .kind")?.textContent) };
  });
  check("inspector shows properties", shown.panel && shown.labels >= 4, `${shown.labels} field(s), kind=${shown.kind}`);

  const font = await scene(({ find, tidy, canvas }) => ({
    label: tidy(find("wenu-font-picker .current span")?.textContent),
    family: String((canvas().getActiveObject() as { fontFamily?: string } | undefined)?.fontFamily).split(",")[0],
  }));
  check("fonts are listed by name", font.label && !font.label.startsWith("zunFont"), `"${font.label}" for ${font.family}`);

  const mask = await scene(async ({ canvas, find, select, until, idOf }) => {
    const objects = canvas().getObjects();
    const plain = canvas().getActiveObject()!;
    const holder = objects.find((object) => objects.some(({ clipPath }) => clipPath && idOf(clipPath) === idOf(object)));
    const says = () => Boolean(find("wenu-inspector")?.textContent?.includes("is clipped to this shape"));
    if (holder) await select(holder);
    const told = holder && (await until(says, 0, 3000));
    await select(plain);
    return { told: Boolean(told), silent: Boolean(await until(() => !says(), 0, 3000)) };
  });
  check("a masking shape says so", mask.told && mask.silent, "explains why the swatch differs from what is drawn");

  const edited = await scene(async ({ find, enter, canvas }, text) => {
    const field = find<HTMLTextAreaElement>("wenu-inspector textarea");
    if (field) enter(field, text);
    return String((canvas().getActiveObject() as { text?: string } | undefined)?.text);
  }, NEW_TEXT);
  check("edit reaches the canvas", edited === NEW_TEXT, `canvas text = "${edited.slice(0, 28)}"`);

  const opacity = await scene(({ find, enter, canvas }) => {
    const range = find<HTMLInputElement>("wenu-inspector .opacity input[type=range], wenu-inspector input.opacity[type=range]");
    if (range) enter(range, "0.5");
    return range ? (canvas().getActiveObject()?.opacity ?? null) : null;
  });
  check("opacity slider applies", opacity !== null && Math.abs(opacity - 0.5) < 0.01);
}

async function savingIt(frame: Frame): Promise<void> {
  const { scene, check, app, state } = frame;
  await rememberDesign(frame);
  const cover = () => readFileSync(join(app.vault.thumbnailDir(state.designId), "cover.jpg"));
  const before = cover();
  const offered = await scene(async ({ buttons, until }) => {
    const save = () => buttons("header").find((button) => button.textContent?.includes("Save"));
    const found = Boolean(save());
    save()?.click();
    await until(() => save()?.textContent?.includes("Saved"), 1500);
    return found;
  });
  check("save button appears when dirty", offered);
  const stored = await scene(async ({ wenu }, id) => JSON.stringify((await wenu.loadDesign(id)).pages[0]?.elements), state.designId);
  check("edit persisted to the vault", stored.includes(NEW_TEXT), `reloaded contains "${NEW_TEXT}"`);
  const document = JSON.stringify(app.vault.get(state.designId)?.document ?? null);
  check("stored document stays portable", document.includes(NEW_TEXT) && !document.includes("wenu://"), "no address of this computer in it");
  const redrawn = await within(15_000, () => !cover().equals(before));
  check("the cover follows a save", redrawn, "its picture has changed");
}

async function rememberDesign({ scene, state }: Frame): Promise<void> {
  state.designId = await scene(async ({ wenu }, part) => {
    const designs = await wenu.listDesigns("");
    return (designs.find(({ name }) => name.includes(part)) ?? designs[0]!).id;
  }, DESIGN);
}

async function addingElements(frame: Frame): Promise<void> {
  const { scene, check, state } = frame;
  const added = await addElements(frame);
  check("toolbar offers element types", ["Text", "rectangle", "ellipse", "line", "SVG", "image"].every((kind) => added.offers.some((title) => title.toLowerCase().includes(kind.toLowerCase()))), added.offers.join(" · "));
  check("adds text and shape", added.count === state.baseCount + 2, `${state.baseCount} -> ${added.count} (${added.types.join(", ")})`);
  check("new element is selected", added.active, `active = ${added.active}`);

  const fill = await scene(async ({ selectById, need, enter, canvas, until }, id) => {
    await selectById(id);
    enter(need<HTMLInputElement>("wenu-inspector input[type=color]"), "#12ab34", "change");
    await until(() => canvas().getActiveObject()?.fill === "#12ab34", 200, 3000);
    return canvas().getActiveObject()?.fill;
  }, added.ids[1]!);
  check("toolbar shapes can be edited", fill === "#12ab34", "fill applied");
  await scene(({ selectById }, id) => selectById(id), state.addedTextId);
}

async function addElements({ scene, state }: Frame) {
  const added = await scene(async ({ count, buttons, until, canvas, idOf }) => {
    const base = count();
    const offered = buttons("header .add");
    const add = async (found: HTMLButtonElement | undefined, total: number) => {
      found!.click();
      await until(() => count() >= total, 300);
    };
    await add(offered.find((button) => button.textContent?.includes("Text")), base + 1);
    await add(offered.find((button) => button.title === "Add a rectangle"), base + 2);
    const latest = canvas().getObjects().slice(-2);
    return {
      base,
      count: count(),
      offers: offered.map(({ title }) => title),
      types: latest.map((object) => `${object.type}:${(object as { zunElementType?: string }).zunElementType ?? ""}`),
      ids: latest.map(idOf),
      active: canvas().getActiveObject()?.type ?? null,
    };
  });
  state.baseCount = added.base;
  state.addedTextId = added.ids[0]!;
  return added;
}
