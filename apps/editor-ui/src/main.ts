import { provideZonelessChangeDetection } from "@angular/core";
import { bootstrapApplication } from "@angular/platform-browser";
import { App } from "./app/app";
import { onlyReadable } from "./app/state/added-files";
import { PLATFORM_BRIDGE, provideBridge } from "./app/state/platform-bridge";
import { holdBackStrayPresses } from "./app/ui/double-clicks";
import { leaveKeyboardToPage } from "./app/ui/mouse-and-keyboard";
import { holdBackOtherButtons, makeUpMissedReleases } from "./app/ui/other-buttons";

holdBackOtherButtons(window);
makeUpMissedReleases(window);
holdBackStrayPresses(document);
leaveKeyboardToPage(document);

// The bridge belongs to the whole application: services that live in its root use it too.
bootstrapApplication(App, {
  providers: [provideZonelessChangeDetection(), { provide: PLATFORM_BRIDGE, useFactory: () => onlyReadable(provideBridge()) }],
}).catch((error: unknown) => console.error(error));
