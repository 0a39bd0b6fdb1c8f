import { ChangeDetectionStrategy, Component, computed, inject, signal } from "@angular/core";
import { FocusHere } from "../ui/focus-here.directive";
import { AuthStore } from "./auth";

/** Asks for a name the first time. The root component leaves it behind once there is a profile. */
@Component({
  selector: "wenu-sign-in",
  imports: [FocusHere],
  templateUrl: "./sign-in.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SignIn {
  protected readonly auth = inject(AuthStore);
  protected readonly name = signal("");
  protected readonly trimmed = computed(() => this.name().trim());

  protected async submit(): Promise<void> {
    if (this.trimmed()) await this.auth.signIn(this.trimmed());
  }
}
