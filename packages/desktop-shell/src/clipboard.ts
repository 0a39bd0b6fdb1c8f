import type { Clipboard } from "./types";
import type { BrowserWindow } from "./window/window";

/** The system's clipboard, which only a visible window's browser reaches. */
export function clipboardOf(window: () => BrowserWindow): Clipboard {
  let last: Promise<unknown> = Promise.resolve();
  /** One after the other: what is read is what was written before. */
  const inTurn = <T>(work: () => Promise<T>): Promise<T> => {
    const turn = last.then(work);
    last = turn.catch(() => {});
    return turn;
  };
  const evaluate = <T>(script: string) => inTurn(() => window().evaluateFocused<T>(script));
  const write = (items: string) => `navigator.clipboard.write([new ClipboardItem(${items})])`;
  return {
    readText: () => evaluate("navigator.clipboard.readText()"),
    writeText: async (text) => void (await evaluate(write(`{ "text/plain": ${JSON.stringify(text)} }`))),
    readImage: () => evaluate(`(async () => {
      const item = (await navigator.clipboard.read()).find(({ types }) => types.includes("image/png"));
      if (!item) return null;
      const picture = await item.getType("image/png");
      const { width, height } = await createImageBitmap(picture);
      return { png: await picture.arrayBuffer(), width, height };
    })()`),
    writeImage: (png) => inTurn(() => window().withBytes(png, async (address) => {
      await window().evaluateFocused(write(`{ "image/png": fetch(${JSON.stringify(address)}).then((answer) => answer.arrayBuffer()).then((bytes) => new Blob([bytes], { type: "image/png" })) }`));
    })),
    dropImage: async () => void (await evaluate(`(async () => {
      const item = (await navigator.clipboard.read()).find(({ types }) => types.includes("image/png"));
      if (!item) return;
      // Without words, a browser's copied picture has HTML that shows it again.
      const words = item.types.includes("text/plain") ? item.types.filter((type) => type.startsWith("text/")) : [];
      const kept = await Promise.all(words.map(async (type) => [type, await item.getType(type)]));
      await ${write('kept.length > 0 ? Object.fromEntries(kept) : { "text/plain": "" }')};
    })()`)),
    clear: async () => void (await evaluate(write(`{ "text/plain": "" }`))),
  };
}
