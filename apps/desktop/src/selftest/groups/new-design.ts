/** A design from the New design dialog, in use: edited, saved, printed. */
import { readFileSync } from "node:fs";
import type { FrameOf, Group } from "../group";
import { pdfPage, pngSize } from "../measure/files";
import { signIn } from "../../page-driver/steps";

const checks = [
  "new design dialog opens",
  "the size list can be filtered, by dimensions as they are typed",
  "a group name filters too, and a query matching nothing says so",
  "creates and opens a blank design",
  "a new design gets orvane's canvas",
  "the new design is in the library",
  "a created design can be edited and saved",
  "a font from another design is linked on save",
  "a new 5 × 7 in design prints at 5 × 7 in",
  "and exports at 300 DPI as 1500 × 2100",
  "returns to library",
] as const;
type Run = FrameOf<typeof checks>;

const NAME = "Selftest Blank";

export const newDesign: Group = {
  checks,
  async prepare({ scene }) {
    await scene(signIn, "Selftest User");
  },
  async run(frame: Run) {
    await creating(frame);
    await frame.capture("app-new-design.png");
    await using(frame);
  },
};

async function creating({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ wenu, need, until, find, all, enter, wait, tidy, count, canvas }, name) => {
    const before = (await wenu.listDesigns("")).length;
    (await until(() => find("wenu-library .create")))!.click();
    await until(() => find("wenu-new-design .size-select"), 300);
    const listed = () => all("wenu-new-design .size-select option").map((option) => tidy(option.textContent)).filter((label) => label !== "Custom…");
    const filter = async (text: string) => {
      enter(need<HTMLInputElement>("wenu-new-design .size-filter"), text);
      await wait(250);
      return listed();
    };
    const sizes = listed().length;
    const typed = [await filter("5x7"), await filter("5 × 7")];
    const party = { sizes: (await filter("party")).length, groups: all<HTMLOptGroupElement>("wenu-new-design optgroup").filter(({ children }) => children.length > 0).map(({ label }) => label) };
    const nothing = { sizes: (await filter("zzzznothing")).length, says: tidy(find("wenu-new-design .found")?.textContent), custom: Boolean(find("wenu-new-design option[value=custom]")) };
    const cleared = (await filter("")).length;
    enter(need<HTMLInputElement>("wenu-new-design input[type=text]"), name);
    need("wenu-new-design .actions .primary").click();
    await until(() => find("wenu-canvas") && count() === 0, 300);
    await until(() => find("header .title"));
    const made = { title: tidy(need("header .title").textContent), objects: count(), canvas: [canvas().zun_canvas_width, canvas().zun_canvas_height] };
    return { before, after: (await wenu.listDesigns("")).length, sizes, typed, party, nothing, cleared, made };
  }, NAME);
  const { sizes, typed, party, nothing, made } = seen;
  check("new design dialog opens", sizes >= 8, `${sizes} size options`);
  const byDimensions = typed[0]!.length > 0 && typed[0]!.length < sizes && typed[0]!.every((label) => /5\s*[×x]\s*7/i.test(label)) && typed[0]!.join() === typed[1]!.join();
  check("the size list can be filtered, by dimensions as they are typed", byDimensions, `${sizes} sizes, ${typed[0]!.length} for 5x7 (${typed[0]![0]}), ${typed[1]!.length} for "5 × 7"`);
  check("a group name filters too, and a query matching nothing says so",
    party.sizes > 1 && party.groups.join() === "Party" && nothing.sizes === 1 && nothing.custom && /nothing matches/i.test(nothing.says) && seen.cleared === sizes,
    JSON.stringify({ party, nothing, cleared: seen.cleared }));
  check("creates and opens a blank design", made.objects === 0 && made.title === NAME, `"${made.title}" · ${made.objects} objects`);
  check("a new design gets orvane's canvas", made.canvas.join() === "750,1050", `${made.canvas.join(" × ")} for 5 × 7 in at 300 DPI`);
  check("the new design is in the library", seen.after === seen.before + 1, `${seen.before} -> ${seen.after} designs`);
}

async function using({ scene, check, app }: Run): Promise<void> {
  const { id } = app.vault.list({ limit: 1 })[0]!;
  const borrowed = Object.keys(app.vault.get("wenu_seed_kivu")?.document.fonts ?? {})[0]!;
  await scene(async ({ add, save, texts, until, find, need, wait }, family) => {
    await add("Add a text box");
    need("wenu-font-picker .current").click();
    (await until(() => find(`wenu-font-picker [data-family="${family}"]`), 300))!.click();
    await wait(500);
    await until(() => texts()[0]!.fontFamily.includes(family));
    await save();
  }, borrowed);
  const { pages, fonts, print } = app.vault.get(id)!.document;
  check("a created design can be edited and saved", pages[0]!.elements.length === 1, `saved with ${pages[0]!.elements.length} element(s)`);
  const family = pages[0]!.elements[0]?.fontFamily?.split(",")[0];
  check("a font from another design is linked on save", family === borrowed && fonts?.[borrowed], `${family} listed in the design's fonts`);

  const [pdf, png] = await scene(async ({ wenu }, id) => [(await wenu.exportPdf(id))!.files[0]!, (await wenu.exportImage(id, { format: "png", dpi: 300 }))!.files[0]!], id);
  const box = pdfPage(readFileSync(pdf!));
  check("a new 5 × 7 in design prints at 5 × 7 in", print?.width === 5 && print.height === 7 && box?.join() === "360,504", `print ${print?.width} × ${print?.height} ${print?.unit}, MediaBox ${box?.join(" × ")} pt`);
  const size = pngSize(readFileSync(png!));
  check("and exports at 300 DPI as 1500 × 2100", size.join() === "1500,2100", `${size.join(" × ")} px`);

  const cards = await scene(async ({ need, until, all }) => {
    need("header .back").click();
    await until(() => all("wenu-library .grid li").length > 0, 300);
    return all("wenu-library .grid li").length;
  });
  check("returns to library", cards > 0, `${cards} card(s)`);
}
