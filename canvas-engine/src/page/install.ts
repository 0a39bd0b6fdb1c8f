import { installOnce } from "../util/install-once";

/**
 * Everything that the engine adds to the classes of the object model, in the order in which it is added.
 * This is the only file that knows all of it.
 *
 * An extension is a module of its own that exports `SomethingHook = { hook() { … } }` and says in the same
 * file what it adds: `declare module "../model" { interface FabricObject { … } }`. `hook` runs once per page,
 * so it needs no marker of its own. What belongs to one canvas takes that canvas and is called by `draw`.
 */
export function registerHooks(): void {
  installOnce();
}
