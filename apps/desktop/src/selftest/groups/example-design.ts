/** The example design that the run edits: opened from its card, as a person does it. */
import { join } from "node:path";
import type { Frame } from "../frame";
import type { PageTools } from "../page-tools";

const NAME = "customer copy";

/** Without it, the first design serves, so that the other checks still say something. */
export async function openExample({ scene, check, state }: Frame) {
  const opened = await scene(openCardOf, NAME);
  if (!opened.name.includes(NAME)) check("the library holds its examples", false, `no design is named “${NAME}”: make a fresh library with npm run seed`);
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
