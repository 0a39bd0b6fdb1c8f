import type { PageDesign } from "@wenucraft/bridge";
import type { DesignPage } from "@wenucraft/design-format";

type Wanted = Partial<Omit<PageDesign, "pages">> & { pages: Partial<DesignPage>[] };

/** A design as the main process hands it to the page, with what a test doesn't care for filled in. */
export const testDesign = ({ pages, ...more }: Wanted): PageDesign => ({
  id: "wenu_1", name: "Card", width: 400, height: 300, unit: "px", dpi: 96,
  fontUrls: {}, controlIconBase: "", origin: null, fontsNotForSharing: [],
  pages: pages.map((page, index) => ({ page_num: index + 1, elements: [], background: null, ...page })),
  ...more,
});
