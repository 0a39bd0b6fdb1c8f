import { createSocket } from "node:dgram";
import { once } from "node:events";
import { connect, createServer } from "node:net";
import { networkInterfaces } from "node:os";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type TestShell, testShell } from "./shell";

/** Listens on every address, for anything at all. */
const reached: string[] = [];
const tcp = createServer((socket) => {
  reached.push("a connection");
  socket.on("error", () => {}).destroy();
});
const udp = createSocket("udp4", () => reached.push("a datagram"));
let port: number;
let run: TestShell;
const asked: string[] = [];

beforeAll(async () => {
  await once(tcp.listen(0), "listening");
  port = (tcp.address() as { port: number }).port;
  await new Promise<void>((bound) => udp.bind(port, bound));
  run = await testShell();
  run.shell.filterRequests((url) => (asked.push(url), false));
});
afterAll(async () => {
  await run.end();
  tcp.close();
  udp.close();
});

const outside = Object.values(networkInterfaces()).flat().find((address) => address?.family === "IPv4" && !address.internal)?.address;
const hosts = ["127.0.0.1", "localhost", ...(outside ? [outside] : [])];

/** Every way out that a page has, tried at once. */
const tryAll = (host: string) => `(async () => {
  const http = "http://${host}", https = "https://${host}", ws = "ws://${host}";
  const element = (name, members) => document.body.append(Object.assign(document.createElement(name), members));
  const worker = (source) => URL.createObjectURL(new Blob([source], { type: "text/javascript" }));
  const tries = {
    fetch: () => fetch(http), secure: () => fetch(https), posted: () => fetch(http, { method: "POST", mode: "no-cors", body: "x" }),
    beacon: () => navigator.sendBeacon(http, "x"),
    events: () => new EventSource(http),
    request: () => { const request = new XMLHttpRequest(); request.open("GET", http); request.send(); },
    picture: () => element("img", { src: http }), frame: () => element("iframe", { src: http }), script: () => element("script", { src: https }),
    style: () => element("link", { rel: "stylesheet", href: http }), film: () => element("video", { src: http }),
    preconnect: () => element("link", { rel: "preconnect", href: https }), lookup: () => element("link", { rel: "dns-prefetch", href: http }),
    prefetch: () => element("link", { rel: "prefetch", href: http }),
    form: () => { element("form", { action: http, method: "post", target: "_blank", id: "form" }); document.forms.form.submit(); },
    navigation: () => { location.href = http; }, window: () => open(http), ping: () => { const link = Object.assign(document.createElement("a"), { href: "#a", ping: http }); link.click(); },
    socket: () => new WebSocket(ws), secureSocket: () => new WebSocket("wss://${host}"),
    worker: () => new Worker(worker("fetch('" + http + "'); new WebSocket('" + ws + "')")),
    sharedWorker: () => new SharedWorker(worker("fetch('" + http + "'); new WebSocket('" + ws + "')")),
    transport: () => new WebTransport(https),
    call: async () => {
      const call = new RTCPeerConnection({ iceServers: [{ urls: "stun:${host}" }, { urls: ["turn:${host}?transport=udp", "turn:${host}?transport=tcp", "turns:${host}"], username: "a", credential: "b" }] });
      call.createDataChannel("x");
      await call.setLocalDescription(await call.createOffer());
    },
  };
  for (const attempt of Object.values(tries)) {
    try { Promise.resolve(attempt()).catch(() => {}); } catch {}
  }
})()`;

test.each([true, false])("no page reaches a network by any way (visible: %s)", async (visible) => {
  const window = await run.open("<body>", { visible });
  asked.splice(0);
  for (const host of hosts) await window.evaluate(tryAll(`${host}:${port}`));
  await new Promise((done) => setTimeout(done, 3000));
  expect(reached).toEqual([]);
  // The page is still there, and what it asked for was counted.
  expect(await window.evaluate("document.forms.length")).toBeGreaterThan(0);
  for (const host of hosts) expect(asked).toEqual(expect.arrayContaining([`http://${host}:${port}/`, `https://${host}:${port}/`]));
});

test("the server would have noticed", async () => {
  await once(connect(port), "close");
  expect(reached).toEqual(["a connection"]);
});
