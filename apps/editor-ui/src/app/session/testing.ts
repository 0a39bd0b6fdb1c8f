import { ApplicationRef, Injector, type ProviderToken, runInInjectionContext } from "@angular/core";
import type { PageDesign } from "@wenucraft/bridge";
import { vi } from "vitest";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { createUnsavedChanges } from "../state/page/unsaved-changes";
import { PLATFORM_BRIDGE, type PlatformBridge } from "../state/platform-bridge";
import { testDesign } from "../state/test-design";
import { BoardZoom } from "./board-zoom";
import { DesignSaver } from "./design-saver";
import { DesignSession } from "./design-session";
import { StatusLine } from "./status-line";

export const design = (id: string, more: Partial<PageDesign> = {}) => testDesign({ id, name: id, pages: [{ background: "stored" }], ...more });

/** A promise that is settled by hand, for an answer that is on its way. */
export function pending<T>() {
  let resolve!: (value: T) => void;
  let reject!: (error: Error) => void;
  const promise = new Promise<T>((yes, no) => [resolve, reject] = [yes, no]);
  return { promise, resolve, reject };
}

/** The session's services over a host and a canvas that stand in for the real ones; `drawn` is the background on that canvas. */
export function openSession(host: Partial<PlatformBridge> = {}) {
  const platform = Object.assign({
    loadDesign: vi.fn(async (id: string) => design(id)),
    saveDesign: vi.fn(async () => ({ saved: true, bytes: 2048 })),
    writeRecovery: vi.fn(async () => true),
    clearRecovery: vi.fn(async () => true as const),
    askUnsaved: vi.fn(async () => "cancel" as const),
  }, host);
  const canvas = { drawn: "stored" };
  const changes = createUnsavedChanges();
  const bridge = { ...changes, serialisePage: () => ({ elements: [], background: canvas.drawn, backgroundImage: null }), setGuides: vi.fn() };

  const store = new DesignStore();
  const status = new StatusLine();
  const provided: { provide: ProviderToken<unknown>; useValue: unknown }[] = [
    { provide: PLATFORM_BRIDGE, useValue: platform },
    { provide: CanvasBridge, useValue: bridge },
    { provide: DesignStore, useValue: store },
    { provide: StatusLine, useValue: status },
    { provide: BoardZoom, useValue: { fit: () => undefined } },
    { provide: ApplicationRef, useValue: { tick: () => undefined } },
  ];
  const saver = runInInjectionContext(Injector.create({ providers: provided }), () => new DesignSaver());
  const session = runInInjectionContext(Injector.create({ providers: [...provided, { provide: DesignSaver, useValue: saver }] }), () => new DesignSession());

  return {
    platform, saver, session, store, status, dirty: changes.dirty,
    edit(background: string): void {
      canvas.drawn = background;
      changes.markDirty();
    },
  };
}
