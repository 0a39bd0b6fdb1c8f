import type { PictureListRow } from "@wenucraft/bridge";
import { compare, type Figure, median } from "../../../canvas-engine/bench/parts/measure";
import { testDesign } from "../src/app/state/test-design";
import { found, frame, painted, startScreens } from "./parts/screens";

const ROUNDS = 41;

type Times = Record<"opening" | "searching", number>;

/** How soon a person can choose among thousands of pictures, in the built page on a host that has them. */
export async function bench(): Promise<Figure[]> {
  const rows = await pictures(5000);
  let answer = async (): Promise<PictureListRow[]> => [];
  startScreens({
    listDesigns: async () => [{ id: "wenu_1", name: "Card", width: 400, height: 300, pageCount: 1, origin: null, importedAt: "", snippet: null, cover: null }],
    countDesigns: async () => 1,
    loadDesign: async () => testDesign({ pages: [{}] }),
    listPictures: () => answer(),
    addImage: async () => null,
  });
  (await found("wenu-library .card")).click();

  const choose = (count: number) => async () => {
    answer = async () => rows.slice(0, count);
    (await found(".add-bg:enabled")).click();
    await found("wenu-pick-image .picture");
    await frame();
    await painted();
    document.querySelector<HTMLElement>("wenu-pick-image .actions button")!.click();
  };
  const chooser = await compare(choose(5000), choose(60));

  /** Milliseconds from the host's answer, and from a letter in the search, until tiles are painted. */
  const openImages = async (count: number): Promise<Times> => {
    let resolve = (_rows: PictureListRow[]) => {};
    const promise = new Promise<PictureListRow[]>((settle) => (resolve = settle));
    answer = () => promise;
    (await found(".rail button[title='Images']")).click();
    const search = (await found("wenu-pictures .picture-search")) as HTMLInputElement;
    await painted();
    const answered = performance.now();
    resolve(rows.slice(0, count));
    await found("wenu-pictures .picture");
    const opening = (await painted()) - answered;

    await frame();
    search.value = "b";
    const typed = performance.now();
    search.dispatchEvent(new Event("input"));
    await found("wenu-pictures .picture:first-child[title^='Bee']");
    const searching = (await painted()) - typed;
    (await found(".rail button.on")).click();
    return { opening, searching };
  };
  const many: Times[] = [];
  const few: Times[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    many.push(await openImages(5000));
    few.push(await openImages(100));
  }
  const ratio = (step: keyof Times) => median(many.map((times) => times[step])) / median(few.map((times) => times[step]));

  return [
    { name: "opening the picture chooser on 5,000 pictures, to 60", limit: 3, ratio: chooser },
    { name: "opening Images with 5,000 pictures, from the host's answer to the first tiles, to 100", limit: 2, ratio: ratio("opening") },
    { name: "the same after a letter typed in its search", limit: 2, ratio: ratio("searching") },
  ];
}

async function pictures(count: number): Promise<PictureListRow[]> {
  const tile = new OffscreenCanvas(200, 200);
  tile.getContext("2d")!.fillRect(0, 0, 200, 200);
  const url = URL.createObjectURL(await tile.convertToBlob());
  return Array.from({ length: count }, (_, index) => ({ hash: String(index), ext: "png", bytes: 1, source: "upload", name: `${index % 2 ? "Bee" : "Rose"} ${index}`, url, designs: [] }));
}
