import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { afterAll, beforeAll, expect, test } from "vitest";
import { schemeHandler } from "./scheme";

let folder: string;
let ask: (path: string, range?: string) => Promise<{ status: number; headers: Record<string, string>; body: string }>;

beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), "wenu-scheme-"));
  for (const name of ["library", "library-of-another", "app/icons"]) mkdirSync(join(folder, name), { recursive: true });
  writeFileSync(join(folder, "library", "digits.PNG"), "0123456789");
  writeFileSync(join(folder, "library", "empty.json"), "");
  writeFileSync(join(folder, "library", "a b.txt"), "blank");
  writeFileSync(join(folder, "library-of-another", "secret.txt"), "secret");
  writeFileSync(join(folder, "secret.txt"), "secret");
  writeFileSync(join(folder, "app/icons", "icon.svg"), "<svg/>");
  const handle = schemeHandler({ app: join(folder, "app"), vault: join(folder, "library") });
  ask = async (path, range) => {
    const { status, headers, body } = await handle({ url: `wenu://${path}`, method: "GET", headers: range === undefined ? {} : { range } });
    return { status, headers, body: typeof body === "string" ? body : body ? await text(body as NodeJS.ReadableStream) : "" };
  };
});
afterAll(() => rmSync(folder, { recursive: true, force: true }));

test.each([
  [undefined, 200, "0123456789", undefined],
  ["bytes=0-", 206, "0123456789", "bytes 0-9/10"],
  ["bytes=2-4", 206, "234", "bytes 2-4/10"],
  ["bytes=8-500", 206, "89", "bytes 8-9/10"],
  ["bytes=-3", 206, "789", "bytes 7-9/10"],
  ["bytes=-500", 206, "0123456789", "bytes 0-9/10"],
  ["bytes=-0", 416, "", "bytes */10"],
  ["bytes=10-", 416, "", "bytes */10"],
  ["bytes=5-2", 416, "", "bytes */10"],
  ["bytes=0-1,4-5", 200, "0123456789", undefined],
  ["bytes= 2-4", 200, "0123456789", undefined],
  ["bytes=-", 200, "0123456789", undefined],
])("range %s answers %i", async (range, status, body, contentRange) => {
  const answer = await ask("vault/digits.PNG?v=17", range);
  expect(answer).toMatchObject({ status, body });
  expect(answer.headers["content-range"]).toBe(contentRange);
  expect(answer.headers["content-type"]).toBe("image/png");
  if (status !== 416) expect(answer.headers["content-length"]).toBe(String(body.length));
});

test("an empty file is answered whole, whatever range is asked for", async () => {
  const answer = await ask("vault/empty.json", "bytes=0-5");
  expect(answer).toMatchObject({ status: 200, body: "" });
  expect(answer.headers["content-length"]).toBe("0");
});

test.each([
  ["app/icons/icon.svg", "<svg/>"],
  ["elsewhere/digits.PNG", "0123456789"],
  ["vault/a%20b.txt", "blank"],
])("%s is found", async (path, body) => {
  expect(await ask(path)).toMatchObject({ status: 200, body });
});

test.each([
  "vault/none.png",
  "vault/",
  "vault/%E0%A4%A",
  "vault/..%2fsecret.txt",
  "vault/%2e%2e/secret.txt",
  "vault/..%2flibrary-of-another/secret.txt",
  "vault/..%2f..%2f..%2f..%2f..%2fetc/passwd",
  "vault/digits.PNG%00.txt",
  "app/..%2flibrary/digits.PNG",
])("%s is not found", async (path) => {
  expect(await ask(path)).toMatchObject({ status: 404, body: "not found" });
});
