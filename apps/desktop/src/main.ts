import { dirname } from "node:path";
import { fileURLToPath } from "node:url";
import { start } from "./start";

const app = await start({
  folder: dirname(fileURLToPath(import.meta.url)),
  args: process.argv.slice(2),
  exit: (code) => process.exit(code),
});

// `npm run dev` asks for this when the editor page has been built anew.
process.on("message", (message) => {
  if (message === "reload") void app?.mainWindow?.reload();
});
