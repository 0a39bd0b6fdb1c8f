import type { WenuBridge } from "@wenucraft/bridge";
import { expect, test } from "vitest";
import { provideBridge } from "./platform-bridge";

test("forwards to the host what the host has", async () => {
  const asked: unknown[][] = [];
  const answer = (name: string) => (...args: unknown[]) => Promise.resolve(asked.push([name, ...args]));
  const host = { listDesigns: answer("listDesigns"), loadDesign: answer("loadDesign"), renameDesign: answer("renameDesign") };
  const bridge = provideBridge(host as unknown as WenuBridge);
  expect(bridge.saveDesign).toBeUndefined();
  await bridge.listDesigns();
  await bridge.listDesigns("tea", { limit: 5 });
  await bridge.renameDesign!("wenu_1", "Tea party");
  expect(asked).toEqual([["listDesigns", ""], ["listDesigns", "tea", { limit: 5 }], ["renameDesign", "wenu_1", "Tea party"]]);
});

test("without a host the library is empty and nothing opens", async () => {
  const bridge = provideBridge(undefined);
  expect(await bridge.listDesigns("tea")).toEqual([]);
  await expect(bridge.loadDesign("wenu_1")).rejects.toThrow("No host shell — run this through the desktop app.");
  expect(Object.keys(bridge)).toHaveLength(2);
});
