/** Steps in the editor page that unattended runs share. */
import type { PageTools } from "./page-tools";

/** Nothing happens when somebody is signed in. */
export async function signIn({ find, until, wait, enter }: PageTools, name: string): Promise<void> {
  await until(() => find("wenu-sign-in, wenu-library"));
  const field = find<HTMLInputElement>("wenu-sign-in input");
  if (!field) return;
  enter(field, name);
  await wait(300);
  find("wenu-sign-in .primary")?.click();
  await until(() => find("wenu-library :is(.grid li, .note, .welcome)"), 1500);
}

/** Clicks the card of the design with this name; answers when, by the page's clock, or null when the library shows none. */
export function openCard({ all }: PageTools, name: string): number | null {
  const card = all("wenu-library .grid li").find((item) => item.querySelector(".name")?.textContent?.trim() === name.trim());
  if (!card) return null;
  const clicked = performance.now();
  card.querySelector<HTMLButtonElement>("button.card")?.click();
  return clicked;
}

/** Waits until the number of objects has stood still for four readings of 100 ms; answers when it began to, by the page's clock. */
export async function steadyPage({ count, wait }: PageTools, readings: number): Promise<number> {
  let last = -1;
  for (let steady = 0, i = 0; steady < 4 && i < readings; i += 1) {
    await wait(100);
    const now = count();
    steady = now > 0 && now === last ? steady + 1 : 0;
    last = now;
  }
  return performance.now() - 400;
}
