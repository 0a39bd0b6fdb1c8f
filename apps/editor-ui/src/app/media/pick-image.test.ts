/*
 * Checks how a chooser hands a picture back to the caller that asked for one. The setup gives a
 * fresh store with a one-page design and a mocked host to every test. A call to choose() opens the
 * chooser and returns a promise, which a taken picture, a cancel or a newer choose() settles.
 */
import { Injector, runInInjectionContext } from "@angular/core";
import type { PictureListRow } from "@wenucraft/bridge";
import { beforeEach, expect, test, vi } from "vitest";
import { DesignStore } from "../state/design-store";
import { PLATFORM_BRIDGE, type PlatformBridge } from "../state/platform-bridge";
import { testDesign } from "../state/test-design";
import { PickImage } from "./pick-image.service";

const row = { hash: "a", ext: "png", name: null } as PictureListRow;
const file = { ref: "", url: "wenu://a.png", mime: "image/png" };

let host: PlatformBridge;
let pick: PickImage;
beforeEach(() => {
  const store = new DesignStore();
  store.open(testDesign({ pages: [{}] }));
  // A null from addImage stands for a file dialog that was closed without a choice.
  host = { listPictures: async () => [row], usePicture: vi.fn(async () => file), addImage: vi.fn(async () => null) } as Partial<PlatformBridge> as PlatformBridge;
  const providers = [{ provide: DesignStore, useValue: store }, { provide: PLATFORM_BRIDGE, useValue: host }];
  pick = runInInjectionContext(Injector.create({ providers }), () => new PickImage());
});

test("a picture of the library answers the panel that asked, and closes the chooser", async () => {
  const chosen = pick.choose();
  await pick.takeFromLibrary(row);
  expect(await chosen).toEqual({ url: file.url, name: "picture.png", mime: "image/png" });
  expect(pick.open()).toBe(false);
});

test("a picture that was taken slowly and cancelled is not the next panel's", async () => {
  // A placeholder until the mocked call swaps in its own resolve, so the test decides when the
  // file arrives.
  let arrive = (_file: typeof file) => {};
  vi.mocked(host.usePicture!).mockImplementationOnce(() => new Promise((resolve) => (arrive = resolve)));
  const first = pick.choose();
  const taking = pick.takeFromLibrary(row);
  expect(pick.busy()).toBe(true);
  // Asking again answers the first panel with null and frees the chooser at once; the file that
  // arrives later must not settle this second promise.
  const second = pick.choose();
  expect(await first).toBeNull();
  expect(pick.busy()).toBe(false);
  arrive(file);
  await taking;
  expect(pick.open()).toBe(true);
  pick.cancel();
  expect(await second).toBeNull();
});

test("a failure and a cancelled file dialog leave the chooser open", async () => {
  void pick.choose();
  await pick.takeFromComputer();
  expect([pick.open(), pick.error()]).toEqual([true, null]);
  vi.mocked(host.addImage!).mockRejectedValueOnce(new Error("big.png is 40.0MB — the limit is 32MB"));
  await pick.takeFromComputer();
  expect([pick.open(), pick.busy(), pick.error()]).toEqual([true, false, "Could not add that picture: big.png is 40.0MB — the limit is 32MB"]);
});
