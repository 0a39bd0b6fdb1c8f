import { Component, signal } from "@angular/core";
import { PER_INCH } from "@wenucraft/design-format";

@Component({ selector: "wenu-root", template: `<p>{{ text() }}</p>` })
export class App {
  readonly text = signal(`x${PER_INCH}`);
}
