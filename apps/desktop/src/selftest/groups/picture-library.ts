/** The library's pictures beside the page: found, named, starred, and put on the page. */
import { join } from "node:path";
import { answering } from "../../page-driver/answers";
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "the picture library lists the vault, filters and searches",
  "the library separates pictures you added from artwork that came with a design",
  "the Images panel can add a picture from the computer, and lists it",
  "an added picture keeps the name of the file it came from",
  "and it can be renamed, and then found under the new name",
  "the picture library puts the newest first",
  "a picture can be made a favourite, and only that picture is",
  "a library picture is added by click or drag, and linked to this design",
  "library additions undo; Layers comes back",
  "the picture-library check leaves the page as it found it",
] as const;
type Run = FrameOf<typeof checks>;

export const pictureLibrary: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await frame.scene(({ showTool, find }) => showTool("Images", () => find("wenu-pictures .picture")));
  },
  async run(frame: Run) {
    const start = await frame.scene(async ({ select, pageText }) => (await select(), pageText()));
    await searching(frame);
    await adding(frame);
    await placing(frame);
    const same = await frame.scene(async ({ undoTo, pageText, pressTool, find }, page) => {
      const [steps, restored] = [await undoTo(page), pageText() === page];
      await pressTool("Layers", () => find("wenu-layers li"));
      return { steps, restored, layers: Boolean(find("wenu-layers li")) };
    }, start);
    frame.check("library additions undo; Layers comes back", same.steps === 3 && same.layers, `${same.steps} step(s) back`);
    frame.check("the picture-library check leaves the page as it found it", same.restored);
  },
};

async function searching({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ all, buttons, tidy, need, enter, wait }) => {
    const tiles = () => all("wenu-pictures .picture");
    const sources = () => tiles().map((tile) => tile.dataset["source"]);
    const chip = async (label: string) => {
      buttons("wenu-pictures .kinds").find((button) => tidy(button.textContent) === label)!.click();
      await wait(250);
    };
    const found = async (text: string) => {
      enter(need<HTMLInputElement>("wenu-pictures .picture-search"), text);
      await wait(250);
      return tiles();
    };
    const every = tiles().length;
    await chip("SVG");
    const svg = tiles().length;
    await chip("Mine");
    const mine = sources();
    await chip("In designs");
    const others = sources();

    await chip("All");
    const starred = tiles()[0]!.dataset["hash"];
    const star = async () => {
      tiles()[0]!.querySelector<HTMLElement>(".star")!.click();
      await wait(250);
    };
    await star();
    await chip("★");
    const favourites = tiles().map((tile) => tile.dataset["hash"] === starred);
    await star();
    const afterUnstarring = tiles().length;
    await chip("All");
    const matches = (await found("winter")).map(({ title }) => title);
    await found("");
    return { every, svg, mine, others, favourites, afterUnstarring, matches };
  });
  const { every, svg, mine, others, matches } = seen;
  const allMatch = matches.length > 0 && matches.length < every && matches.every((title) => /winter/i.test(title));
  check("the picture library lists the vault, filters and searches", svg > 0 && svg < every && allMatch, `${every} picture(s), ${svg} SVG, ${matches.length} from "winter"`);
  const apart = mine.length > 0 && mine.every((source) => source === "upload") && others.length > 0 && others.every((source) => source !== "upload");
  check("the library separates pictures you added from artwork that came with a design", apart && every > 20 && mine.length + others.length === every,
    `${mine.length} mine, ${others.length} from designs, ${every} in all`);
  check("a picture can be made a favourite, and only that picture is", seen.favourites.join() === "true" && seen.afterUnstarring === 0,
    JSON.stringify({ favourites: seen.favourites, afterUnstarring: seen.afterUnstarring }));
}

async function adding({ scene, check, app }: Run): Promise<void> {
  const file = join(app.places.APP_ASSETS, "icons/delete-outline_1.png");
  const seen = await answering(app, { forcedImagePath: file }, () => scene(async ({ all, need, buttons, count, until, enter, wait, tidy }) => {
    const tiles = () => all("wenu-pictures .picture");
    const captions = () => all("wenu-pictures .caption").map((caption) => tidy(caption.textContent));
    const search = async (text: string) => {
      enter(need<HTMLInputElement>("wenu-pictures .picture-search"), text);
      await wait(250);
      return captions();
    };
    const before = [tiles().length, count()] as const;
    need("wenu-pictures .add-picture").click();
    await until(() => count() > before[1] && tiles().length > before[0]);
    const uploaded = { listed: tiles().length - before[0], placed: count() - before[1] };
    const byName = await search("delete-outline");
    const { hash } = tiles()[0]!.dataset;
    tiles()[0]!.querySelector<HTMLElement>(".more")!.click();
    await wait(300);
    buttons("wenu-pictures .menu").find((button) => button.textContent.includes("Rename"))!.click();
    await wait(300);
    const field = need<HTMLInputElement>("wenu-pictures .rename-field");
    const startsFrom = field.value;
    enter(field, "party balloons.png");
    buttons("wenu-pictures .acts").find((button) => tidy(button.textContent) === "Rename")!.click();
    await search("party balloons");
    await until(() => captions().length > 0);
    const renamed = captions();
    await search("");
    return { uploaded, byName, hash, startsFrom, renamed };
  }));
  check("the Images panel can add a picture from the computer, and lists it", seen.uploaded.listed === 1 && seen.uploaded.placed === 1, JSON.stringify(seen.uploaded));
  check("an added picture keeps the name of the file it came from", seen.byName.join() === "delete-outline_1.png", `searching found ${JSON.stringify(seen.byName)}`);
  const stored = app.vault.listAssets({ limit: 5000 }).find(({ hash }) => hash === seen.hash)?.name;
  check("and it can be renamed, and then found under the new name",
    seen.startsFrom === "delete-outline_1.png" && seen.renamed.join() === "party balloons.png" && stored === "party balloons.png",
    `the field opened on "${seen.startsFrom}", and searching the new name found ${JSON.stringify(seen.renamed)}`);
}

async function placing({ scene, check, app, state }: Run): Promise<void> {
  const seen = await scene(async ({ all, count, until, find, canvas, need, objects }) => {
    const tile = all("wenu-pictures .picture").find(({ title }) => title.includes("winter") || /Winter/.test(title))!;
    const { hash } = tile.dataset;
    const before = count();
    tile.click();
    await until(() => count() > before);
    const clicked = count() === before + 1 && objects().at(-1)!.type === "image";

    const dataTransfer = new DataTransfer();
    tile.dispatchEvent(new DragEvent("dragstart", { dataTransfer, bubbles: true, cancelable: true }));
    const { left, top } = canvas().upperCanvasEl.getBoundingClientRect();
    const place = { clientX: left + 60, clientY: top + 60 };
    need("wenu-canvas .stage").dispatchEvent(new DragEvent("drop", { dataTransfer, ...place, bubbles: true, cancelable: true }));
    await until(() => count() > before + 1);
    const { x, y } = objects().at(-1)!.getCenterPoint();
    const zoom = canvas().getZoom();
    const dropped = count() === before + 2 && Math.hypot(x - 60 / zoom, y - 60 / zoom) < 2;
    return { hash: hash!, clicked, dropped, panel: Boolean(find("wenu-pictures")) };
  });
  const linked = app.vault.designsUsing(seen.hash).some(({ id }) => id === state.designId);
  check("a library picture is added by click or drag, and linked to this design", seen.clicked && seen.dropped && linked, JSON.stringify({ ...seen, linked }));

  const pixel = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==";
  const first = await scene(async ({ wenu, pressTool, find, all }, design, base64) => {
    const { ref } = await wenu.addAssetBytes(design, Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0)), "png");
    await pressTool("Layers", () => find("wenu-layers"));
    await pressTool("Images", () => find("wenu-pictures .picture"));
    return ref.includes(all("wenu-pictures .picture")[0]!.dataset["hash"]!);
  }, state.designId, pixel);
  check("the picture library puts the newest first", first, "the one just added is first");
}
