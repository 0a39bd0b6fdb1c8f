import type { PictureListRow } from "@wenucraft/bridge";
import { compare, type Figure } from "../../../canvas-engine/bench/parts/measure";
import { testDesign } from "../src/app/state/test-design";
import { frame, painted, startScreens } from "./parts/screens";

/** How soon a person can choose a picture, in the built page on a host with many. */
export async function bench(): Promise<Figure[]> {
  let offered: PictureListRow[] = [];
  const tile = new OffscreenCanvas(200, 200);
  tile.getContext("2d")!.fillRect(0, 0, 200, 200);
  const url = URL.createObjectURL(await tile.convertToBlob());
  const rows = Array.from({ length: 5000 }, (_, index): PictureListRow => ({ hash: String(index), ext: "png", bytes: 1, source: "upload", name: `Picture ${index}`, url, designs: [] }));
  startScreens({
    listDesigns: async () => [{ id: "wenu_1", name: "Card", width: 400, height: 300, pageCount: 1, origin: null, importedAt: "", snippet: null, cover: null }],
    countDesigns: async () => 1,
    loadDesign: async () => testDesign({ pages: [{}] }),
    listPictures: async () => offered,
    addImage: async () => null,
  });
  (await found("wenu-library .card")).click();
  await found(".add-bg:enabled");
  const choose = (count: number) => async () => {
    offered = rows.slice(0, count);
    (await found(".add-bg:enabled")).click();
    await found("wenu-pick-image .picture");
    await frame();
    await painted();
    document.querySelector<HTMLElement>("wenu-pick-image .actions button")!.click();
  };
  return [{ name: "opening the picture chooser on 5,000 pictures, to 60", limit: 3, ratio: await compare(choose(5000), choose(60)) }];
}

async function found(selector: string): Promise<HTMLElement> {
  for (;;) {
    const element = document.querySelector<HTMLElement>(selector);
    if (element) return element;
    await frame();
  }
}
