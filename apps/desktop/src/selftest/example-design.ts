/** The example design that the run edits: opened from its card, as a person does it. */
import { join } from "node:path";
import type { Frame } from "./frame";
import type { PageTools } from "./page-tools";
import { signIn } from "./steps";

const NAME = "customer copy";

/** Without it, the first design serves, so that the other checks still say something. */
export async function openExample({ scene, missing, state }: Frame) {
  await scene(signIn, "Selftest User");
  const opened = await scene(openCardOf, NAME);
  if (!opened.name.includes(NAME)) missing("the library holds its examples", `no design is named “${NAME}”: make a fresh library with npm run seed`);
  state.designId = await scene(async ({ wenu, tidy }, name) => (await wenu.listDesigns("")).find((design) => tidy(design.name) === name)!.id, opened.name);
  return opened;
}

/** The picture that the library shows of it. */
export const coverFile = ({ app, state }: Frame): string => join(app.vault.thumbnailDir(state.designId), "cover.jpg");

async function openCardOf({ all, until, count, tidy, find }: PageTools, part: string) {
  const cards = () => all("wenu-library .grid li");
  await until(() => cards().length > 0);
  const card = cards().find((item) => item.textContent?.includes(part)) ?? cards()[0]!;
  const name = tidy(card.querySelector(".name")?.textContent);
  card.querySelector("button")!.click();
  await until(() => count() > 0, 3500);
  const [error, header, pageBar] = ["wenu-canvas .error", "header", ".pagebar"].map((selector) => tidy(find(selector)?.textContent));
  return { name, objects: count(), error, header: header!, pageBar: pageBar! };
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
