// A lint rule: inside a room, folders stand on each other in one order, and each uses only those beneath it.
import { dirname, relative, resolve, sep } from "node:path";
import { ROOT } from "./setup.mjs";

/** Tests may reach for whatever sets their scene. */
const IS_TEST = /(^|\/)(test-[^/]*|testing|[^/]*\.test)\.ts$/;

/** `floors`: a room's folders, the lowest first, by the room's path. */
export function keepFloors(floors) {
  const rooms = Object.entries(floors).map(([path, folders]) => ({ path: resolve(ROOT, path), folders }));
  return {
    create(context) {
      const room = rooms.find(({ path }) => context.filename.startsWith(path + sep));
      if (!room || IS_TEST.test(context.filename)) return {};
      /** A file beside the folders stands on none, and may be used from each. */
      const floorOf = (file) => {
        const [folder, ...inside] = relative(room.path, file).split(sep);
        return inside.length === 0 ? folder : { folder, height: room.folders.indexOf(folder) };
      };
      const own = floorOf(context.filename);
      const check = ({ source }) => {
        if (typeof own === "string" || !source?.value.startsWith?.(".")) return;
        const used = floorOf(resolve(dirname(context.filename), source.value));
        if (own.height < 0) context.report({ node: source, message: `eslint.config.js doesn't say on which floor “${own.folder}” stands.` });
        else if (typeof used !== "string" && used.height > own.height) context.report({ node: source, message: `“${own.folder}” stands beneath “${used.folder}”: see the floors in eslint.config.js.` });
      };
      return { ImportDeclaration: check, ExportNamedDeclaration: check, ExportAllDeclaration: check, ImportExpression: check };
    },
  };
}
