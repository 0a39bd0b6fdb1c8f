import type { Canvas } from "../model";
import { Action } from "../commands/action";
import { FakerCommand } from "./faker-command";
import type { Invoker } from "../commands/invoker";

/** The sample values that a host may provide, by what the menu calls them. */
const fields = {
  name: "name",
  address: "address",
  catch_phrase: "catchPhrase",
  first_name: "firstName",
  last_name: "lastName",
  phone_number: "phoneNumber",
  job_title: "jobTitle",
  company: "company",
  email: "email",
} as const;

type Samples = Record<(typeof fields)[keyof typeof fields], string>;

/** Fills the selected text with a sample value. */
export class FakerWenu extends Action {
  constructor(canvas: Canvas, invoker: Invoker, private readonly type: string) {
    super(canvas, invoker);
  }

  protected override isPossible() {
    return !!globalThis.fakerOrvane && super.isPossible();
  }

  protected async perform() {
    const samples = globalThis.fakerOrvane as Samples;
    const field = fields[this.type as keyof typeof fields] ?? "name";
    await this.run(new FakerCommand(this.canvas, samples[field]));
    this.canvas.zunDataChanged();
  }
}
