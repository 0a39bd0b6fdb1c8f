/** Imports a package and kills itself at one write step: `<library> <package> <step> <before|after>`. Prints the steps it took. */
import { readFileSync } from "node:fs";
import { Vault } from "../src";
import { watchWrites } from "./write-steps";

const [root = "", file = "", killAt = "", killMoment = ""] = process.argv.slice(2);
const bytes = readFileSync(file);
const vault = Vault.open(root);
let steps = 0;
watchWrites((step, moment) => {
  steps = step;
  if (step === Number(killAt) && moment === killMoment) process.kill(process.pid, "SIGKILL");
});
vault.importPackage(bytes);
console.log(steps);
