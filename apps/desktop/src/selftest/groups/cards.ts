/** The library's cards, its pages of designs, and the log that goes along with a question. */
import { existsSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { answering } from "../../page-driver/answers";
import type { FrameOf, Group } from "../group";
import { signIn } from "../../page-driver/steps";

const checks = [
  "the rename button on a design actually renames it",
  "a space typed into a design name stays in the field",
  "saving a design redraws its picture in the library",
  "the library shows a page at a time, and says how many there are",
  "Help > Save log writes the app's log, with what it is and where",
] as const;
type Run = FrameOf<typeof checks>;

export const cards: Group = {
  checks,
  async prepare({ scene }) {
    await scene(signIn, "Selftest User");
    await scene(({ until, all }) => until(() => all("wenu-library .grid li").length > 0));
  },
  async run(frame: Run) {
    await renaming(frame);
    await covers(frame);
    await paging(frame);
    await log(frame);
  },
};

async function renaming({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ all, until, tidy, wenu, wait, find }) => {
    const card = () => all("wenu-library .grid li")[0]!;
    const name = () => tidy(card().querySelector(".name")?.textContent);
    const former = name();
    const field = async () => {
      card().querySelector<HTMLElement>(".actions .rename")!.click();
      return (await until(() => card().querySelector<HTMLInputElement>(".rename-field"), 200))!;
    };
    const box = await field();
    box.value = "Renamed By Selftest";
    box.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true }));
    await until(() => name() === "Renamed By Selftest");
    const shown = name();
    const stored = (await wenu.listDesigns("")).some((design) => design.name === "Renamed By Selftest");

    const other = await field();
    const reached: string[] = [];
    const types = ["keydown", "keypress", "keyup"];
    const count = ({ type }: Event) => void reached.push(type);
    const button = card().querySelector(".card")!;
    for (const type of types) button.addEventListener(type, count);
    for (const type of types) other.dispatchEvent(new KeyboardEvent(type, { key: " ", code: "Space", bubbles: true, cancelable: true }));
    for (const type of types) button.removeEventListener(type, count);
    other.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true }));
    await wait(300);
    return { former, shown, stored, reached, library: Boolean(find("wenu-library")) };
  });
  check("the rename button on a design actually renames it", seen.stored && seen.shown === "Renamed By Selftest" && seen.former !== seen.shown, JSON.stringify({ was: seen.former, now: seen.shown }));
  check("a space typed into a design name stays in the field", seen.reached.length === 0 && seen.library, `${seen.reached.length} key event(s) reached the card`);
}

async function covers({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ wenu, wait }) => {
    const cover = async (id: string) => (await wenu.listDesigns("")).find((design) => design.id === id)!.cover;
    // One that was made and never saved has none yet.
    const design = (await wenu.listDesigns("")).find(({ cover }) => cover);
    const document = await wenu.loadDesign(design!.id);
    document.pages[0]!.background = "#ff0000";
    await wenu.saveDesign(design!.id, document);
    let now = await cover(design!.id);
    for (const end = Date.now() + 120_000; now === design!.cover && Date.now() < end; now = await cover(design!.id)) await wait(200);
    return { before: design!.cover, after: now };
  });
  check("saving a design redraws its picture in the library", seen.before && seen.after !== seen.before && /\?v=\d+$/.test(seen.after ?? ""),
    `…${seen.before?.slice(-24)} → …${seen.after?.slice(-24)}`);
}

async function paging({ scene, check, app }: Run): Promise<void> {
  const [first] = app.vault.list({ limit: 1 });
  const copies = Array.from({ length: 65 }, (_, index) => app.vault.duplicate(first!.id, `Paging test ${index}`)!);
  try {
    const seen = await scene(async ({ need, enter, all, until, tidy, find }) => {
      const cards = () => all("wenu-library .grid li").length;
      const count = () => tidy(need("wenu-library .count").textContent);
      enter(need<HTMLInputElement>("wenu-library input[type=search]"), "Paging test");
      await until(() => count() === "60 of 65", 300);
      const more = need("wenu-library .show-more");
      const page = [cards(), count(), tidy(more.textContent)];
      more.click();
      await until(() => cards() === 65, 300);
      const whole = [cards(), count(), Boolean(find("wenu-library .show-more"))];
      enter(need<HTMLInputElement>("wenu-library input[type=search]"), "");
      return { page, whole };
    });
    check("the library shows a page at a time, and says how many there are",
      seen.page.join() === "60,60 of 65,Show more (5 more)" && seen.whole.join() === "65,65 designs,false", JSON.stringify(seen));
  } finally {
    for (const copy of copies) app.vault.remove(copy);
  }
}

async function log({ scene, check, app }: Run): Promise<void> {
  const file = join(tmpdir(), `wenu-log-${process.pid}.txt`);
  const answer = await answering(app, { forcedLogPath: file }, () => scene(({ wenu }) => wenu.saveLog()));
  const text = existsSync(file) ? readFileSync(file, "utf8") : "";
  rmSync(file, { force: true });
  const tells = /Wenucraft \d+\.\d+/.test(text) && [process.platform, app.places.VAULT_DIR, "starting — "].every((part) => text.includes(part));
  check("Help > Save log writes the app's log, with what it is and where", answer === file && tells, `${text.split("\n").length} line(s)`);
}
