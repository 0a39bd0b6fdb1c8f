import type { SchemeHandler, SchemeRequest } from "../types";
import type { Answer, Answerer, PageRequest } from "./answer";
import type { Sites } from "./site";

export interface Routes {
  sites: Sites;
  schemes: Record<string, SchemeHandler>;
  /** Whether a document may be shown in this frame: a window shows only what the shell loads into it. */
  mayNavigate(frame: string, url: string): boolean;
  mayLeave(url: string): boolean;
}

/** Sends each request to the site, the scheme's handler or the filter. */
export function route({ sites, schemes, mayNavigate, mayLeave }: Routes): Answerer {
  return async (request) => {
    const { url } = request;
    if (request.navigation && !mayNavigate(request.frame, url)) return "stop";
    const scheme = url.slice(0, url.indexOf(":")).toLowerCase();
    if (schemes[scheme]) return fromScheme(schemes[scheme], url, request);
    if (scheme !== "http" && scheme !== "https") return "pass";
    const parsed = new URL(url);
    if (!sites.owns(parsed)) return mayLeave(url) ? fetchFor(request) : "stop";
    // The page's script turns scheme://host/path into a path of the page's own address.
    const inner = url.slice(parsed.origin.length + 1);
    const handler = schemes[/^([a-z][a-z\d+.-]*):\/\//i.exec(inner)?.[1]?.toLowerCase() ?? ""];
    return handler ? fromScheme(handler, inner, request) : sites.answer(parsed);
  };
}

/** Opened as a document, a file runs no script and belongs to no address. */
async function fromScheme(handler: SchemeHandler, url: string, { method, headers }: PageRequest): Promise<Answer> {
  const request: SchemeRequest = { url, method, headers };
  const response = await handler(request);
  return { ...response, headers: { ...response.headers, "content-security-policy": "sandbox", "x-content-type-options": "nosniff" } };
}

/** The browser itself reaches no network: what may pass is fetched for it. */
async function fetchFor({ url, method, headers }: PageRequest): Promise<Answer> {
  const response = await fetch(url, { method, headers, redirect: "manual" });
  const answered = Object.fromEntries(response.headers);
  // The body has been unpacked already.
  delete answered["content-encoding"];
  delete answered["content-length"];
  return { status: response.status, headers: answered, body: new Uint8Array(await response.arrayBuffer()) };
}
