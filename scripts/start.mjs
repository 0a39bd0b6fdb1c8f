// Opens the app; installs and builds first what is missing.
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { build } from "./build.mjs";
import { ROOT, setUp } from "./setup.mjs";

setUp();
await build();
// A folder for the library is named from where the person stands.
process.chdir(process.env.INIT_CWD ?? ".");
// The app reads its own arguments behind its main script.
process.argv[1] = join(ROOT, "apps/desktop/dist/main.js");
await import(pathToFileURL(process.argv[1]).href);
