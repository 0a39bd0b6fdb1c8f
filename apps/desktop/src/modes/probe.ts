/*
 * Opens a design, evaluates an expression from a file in its page and prints the value as JSON. An
 * expression that throws is a result too: its message is printed and the run still ends with 0,
 * while a missing file or design ends it with 1.
 */
import { existsSync, readFileSync } from "node:fs";
import type { App } from "../app";
import { valueOf } from "../arguments";
import { inPage } from "../page-driver/page-tools";
import { openCard, signIn, steadyPage } from "../page-driver/steps";
import { designNamed } from "./parts";

/** Evaluates the expression in a file with a design open, and prints what it gives. */
export async function probe(app: App): Promise<void> {
  const window = app.mainWindow!;
  await window.setBackgroundThrottling(false);
  const file = valueOf(app.launch.args, "--probe-file=");
  if (!file || !existsSync(file)) {
    console.error("give me --probe-file=<a file holding one expression>");
    return app.end(1);
  }
  // Nobody is there to answer.
  app.seams.forcedRecoverChoice = "keep";
  const page = inPage(window);
  await page(({ wait }) => wait(2500));
  await page(signIn, "Wenucraft");

  const design = designNamed(app, "--probe-design=");
  if (!design) {
    console.error("no design to open");
    return app.end(1);
  }
  console.log(`PROBE "${design.name}"`);
  await page(openCard, design.name);
  await page(steadyPage, 200);
  await page(({ wait }) => wait(800));
  try {
    // The async function lets the expression use `await`. The line break before the closing
    // bracket keeps a `//` comment at the end of the file from swallowing it.
    const value = await window.evaluate(`(async () => (${readFileSync(file, "utf8")}\n))()`);
    console.log(`PROBE-RESULT ${JSON.stringify(value, null, 2)}`);
  } catch (error) {
    console.log(`PROBE-THREW ${(error as Error).message}`);
  }
  await app.end(0);
}
