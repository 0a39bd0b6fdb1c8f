import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, expect, test } from "vitest";
import { download } from "./download";

let server: Server;
let base: string;

beforeAll(async () => {
  server = createServer((request, response) => {
    const [, route = "", count = "0"] = (request.url ?? "").split("/");
    const answer = (type: string, body: string | Buffer) => response.writeHead(200, { "content-type": type }).end(body);
    if (route === "picture") answer("image/png", Buffer.from([0x89, 0x50, 0x4e, 0x47]));
    else if (route === "svg") answer("image/svg+xml", '<?xml version="1.0"?><!-- <html> --><!DOCTYPE svg><svg/>');
    else if (route === "login") answer("text/html; charset=utf-8", "Please sign in");
    else if (route === "disguised") answer("image/png", "\ufeff \n<!-- hello -->\n<!DOCTYPE html><title>Sign in</title>");
    else if (route === "empty") answer("image/png", "");
    else if (route === "hop") response.writeHead(302, { location: count === "1" ? "/picture" : `/hop/${Number(count) - 1}` }).end();
    else if (route === "out") response.writeHead(302, { location: "file:///etc/passwd" }).end();
    else if (route === "slow") response.writeHead(200, { "content-type": "image/png" }).write("a");
    else if (route === "broken") response.writeHead(200, { "content-length": "100" }).write("a", () => response.destroy());
    else response.writeHead(route === "forbidden" ? 403 : 404).end("no");
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  base = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

test("a file arrives with its type, also after redirects", async () => {
  const { bytes, contentType } = await download(`${base}/hop/5`);
  expect([bytes.length, contentType]).toEqual([4, "image/png"]);
  expect((await download(`${base}/svg`)).bytes.length).toBeGreaterThan(0);
});

test.each([
  ["/missing", "no longer on the server"],
  ["/forbidden", "server said 403"],
  ["/login", "a web page came in its place"],
  ["/disguised", "a web page came in its place"],
  ["/empty", "the file is empty"],
  ["/hop/6", "redirected too often"],
  ["/out", "not a web address"],
  ["/slow", "timed out"],
  ["/broken", "no connection"],
])("%s: %s", async (path, message) => {
  await expect(download(base + path, 500)).rejects.toThrow(message);
});

test("only web addresses are fetched", async () => {
  await expect(download("file:///etc/passwd")).rejects.toThrow("not a web address");
  await expect(download("http://127.0.0.1:1/x")).rejects.toThrow("no connection");
});
