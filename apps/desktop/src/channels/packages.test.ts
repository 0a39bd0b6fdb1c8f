import { readFileSync, writeFileSync } from "node:fs";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import type { ImportedDesign } from "@wenucraft/bridge";
import { readPackage } from "@wenucraft/package-io";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { documentOf, FONT_ID, hashOf, image, label, packageOf, picture, pictureRef } from "../../tests/designs";
import { headlessApp, type HeadlessApp } from "../../tests/headless";
import { CameIn } from "../recovery/came-in";
import { packageFromOrvaneExport } from "../shop-import/shop-package";
import { download } from "../shop-import/download";

let run: HeadlessApp;
let server: Server;
let shop: string;
let asked: string[];

beforeEach(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = headlessApp();
  asked = [];
  server = createServer((request, response) => {
    const url = request.url ?? "";
    asked.push(url);
    if (url.startsWith("/login")) response.writeHead(200, { "content-type": "text/html" }).end("<html>Sign in</html>");
    else if (url.startsWith("/slow")) response.writeHead(200, { "content-type": "image/png" }).write("a");
    else if (url.startsWith("/missing")) response.writeHead(404).end();
    else response.writeHead(200, { "content-type": url.includes("font") ? "font/ttf" : "image/png" }).end(picture(url.length));
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  shop = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterEach(() => {
  server.closeAllConnections();
  server.close();
  run.close();
  vi.restoreAllMocks();
});

function write(name: string, content: unknown): string {
  const file = join(run.folder, name);
  writeFileSync(file, content instanceof Uint8Array ? content : JSON.stringify(content));
  return file;
}

const shopExport = (urls: string[], more = {}) => ({
  format: "orvane-design",
  design: { _id: 42, canvas_width: 500, canvas_height: 700, pages: [{ page_num: 1, elements: [...urls.map(image), label("Ana", FONT_ID)] }], ...more },
  fontUrls: { [FONT_ID]: `${shop}/font.ttf` },
});

test("what the shop still has is stored; a missing picture, a login page and a slow file are named", async () => {
  const urls = ["/a.png", "/design/view-svg/b.png?x=1", "/c.png?x=1", "/missing/d%20e.png", "/login/f.png", "/slow/g.png"].map((path) => shop + path);
  const steps: number[][] = [];
  const { bytes, missing } = await packageFromOrvaneExport(write("Invitation.ORVANE.JSON", shopExport(urls)), (_step, done, total) => steps.push([done, total]), (url) => download(url, url.includes("/slow/") ? 400 : undefined));
  expect(missing).toEqual(["d e.png (no longer on the server)", "f.png (a web page came in its place)", "g.png (timed out)"]);
  expect(steps).toEqual([[1, 6], [2, 6], [3, 6]]);
  expect(asked).toEqual(expect.arrayContaining(["/design/view-svg/b.png", "/c.png?x=1", "/font.ttf"]));

  const { manifest, document, license } = readPackage(bytes);
  expect(manifest).toMatchObject({ name: "Invitation", origin: { source: "orvane", designId: "42" } });
  expect(document).not.toHaveProperty("sizeSource");
  expect(document.pages[0]!.elements.map(({ src }) => src?.split("/")[0])).toEqual(["assets", "assets", "assets", "http:", "http:", "http:", undefined]);
  expect(license).toMatchObject({ resale: "unspecified", fontRedistribution: { [FONT_ID]: "unknown" } });
});

test("each file of an import has its own result, and the end is told before the covers are drawn", async () => {
  const files = [
    write("good.wenu", packageOf("wenu_good", documentOf("Good", [[image(pictureRef(picture(1)))]]), { [pictureRef(picture(1))]: picture(1) })),
    write("bad.wenu", Buffer.from("no zip")),
    write("shop.json", shopExport([`${shop}/a.png`])),
    write("other.json", { format: "something", design: { pages: [] } }),
    write("gone.json", { design: { pages: [{ elements: [image("http://127.0.0.1:1/a.png")] }] } }),
  ];
  run.app.exporters.generateCovers = async ({ ids, resolve }) => {
    expect(run.events.at(-1)).toEqual(["import:progress", null]);
    return { made: ids.filter((id) => resolve(id)).length, failed: 0 };
  };
  const results = (await run.request("design:import", files))!;
  expect(results).toMatchObject([
    { file: "good.wenu", path: files[0], ok: true, id: "wenu_good", name: "Good", assetsAdded: 1, replaced: false, covered: true },
    { file: "bad.wenu", ok: false, error: expect.stringMatching(/^not a readable \.wenu archive/), retryable: false },
    { file: "shop.json", ok: true, name: "shop", covered: true },
    { ok: false, error: "not a orvane export: expected a file from orvane’s Templates → Export", retryable: false },
    { ok: false, error: expect.stringMatching(/^no internet connection — .*choose Retry\.$/), retryable: true },
  ]);
  expect(results[2]).not.toHaveProperty("missing");
  expect(run.events[0]).toEqual(["import:progress", { file: "good.wenu", index: 0, count: 5, step: "Reading", done: 0, total: 0 }]);
});

test("what is in when the app is closed during an import gets its cover at the next start", async () => {
  const files = ["one", "two"].map((id) => write(`${id}.wenu`, packageOf(id, documentOf(id, [[]]))));
  const takeIn = run.vault.importPackage.bind(run.vault);
  const due: string[][] = [];
  vi.spyOn(run.vault, "importPackage").mockImplementation((...given) => {
    due.push(run.vault.coversDue());
    return takeIn(...given);
  });
  await run.request("design:import", files);
  expect(due).toEqual([[], ["one"]]);
});

test("a retry takes the place of the design that came incomplete; covers that fail undo nothing", async () => {
  const broken = write("card.json", shopExport([`${shop}/a.png`, `${shop}/missing/b.png`]));
  const [first] = (await run.request("design:import", [broken]))!;
  expect(first).toMatchObject({ ok: true, missing: ["b.png (no longer on the server)"] });
  const { id } = first as { id: string };
  await run.request("design:tags", id, ["Party "]);

  run.app.exporters.generateCovers = async () => Promise.reject(new Error("no window"));
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const again = write("card.json", shopExport([`${shop}/a.png`]));
  expect(await run.request("design:import", [again], { replaceId: id })).toMatchObject([{ ok: true, id, replaced: true, covered: false }]);
  expect([await run.request("vault:count"), await run.request("design:tags", id)]).toEqual([1, ["party"]]);

  // With two files nobody could say which of them takes the place.
  await run.request("design:import", [again, write("b.wenu", packageOf("b", documentOf("B", [[]])))], { replaceId: id });
  expect(await run.request("vault:count")).toBe(3);
});

test("a package lets the person's own work be: what was saved, what wasn't yet, and what is open", async () => {
  const card = write("card.wenu", packageOf("wenu_card", documentOf("Card", [[]])));
  await run.request("design:import", [card]);
  const open = await run.request("vault:open", "wenu_card");
  await run.request("vault:save", "wenu_card", { ...open, name: "Saved" });
  await run.request("recovery:write", "wenu_card", { ...open, name: "Unsaved" });

  const drawn: string[] = [];
  run.app.exporters.generateCovers = async ({ ids }) => ({ made: drawn.push(...ids), failed: 0 });
  const { kept } = (await run.request("design:import", [card]))![0] as ImportedDesign;
  expect(kept?.name).toBe("Saved copy");
  expect(drawn).toContain(kept?.id);
  expect(await run.request("recovery:list")).toMatchObject([kept!]);

  // The editor has shown the former design all the time.
  await run.request("vault:save", "wenu_card", { ...open, name: "Open" });
  await run.request("vault:save", "wenu_card", { ...open, name: "Open" });
  expect(run.vault.list().map(({ name }) => name).sort()).toEqual(["Card copy", "Open", "Saved copy"]);
  expect(await run.request("recovery:list")).toEqual([]);
});

test.each<[string, (card: string) => Promise<void>]>([
  ["when the first save fails", async (card) => {
    await run.request("design:import", [card]);
    vi.spyOn(run.vault, "duplicate").mockImplementationOnce(() => { throw new Error("The disk is full."); });
    await expect(run.request("vault:save", "wenu_card", documentOf("Open", [[]]))).rejects.toThrow("full");
  }],
  ["after a crash", async (card) => {
    await run.request("design:import", [card]);
    await run.request("recovery:write", "wenu_card", documentOf("Open", [[]]));
    Object.assign(run.app, { cameIn: new CameIn(run.vault) });
    run.will.answer = [0];
    await run.request("recovery:offer", "wenu_card");
  }],
  ["when it came while the person was asked about unsaved work", async (card) => {
    await run.request("recovery:write", "wenu_card", documentOf("Open", [[]]));
    run.app.mainWindow!.messageBox = async () => {
      await run.request("design:import", [card]);
      return 0;
    };
    await run.request("recovery:offer", "wenu_card");
  }],
])("a package that came in under the open design stays beside what is saved: %s", async (_, work) => {
  const card = (name: string) => write("card.wenu", packageOf("wenu_card", documentOf(name, [[]])));
  await run.request("design:import", [card("Card")]);
  await run.request("vault:open", "wenu_card");
  await work(card("Newer"));
  await run.request("vault:save", "wenu_card", documentOf("Open", [[]]));
  expect(run.vault.list().map(({ name }) => name)).toEqual(expect.arrayContaining(["Open", "Newer copy"]));
});

test("a design that was imported again is opened and saved without a further copy", async () => {
  const card = write("card.wenu", packageOf("wenu_card", documentOf("Card", [[]])));
  for (let times = 0; times < 2; times++) await run.request("design:import", [card]);
  await run.request("vault:save", "wenu_card", await run.request("vault:open", "wenu_card"));
  expect(run.vault.count()).toBe(1);
});

test("unsaved work outlives the import of a backup that was made after it", async () => {
  await run.request("design:import", [write("card.wenu", packageOf("wenu_card", documentOf("Card", [[]])))]);
  await run.request("recovery:write", "wenu_card", await run.request("vault:open", "wenu_card"));
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 1000 });
  run.app.seams.forcedExportPath = join(run.folder, "backup.wenu");
  await run.request("design:export", "wenu_card");
  vi.useRealTimers();
  await run.request("design:import", [run.app.seams.forcedExportPath]);
  expect(await run.request("recovery:list")).toMatchObject([{ id: "wenu_card" }]);
});

test("a package leaves without the shop's fonts, with the person's name and the design's terms", async () => {
  const font = Buffer.from("font");
  const ref = `assets/fonts/${hashOf(font)}.ttf`;
  run.vault.importPackage(packageOf("a", documentOf("Ana & Luca!", [[label("Ana", FONT_ID)]], { fonts: { [FONT_ID]: ref } }), { [ref]: font }, undefined, { source: "orvane" }));
  await run.request("auth:signIn", "Mia");
  run.will.choose = [join(run.folder, "out")];
  const report = await run.request("design:export", "a");
  expect(run.asked.dialogs[0]).toMatchObject({ title: "Export design", defaultPath: expect.stringMatching(/\/Ana_Luca_\.wenu$/) });
  expect(report).toMatchObject({ path: join(run.folder, "out.wenu"), fonts: 0, fontsOmitted: [FONT_ID], fontsOmittedNames: [FONT_ID] });
  const { license, assets } = readPackage(readFileSync(report!.path));
  expect(license).toMatchObject({ author: "Mia", resale: "forbidden", notes: expect.stringMatching(/^Bought on orvane/), fontRedistribution: { [FONT_ID]: "forbidden" } });
  expect(assets.size).toBe(0);
  await expect(run.request("design:export", "none")).rejects.toThrow("design not found");
});

test.each([
  ["Привет, Anna", "Привет_Anna"],
  ["生日快乐", "生日快乐"],
  ["วันเกิดน้ำใจ", "วันเกิดน้ำใจ"],
  ["한글".repeat(40), "한글".repeat(30)],
])("a package of %j is proposed as %s.wenu", async (name, proposed) => {
  run.vault.importPackage(packageOf("a", documentOf(name, [[]])));
  run.will.choose = [null];
  await run.request("design:export", "a");
  expect(run.asked.dialogs[0]!.defaultPath).toMatch(new RegExp(`/${proposed}\\.wenu$`));
});
