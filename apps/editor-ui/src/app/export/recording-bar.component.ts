import { ChangeDetectionStrategy, Component, inject, signal } from "@angular/core";
import type { VideoProgress } from "@wenucraft/bridge";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { recordingProgress } from "./recording-progress";

/** Shows any recording that the main process reports, whoever asked for it. */
@Component({
  selector: "wenu-recording-bar",
  template: `
    @if (reported(); as progress) {
      @let shown = show(progress);
      <div class="recording" role="status">
        <div class="bar"><span [style.width.%]="shown.percent"></span></div>
        <p>{{ shown.text }}</p>
      </div>
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RecordingBar {
  protected readonly reported = signal<VideoProgress | null>(null);
  protected readonly show = recordingProgress;

  constructor() {
    inject(PLATFORM_BRIDGE).onExportProgress?.((progress) => this.reported.set(progress));
  }
}
