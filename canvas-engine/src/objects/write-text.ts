import type { FabricObject } from "../model";

/** Changes what a text says. A curved one holds an object for each letter, which only its own operation rebuilds. */
export function writeText(object: FabricObject, text: string): void {
  if ("setText" in object) (object.setText as (text: string) => void)(text);
  else object.set({ text });
}
