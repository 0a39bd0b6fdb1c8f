import type { DesignDocument, ElementRecord } from "@wenucraft/design-format";
import { onTestFinished } from "vitest";
import { type InPage, inPage } from "../src/page-driver/page-tools";
import { openCard, signIn, steadyPage } from "../src/page-driver/steps";
import type { RunningApp } from "./app";
import { documentOf, packageOf } from "./designs";

/** Puts a design into the library and opens it as a person does. */
export async function openNew(run: RunningApp, name: string, pages: ElementRecord[][], more: Partial<DesignDocument> = {}): Promise<{ id: string; page: InPage }> {
  const { id } = await run.app.vault.importPackage(packageOf(`wenu_${name}`, documentOf(name, pages, more)));
  // A busy computer takes long enough for unsaved work on an earlier one with this name to be kept, and offered with this one.
  run.app.seams.forcedRecoverChoice = "discard";
  const page = inPage(run.window);
  await run.window.reload();
  await open(page, name);
  return { id, page };
}

export async function open(page: InPage, name: string): Promise<void> {
  await page(signIn, "Mia");
  await page(({ until, find }) => until(() => find("wenu-library .grid li")));
  await page(openCard, name);
  await page(steadyPage, 100);
}

/** Until the test ends, presses follow each other quickly, however slow the computer is. */
export async function pressQuickly(page: InPage): Promise<void> {
  onTestFinished(() => page(() => void Reflect.deleteProperty(MouseEvent.prototype, "timeStamp")));
  await page(() => void Object.defineProperty(MouseEvent.prototype, "timeStamp", { value: 0, configurable: true }));
}

/** The texts of each stored page, and the kinds of its other elements. */
export const storedPages = (run: RunningApp, id: string) =>
  run.app.vault.get(id)!.document.pages.map((page) => page.elements.map((element) => element["text"] ?? element["type"]));
