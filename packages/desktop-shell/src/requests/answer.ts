import type { Protocol } from "devtools-protocol";
import { bytesToSend, type Session } from "../browser/connection";
import type { SchemeResponse } from "../types";
import { readBody, REST_HEADER } from "./body";

export interface PageRequest {
  url: string;
  method: string;
  headers: Record<string, string>;
  /** The document or worker that asks; a window's own document has the window's id. */
  frame: string;
  /** The request is for a document, not for something in one. */
  navigation: boolean;
}

/** "pass" is for what the browser itself answers, such as its PDF viewer. */
export type Answer = SchemeResponse | "stop" | "pass";
export type Answerer = (request: PageRequest) => Answer | Promise<Answer>;

/** Answers every request of every page, frame and worker of a browser; none reaches a network. */
export async function answerRequests(browser: Session, answer: Answerer): Promise<void> {
  browser.on("Fetch.requestPaused", (event) => void respond(browser, event, answer));
  await browser.send("Fetch.enable", { patterns: [{ urlPattern: "*" }] });
}

async function respond(browser: Session, { requestId, request, frameId, resourceType }: Protocol.Fetch.RequestPausedEvent, answer: Answerer): Promise<void> {
  try {
    const headers = Object.fromEntries(Object.entries(request.headers).map(([name, value]) => [name.toLowerCase(), value]));
    const asker = resourceType === "Media" ? "player" : REST_HEADER in headers ? "fetch" : "other";
    delete headers[REST_HEADER];
    const response = await answer({ url: request.url, method: request.method, headers, frame: frameId, navigation: resourceType === "Document" });
    if (response === "pass") {
      await browser.send("Fetch.continueRequest", { requestId });
      return;
    }
    if (response === "stop") {
      await browser.send("Fetch.failRequest", { requestId, errorReason: resourceType === "Document" ? "Aborted" : "BlockedByClient" });
      return;
    }
    const { status, body, headers: answered } = await readBody(response, asker);
    await browser.send("Fetch.fulfillRequest", {
      requestId,
      responseCode: status,
      responseHeaders: Object.entries(answered).map(([name, value]) => ({ name, value })),
      body: bytesToSend(body),
    });
  } catch {
    // The page may have gone, or the answer could not be read to its end: the page sees a failed request.
    await browser.send("Fetch.failRequest", { requestId, errorReason: "Failed" }).catch(() => {});
  }
}
