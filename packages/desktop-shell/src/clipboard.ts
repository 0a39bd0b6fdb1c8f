import type { Clipboard } from "./types";
import type { BrowserWindow } from "./window/window";

/** Some programs take seconds to hand over a large photo. */
const PATIENCE_MS = 8000;
const LEAST_MS = 1000;

/** What is on the clipboard comes from the program that it was copied in: one that hangs never answers. */
const within = (ms: number, reading: string) => `Promise.race([${reading}, new Promise((_, refuse) => setTimeout(() => refuse(new Error("The clipboard doesn't answer.")), ${ms}))])`;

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
  /** The time in line counts: pressed again and again, the keys have their answers together. */
  const read = <T>(script: (answered: (reading: string) => string) => string) => {
    const end = Date.now() + PATIENCE_MS;
    return inTurn(() => window().evaluateFocused<T>(script((reading) => within(Math.max(LEAST_MS, end - Date.now()), reading))));
  };
  const write = (items: string) => `navigator.clipboard.write([new ClipboardItem(${items})])`;
  return {
    readText: () => read((answered) => answered("navigator.clipboard.readText()")),
    writeText: async (text) => void (await evaluate(write(`{ "text/plain": ${JSON.stringify(text)} }`))),
    readImage: () => read((answered) => answered(`(async () => {
      const item = (await navigator.clipboard.read()).find(({ types }) => types.includes("image/png"));
      if (!item) return null;
      const picture = await item.getType("image/png");
      const { width, height } = await createImageBitmap(picture);
      return { png: await picture.arrayBuffer(), width, height };
    })()`)),
    writeImage: (png) => inTurn(() => window().withBytes(png, async (address) => {
      await window().evaluateFocused(write(`{ "image/png": fetch(${JSON.stringify(address)}).then((answer) => answer.arrayBuffer()).then((bytes) => new Blob([bytes], { type: "image/png" })) }`));
    })),
    dropImage: async () => void (await read((answered) => `(async () => {
      const item = (await ${answered("navigator.clipboard.read()")}).find(({ types }) => types.includes("image/png"));
      if (!item) return;
      // Without words, a browser's copied picture has HTML that shows it again.
      const words = item.types.includes("text/plain") ? item.types.filter((type) => type.startsWith("text/")) : [];
      const kept = await ${answered("Promise.all(words.map(async (type) => [type, await item.getType(type)]))")};
      await ${write('kept.length > 0 ? Object.fromEntries(kept) : { "text/plain": "" }')};
    })()`)),
    clear: async () => void (await evaluate(write(`{ "text/plain": "" }`))),
  };
}
