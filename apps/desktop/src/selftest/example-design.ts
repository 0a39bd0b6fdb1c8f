/** The example design that the run edits: opened from its card, as a person does it. */
import { join } from "node:path";
import type { DesignPage } from "@wenucraft/design-format";
import type { Frame } from "./frame";
import type { PageTools } from "../page-driver/page-tools";
import { signIn } from "../page-driver/steps";

const NAME = "customer copy";

/** Without it, the first design serves, so that the other checks still say something. */
export const openExample = (frame: Frame) => openDesign(frame, NAME);

/** The first design whose name contains this. */
export async function openDesign({ scene, missing, state, app }: Frame, part: string) {
  await scene(signIn, "Selftest User");
  const name = await scene(clickCardOf, part);
  if (!name.includes(part)) missing("the library holds its examples", `no design is named “${part}”: make a fresh library with npm run seed`);
  state.designId = await scene(async ({ wenu, tidy }, name) => (await wenu.listDesigns("")).find((design) => tidy(design.name) === name)!.id, name);
  return { name, ...(await scene(whenDrawn, app.vault.get(state.designId)!.document.pages[0]!.elements.length)) };
}

/** A new design with one page, for checks that need a page of their own. */
export async function openOwnDesign(frame: Frame, size: { name: string; width: number; height: number; video?: boolean }, page: Partial<DesignPage> = {}) {
  const { vault } = frame.app;
  const { id, document } = vault.createDesign(size);
  vault.updateDocument(id, { ...document, pages: [{ ...document.pages[0]!, ...page }] });
  // The library may be showing already, without it.
  await frame.win.reload();
  return openDesign(frame, size.name);
}

/** The picture that the library shows of it. */
export const coverFile = ({ app, state }: Frame): string => join(app.vault.thumbnailDir(state.designId), "cover.jpg");

async function clickCardOf({ all, until, tidy }: PageTools, part: string): Promise<string> {
  const cards = () => all("wenu-library .grid li");
  await until(() => cards().length > 0);
  const card = cards().find((item) => item.textContent?.includes(part)) ?? cards()[0]!;
  const name = tidy(card.querySelector(".name")?.textContent);
  card.querySelector("button")!.click();
  return name;
}

async function whenDrawn({ until, wait, count, tidy, find }: PageTools, elements: number) {
  await until(() => count() >= elements && find("header .title"), 300);
  await wait(300);
  const [error, header, pageBar] = ["wenu-canvas .error", "header", ".pagebar"].map((selector) => tidy(find(selector)?.textContent));
  return { objects: count(), error, header: header!, pageBar: pageBar! };
}

/** A text and a rectangle, as the header adds them. */
export async function addElements({ scene, state }: Frame) {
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
