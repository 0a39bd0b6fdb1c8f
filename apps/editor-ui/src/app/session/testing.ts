/*
 * Builds the session's services for tests without an Angular application, and makes designs and
 * hand-settled promises to feed them. openSession wires real services, among them the store, the
 * saver and the page commands, to a host and a canvas made of plain objects. A test changes the
 * canvas through edit, calls a command, then reads the store or the host's mocks. The same
 * instances that the services use are returned, so a test can also replace a bridge method halfway
 * through.
 */
import { ApplicationRef, Injector, type ProviderToken, runInInjectionContext } from "@angular/core";
import type { PageDesign } from "@wenucraft/bridge";
import type { ElementRecord } from "@wenucraft/design-format";
import { vi } from "vitest";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { createUnsavedChanges } from "../state/page/unsaved-changes";
import { FontRegistry } from "../state/fonts/font-registry";
import { PLATFORM_BRIDGE, type PlatformBridge } from "../state/platform-bridge";
import { testDesign } from "../state/test-design";
import { BoardZoom } from "./board-zoom";
import { DesignSaver } from "./design-saver";
import { DesignSession } from "./design-session";
import { PageCommands } from "./page-commands";
import { StatusLine } from "./status-line";

export const design = (id: string, more: Partial<PageDesign> = {}) => testDesign({ id, name: id, pages: [{ background: "stored" }], ...more });

/** A promise that is settled by hand, for an answer that is on its way. */
export function pending<T>() {
  let resolve!: (value: T) => void;
  let reject!: (error: Error) => void;
  // The executor runs before the constructor returns, so both functions are set by the time they
  // are handed out.
  const promise = new Promise<T>((yes, no) => [resolve, reject] = [yes, no]);
  return { promise, resolve, reject };
}

/** The session's services over a host and a canvas that stand in for the real ones; `drawn` is the background on that canvas. */
export function openSession(host: Partial<PlatformBridge> = {}) {
  // The host's entries are copied last and win over these defaults. askDeletePage has no default,
  // so without one from the test deletePage asks nothing, even for a page with elements.
  const platform = Object.assign({
    loadDesign: vi.fn(async (id: string) => design(id)),
    saveDesign: vi.fn(async () => ({ saved: true, bytes: 2048 })),
    writeRecovery: vi.fn(async () => true),
    clearRecovery: vi.fn(async () => true as const),
    askUnsaved: vi.fn(async () => "cancel" as const),
  }, host);
  // One object for the whole session: edit changes it in place, and serialisePage reads it anew at
  // each call.
  const canvas = { drawn: "stored", elements: [] as ElementRecord[] };
  const store = new DesignStore();
  const changes = createUnsavedChanges(store);
  const bridge = { ...changes, isUnderWay: () => false, allDone: vi.fn(async () => undefined as void), serialisePage: () => ({ elements: canvas.elements, background: canvas.drawn, backgroundImage: null }), setGuides: vi.fn() };

  const status = new StatusLine();
  const provided: { provide: ProviderToken<unknown>; useValue: unknown }[] = [
    { provide: PLATFORM_BRIDGE, useValue: platform },
    { provide: CanvasBridge, useValue: bridge },
    { provide: DesignStore, useValue: store },
    { provide: StatusLine, useValue: status },
    { provide: BoardZoom, useValue: { fit: () => undefined } },
    { provide: FontRegistry, useValue: { setLibrary: () => undefined } },
    { provide: ApplicationRef, useValue: { tick: () => undefined } },
  ];
  // The saver needs an injector to be built in, and the page commands need the saver. It is
  // therefore made first and then provided as a value, so that the commands and the test hold the
  // same one.
  const saver = runInInjectionContext(Injector.create({ providers: provided }), () => new DesignSaver());
  const services = Injector.create({ providers: [...provided, { provide: DesignSaver, useValue: saver }] });
  const session = runInInjectionContext(services, () => new DesignSession());
  const pages = runInInjectionContext(services, () => new PageCommands());

  return {
    platform, bridge, saver, session, pages, store, status, dirty: changes.dirty,
    // Leaves the store's page alone: the new content is there for the next serialisePage. Without
    // a second argument the elements are emptied, so edit("red") also clears an earlier rect.
    edit(background: string, elements: ElementRecord[] = []): void {
      Object.assign(canvas, { drawn: background, elements });
      changes.markDirty();
    },
  };
}
