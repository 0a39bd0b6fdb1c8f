import { ChangeDetectionStrategy, Component } from "@angular/core";

@Component({ selector: "wenu-root", template: "", changeDetection: ChangeDetectionStrategy.OnPush })
export class App {}
