import type { Clipboard } from "./types";
import type { BrowserWindow } from "./window/window";

/** The system's clipboard, which only a visible window's browser reaches. */
export function clipboardOf(window: () => BrowserWindow): Clipboard {
  const write = (items: string) => window().evaluateFocused(`navigator.clipboard.write([new ClipboardItem(${items})])`);
  return {
    readText: () => window().evaluateFocused("navigator.clipboard.readText()"),
    writeText: async (text) => void (await write(`{ "text/plain": ${JSON.stringify(text)} }`)),
    readImage: () => window().evaluateFocused(`(async () => {
      const item = (await navigator.clipboard.read()).find(({ types }) => types.includes("image/png"));
      if (!item) return null;
      const picture = await item.getType("image/png");
      const { width, height } = await createImageBitmap(picture);
      return { png: await picture.arrayBuffer(), width, height };
    })()`),
    writeImage: (png) => window().withBytes(png, async (address) => {
      await write(`{ "image/png": fetch(${JSON.stringify(address)}).then((answer) => answer.arrayBuffer()).then((bytes) => new Blob([bytes], { type: "image/png" })) }`);
    }),
    clear: async () => void (await write(`{ "text/plain": "" }`)),
  };
}
