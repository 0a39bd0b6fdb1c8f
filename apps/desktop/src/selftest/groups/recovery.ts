/** Unsaved work: kept through a crash, and never left without a question. */
import { existsSync, readFileSync } from "node:fs";
import { relative } from "node:path";
import type { model } from "@wenucraft/canvas-engine";
import { answering } from "../../page-driver/answers";
import { recoveryFile } from "../../recovery/recovery-files";
import { openDesign } from "../example-design";
import { inTime } from "../../page-driver/in-time";
import type { FrameOf, Group } from "../group";

const checks = [
  "unsaved changes are kept every few seconds",
  "after a crash the library says so",
  "opening the design restores the changes, still unsaved",
  "saving clears the recovery copy",
  "closing the window with changes asks; Cancel keeps it open",
  "leaving with changes asks: Cancel stays, Don't save discards",
] as const;
type Run = FrameOf<typeof checks>;

export const recovery: Group = {
  checks,
  async prepare(frame) {
    await openDesign(frame, "Graduation");
  },
  async run(frame: Run) {
    await crash(frame);
    await leaving(frame);
  },
};

const FIRST = "Recovered by selftest";
const SECOND = "Second edit by selftest";

const edit = ({ scene }: Run, words: string) => scene(async ({ texts, select, enter, until, find }, words) => {
  await select(texts()[0]!);
  enter((await until(() => find<HTMLTextAreaElement>("wenu-inspector textarea")))!, words);
}, words);
const storedText = ({ app, state }: Run) => JSON.stringify(app.vault.get(state.designId)!.document);

async function crash(frame: Run): Promise<void> {
  const { scene, check, app, win, state } = frame;
  const file = recoveryFile(app.vault, state.designId);
  const holds = () => existsSync(file) && readFileSync(file, "utf8").includes(FIRST);
  await edit(frame, FIRST);
  check("unsaved changes are kept every few seconds", await inTime(holds), relative(app.places.VAULT_DIR, file));

  await win.reload();
  const banner = await scene(async ({ until, find, tidy }) => tidy((await until(() => find("wenu-library .recovered")))?.textContent));
  check("after a crash the library says so", banner.includes("Unsaved changes were kept") && banner.includes("Graduation"), banner.slice(0, 90));
  const restored = await answering(app, { forcedRecoverChoice: "restore" }, () => scene(async ({ buttons, until, count, objects, find, tidy }, words) => {
    buttons("wenu-library .recovered").find((button) => button.textContent.includes("Graduation"))!.click();
    await until(() => count() > 0);
    await until(() => find("header .save.dirty"));
    return { words: objects().some((object) => (object as model.Textbox).text === words), save: tidy(find("header .save")?.textContent) };
  }, FIRST));
  check("opening the design restores the changes, still unsaved", restored.words && restored.save === "Save", JSON.stringify(restored));
  await scene(({ save }) => save());
  const cleared = await inTime(() => !existsSync(file));
  check("saving clears the recovery copy", cleared && storedText(frame).includes(FIRST));
}

async function leaving(frame: Run): Promise<void> {
  const { scene, check, app, win, state } = frame;
  await edit(frame, SECOND);
  const stays = () => scene(async ({ wait, find }) => {
    await wait(800);
    return Boolean(find("wenu-canvas"));
  });
  const leave = () => scene(({ need }) => need("header .back").click());
  const cancelled = await answering(app, { forcedUnsavedChoice: "cancel" }, async () => {
    const closed = await win.close();
    const open = !closed && !win.closed && (await stays());
    await leave();
    return { open, stayed: await stays() };
  });
  check("closing the window with changes asks; Cancel keeps it open", cancelled.open);
  const left = await answering(app, { forcedUnsavedChoice: "discard" }, async () => {
    await leave();
    return scene(async ({ until, find }) => Boolean(await until(() => find("wenu-library"), 300)));
  });
  const gone = await inTime(() => !existsSync(recoveryFile(app.vault, state.designId)));
  check("leaving with changes asks: Cancel stays, Don't save discards", cancelled.stayed && left && gone && !storedText(frame).includes(SECOND),
    `cancel stayed ${cancelled.stayed}, discard left ${left}`);
}
