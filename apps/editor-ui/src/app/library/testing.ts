import { type DestroyableInjector, Injector, type ProviderToken, runInInjectionContext } from "@angular/core";
import type { DesignListRow } from "@wenucraft/bridge";
import { DesignSaver } from "../session/design-saver";
import { DesignSession } from "../session/design-session";
import { StatusLine } from "../session/status-line";
import { PLATFORM_BRIDGE, type PlatformBridge } from "../state/platform-bridge";
import { DesignActions } from "./design-actions";
import { DesignListing } from "./design-listing";
import { LibraryImport } from "./library-import";

export const row = (id: string, more: Partial<DesignListRow> = {}): DesignListRow => ({
  id, name: id, width: 100, height: 100, pageCount: 1, origin: null, importedAt: "", snippet: null, cover: null, ...more,
});

/** The library screen's services over a host that stands in for the real one. */
export function openLibrary(host: Partial<PlatformBridge> = {}) {
  const status = new StatusLine();
  const session = { closeDeleted: () => undefined, opened: Promise.resolve<unknown>(true) };
  const provided: { provide: ProviderToken<unknown>; useValue: unknown }[] = [
    { provide: PLATFORM_BRIDGE, useValue: { listDesigns: async () => [], ...host } },
    { provide: StatusLine, useValue: status },
    { provide: DesignSaver, useValue: { rename: host.renameDesign } },
    { provide: DesignSession, useValue: session },
  ];
  const injectors: DestroyableInjector[] = [];
  const make = <T>(service: new () => T): T => {
    const injector = Injector.create({ providers: provided });
    injectors.push(injector);
    return runInInjectionContext(injector, () => new service());
  };
  const listing = make(DesignListing);
  provided.push({ provide: DesignListing, useValue: listing });
  return { status, session, listing, actions: make(DesignActions), imports: make(LibraryImport), leave: () => injectors.forEach((injector) => injector.destroy()) };
}
