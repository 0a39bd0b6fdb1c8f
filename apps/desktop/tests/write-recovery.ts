// Keeps unsaved work again and again until it is killed. Arguments: the library, the design.
import { Vault } from "@wenucraft/vault";
import { writeRecovery } from "../src/recovery/recovery-files";
import { documentOf, label } from "./designs";

const [library = "", id = ""] = process.argv.slice(2);
const vault = Vault.open(library);
const elements = Array.from({ length: 5000 }, (_, number) => label(`Guest ${number}`));
for (let round = 1; ; round++) {
  writeRecovery(vault, id, documentOf(`Round ${round}`, [elements, [label(`Round ${round}`)]]));
  if (round === 1) console.log("writing");
}
