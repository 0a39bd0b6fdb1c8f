/** The sheet under the Export button, as a person uses it. */
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "export panel: nothing overflows, any format",
  "export panel: stays inside a small window",
  "export menu offers print resolutions",
  "export menu exports",
  "the export panel offers page size, more to a sheet, trim marks and background",
  "a design bought on orvane says what may be done with it, where it is about to be done",
] as const;
type Run = FrameOf<typeof checks>;

export const exportSheet: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    await fit(frame);
    await forPrint(frame);
    await exporting(frame);
  },
};

/** What doesn't fit, by format, with every option on. */
const overflowing = ({ scene }: Run) => scene(async ({ need, find, all, wait }) => {
  need("wenu-export-menu button.primary").click();
  await wait(250);
  const sheet = () => need("wenu-export-menu .sheet");
  const formats = all("wenu-export-menu [data-format]").map((button) => button.dataset["format"]!);
  const wrong: string[] = [];
  for (const format of formats) {
    need(`wenu-export-menu [data-format=${format}]`).click();
    await wait(200);
    const off = [...sheet().querySelectorAll<HTMLInputElement>(".check input")].filter(({ checked }) => !checked);
    for (const box of off) box.click();
    await wait(200);
    const { left, right, bottom } = sheet().getBoundingClientRect();
    const out = [...sheet().querySelectorAll("*")].filter((element) => {
      const box = element.getBoundingClientRect();
      return box.width > 0 && (box.right > right + 0.5 || box.left < left - 0.5);
    });
    if (out.length > 0 || sheet().scrollWidth > sheet().clientWidth || bottom > innerHeight + 0.5 || left < -0.5) wrong.push(`${format}: ${out.map(({ tagName }) => tagName).join() || "the sheet"}`);
    for (const box of off) box.click();
  }
  need("wenu-export-menu button.primary").click();
  await wait(100);
  return { formats, wrong, closed: !find("wenu-export-menu .sheet"), window: `${innerWidth} × ${innerHeight}` };
});

async function fit(frame: Run): Promise<void> {
  const { check, win, scene } = frame;
  const large = await overflowing(frame);
  check("export panel: nothing overflows, any format", large.formats.length >= 3 && large.wrong.length === 0, `${large.window}, ${large.formats.join()}; ${large.wrong.join("; ")}`);
  const { width, height } = await win.getSize();
  await win.setSize(820, 560);
  try {
    await scene(({ until }) => until(() => innerWidth <= 820 && innerHeight <= 560, 300));
    const small = await overflowing(frame);
    check("export panel: stays inside a small window", small.formats.length >= 3 && small.wrong.length === 0, `${small.window}; ${small.wrong.join("; ")}`);
  } finally {
    await win.setSize(width, height);
    await scene(({ until }) => until(() => innerWidth > 820, 300));
  }
}

async function forPrint({ scene, check, capture, state }: Run): Promise<void> {
  const seen = await scene(async ({ need, find, all, tidy, enter, wait }) => {
    need("wenu-export-menu button.primary").click();
    await wait(250);
    need("wenu-export-menu [data-format=pdf]").click();
    await wait(200);
    const terms = tidy(find("wenu-export-menu .terms")?.textContent);
    const papers = all("wenu-export-menu .pdf-paper option").map((option) => tidy(option.textContent));
    enter(need<HTMLSelectElement>("wenu-export-menu .pdf-paper"), "letter", "change");
    await wait(200);
    const labels = all("wenu-export-menu label").map((label) => tidy(label.textContent));
    const hints = async (box: string) => {
      need(`wenu-export-menu ${box}`).click();
      await wait(200);
      return tidy(all("wenu-export-menu .hint").map(({ textContent }) => textContent).join(" "));
    };
    const several = await hints(".pdf-multiple");
    const without = await hints(".pdf-background");
    const withIt = await hints(".pdf-background");
    return { terms, papers, labels, several, without, withIt };
  });
  await capture("app-export-pdf.png");
  const { origin, closed } = await scene(async ({ need, find, until, wenu }, id) => {
    need("wenu-export-menu button.primary").click();
    return { closed: Boolean(await until(() => !find("wenu-export-menu .sheet"))), origin: (await wenu.loadDesign(id)).origin };
  }, state.designId);
  const offers = ["Page size", "Show trim marks", "Include background colour", "Print more than one to a sheet"].every((part) => seen.labels.some((label) => label.includes(part)));
  const says = seen.several.includes("2 per sheet") && seen.without.includes("Leaves the page colour") && !seen.withIt.includes("Leaves the page colour");
  check("the export panel offers page size, more to a sheet, trim marks and background",
    offers && says && ["Letter", "Design size"].every((part) => seen.papers.some((paper) => paper.includes(part))), `${seen.papers.length} papers; ${seen.labels.join(" · ")}`);
  const terms = seen.terms.toLowerCase();
  check("a design bought on orvane says what may be done with it, where it is about to be done",
    origin === "orvane" && closed && ["own celebration", "not for resale", "cannot grant rights it does not own"].every((part) => terms.includes(part)), `origin ${String(origin)}, ${seen.terms.slice(0, 90)}…`);
}

async function exporting({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ need, all, find, tidy, wait, until }) => {
    need("wenu-export-menu button.primary").click();
    await wait(250);
    need("wenu-export-menu [data-format=png]").click();
    await wait(200);
    const options = all("wenu-export-menu .resolution option").map((option) => tidy(option.textContent));
    const pixels = tidy(find("wenu-export-menu .line em")?.textContent);
    need("wenu-export-menu .go").click();
    const status = () => tidy(find("header .status")?.textContent);
    await until(() => /Saved|failed/.test(status()), 300, 240_000);
    return { options, pixels, status: status(), reveal: Boolean(find("header .reveal")) };
  });
  check("export menu offers print resolutions", seen.options.some((option) => option.includes("300 DPI")), `${seen.options.join(" · ")}; shows ${seen.pixels}`);
  check("export menu exports", seen.status.includes("Saved 5 PNGs, one per page — 1500 × 2100 px") && seen.reveal, seen.status);
}
