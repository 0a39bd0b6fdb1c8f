import { ChangeDetectionStrategy, Component, inject } from "@angular/core";
import { firstFew } from "../ui/first-few";
import { LibraryImport } from "./library-import";

/** How far an import has got, and the files that need a look after it. */
@Component({
  selector: "wenu-import-report",
  templateUrl: "./import-report.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ImportReport {
  protected readonly imports = inject(LibraryImport);
  protected readonly firstFew = firstFew;
}
