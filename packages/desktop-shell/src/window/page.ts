/*
 * Drives one document over a browser session. `open` installs a script that runs in every new
 * document and leaves a port there; when the document's context appears, `enter` fetches that
 * port, and evaluating, emitting and drawing go through it. In the other direction the page calls
 * a binding, which `answer` turns into news or a bridge request and settles through the same port.
 * The current context is the shared state: each new document replaces it.
 */
import { randomBytes } from "node:crypto";
import type { Protocol } from "devtools-protocol";
import type { Connection, Session } from "../browser/connection";
import type { Drawn, PageNews } from "../page/port";
import { pageScript, schemeScript, type VisibleLook } from "../page/script";
import type { Sites } from "../requests/site";
import type { BridgeDefinition } from "../types";
import { INLINE, PagePort } from "./page-port";
import { prepareWorkers } from "./workers";

export interface PageSetup {
  bridge?: BridgeDefinition;
  /** What the shell draws over the page of a visible window; closing that asks first, and the shell answers. */
  visible: VisibleLook | null;
  sites: Sites;
}

/** The document shown in a window: loading it, evaluating in it and answering its bridge. */
export class Page {
  /**
   * Twelve random bytes give 24 hex digits, so the two globals hardly clash with a name that the
   * document uses itself.
   */
  private readonly names = { binding: `shell${randomBytes(12).toString("hex")}`, port: `shell${randomBytes(12).toString("hex")}` };
  /**
   * Changes only after a load has succeeded; a failed one leaves the earlier address.
   */
  address: string | null = null;
  onNews: (what: PageNews, detail: string) => void = () => {};
  private context: { id: string; number: number; port: Promise<PagePort> } | null = null;

  private constructor(readonly session: Session, readonly id: string, private readonly sites: Sites, private readonly visible: boolean, private readonly bridge?: BridgeDefinition) {}

  static async open(connection: Connection, sessionId: string, id: string, { bridge, visible, sites }: PageSetup): Promise<Page> {
    const session = connection.session(sessionId);
    const page = new Page(session, id, sites, visible !== null, bridge);
    // Both listeners come before `Runtime.enable`, which reports contexts that exist already as
    // events at once.
    session.on("Runtime.executionContextCreated", ({ context }) => page.enter(context));
    session.on("Runtime.bindingCalled", (event) => void page.answer(event));
    // `handle` stays behind: the page gets names only, and its calls come back through the
    // binding.
    const shape = bridge && { global: bridge.global, methods: bridge.methods, events: bridge.events, pathForFile: bridge.pathForFile };
    await Promise.all([
      session.send("Page.enable"),
      session.send("Page.setLifecycleEventsEnabled", { enabled: true }),
      session.send("Page.addScriptToEvaluateOnNewDocument", { source: pageScript({ names: page.names, inline: INLINE, schemes: sites.schemes, bridge: shape, visible }) }),
      session.send("Runtime.addBinding", { name: page.names.binding }),
      session.send("Runtime.enable"),
      prepareWorkers(connection, session, schemeScript(sites.schemes)),
    ]);
    return page;
  }

  /** Settles once the document has loaded. */
  async load(url: string): Promise<void> {
    // Listening starts before the navigation, or a quick document could have loaded unnoticed.
    const loaded = this.nextLoad();
    // When navigating fails, nobody awaits this promise any more; without a handler its rejection
    // would count as unhandled.
    loaded.catch(() => {});
    const { errorText } = await this.session.send("Page.navigate", { url });
    if (errorText) throw new Error(`The page could not be loaded: ${errorText}`);
    await loaded;
    this.address = url;
    // Nobody uses an invisible page, or goes back in it.
    if (!this.visible) return;
    await Promise.all([
      // A page may hold its window open only after a person has used it.
      this.session.send("Runtime.evaluate", { expression: "", userGesture: true }),
      this.forgetHistory(),
    ]);
  }

  /** On a busy computer a document has loaded a moment before the browser takes it for the window's page, and refuses until then. */
  private async forgetHistory(): Promise<void> {
    // Up to 101 tries with 20 ms between them, so about two seconds of waiting; any other error is
    // thrown at once.
    for (let triesLeft = 100; ; triesLeft -= 1) {
      try {
        return void (await this.session.send("Page.resetNavigationHistory"));
      } catch (error) {
        if (triesLeft === 0 || !(error as Error).message.includes("Not attached to an active page")) throw error;
        await new Promise((resolve) => setTimeout(resolve, 20));
      }
    }
  }

  async evaluate(expression: string, userGesture = false): Promise<unknown> {
    const { result, exceptionDetails } = await this.session.send("Runtime.evaluate", { expression, awaitPromise: true, userGesture });
    if (exceptionDetails) throw new Error(await this.messageOf(exceptionDetails));
    // Plain values come without an object id. NaN, Infinity and -0 have no JSON form and arrive as
    // text, which `Number` turns back.
    if (!result.objectId) return "unserializableValue" in result ? Number(result.unserializableValue) : result.value;
    const port = await this.port();
    // The value stays in the page as `this` and is packed there; only the packed message travels.
    const packed = await this.session.send("Runtime.callFunctionOn", {
      objectId: result.objectId,
      functionDeclaration: "function (port) { return port.pack(this); }",
      arguments: [{ objectId: port.objectId }],
    });
    // Lets the page free the value. Nobody waits for it, and a page that has gone meanwhile does
    // no harm.
    void this.session.send("Runtime.releaseObject", { objectId: result.objectId }).catch(() => {});
    if (packed.exceptionDetails) throw new Error(await this.messageOf(packed.exceptionDetails));
    return port.open(packed.result.value as string);
  }

  async emit(channel: string, payload: unknown): Promise<void> {
    const port = await this.port();
    // The message is finished before `emit` is called, since a large value's parts must have
    // reached the page first.
    await port.call("emit", channel, await port.message(payload));
  }

  async draw<K extends keyof Drawn>(what: K, ...args: Parameters<Drawn[K]>): Promise<Awaited<ReturnType<Drawn[K]>>> {
    const port = await this.port();
    return port.call(what, ...(args as never)) as Promise<Awaited<ReturnType<Drawn[K]>>>;
  }

  /** The page may do it only for a person. */
  async openChooser(): Promise<void> {
    // Evaluating nothing as a user gesture gives the document the activation that a file chooser
    // demands, so it has to come before the draw.
    await this.evaluate("", true);
    await this.draw("chooser");
  }

  private port(): Promise<PagePort> {
    if (!this.context) throw new Error("No page is loaded.");
    return this.context.port;
  }

  private nextLoad(): Promise<unknown> {
    // "init" names the loader of the new document, and only that loader's "load" counts. A late
    // "load" of the document before it finds null or another loader and is passed over.
    let loader: string | null = null;
    return this.session.next("Page.lifecycleEvent", ({ name, frameId, loaderId }) => {
      if (frameId !== this.id) return false;
      if (name === "init") loader = loaderId;
      return name === "load" && loaderId === loader;
    });
  }

  private enter({ uniqueId, id, auxData }: Protocol.Runtime.ExecutionContextDescription): void {
    const { isDefault, frameId } = auxData as { isDefault: boolean; frameId: string };
    // Contexts of inner frames and isolated worlds are left out; they would otherwise replace the
    // document's own.
    if (!isDefault || frameId !== this.id) return;
    const port = this.findPort(uniqueId);
    // Keeps a failed search from being an unhandled rejection; whoever awaits the port later still
    // gets the error.
    port.catch(() => {});
    this.context = { id: uniqueId, number: id, port };
  }

  /** Takes the port out of the page's reach. */
  private async findPort(uniqueContextId: string): Promise<PagePort> {
    const name = JSON.stringify(this.names.port);
    // The unique id ties the evaluation to this very document: if another has replaced it, the
    // call fails instead of taking the wrong port.
    const { result } = await this.session.send("Runtime.evaluate", {
      expression: `(() => { const port = globalThis[${name}]; delete globalThis[${name}]; return port; })()`,
      uniqueContextId,
    });
    if (!result.objectId) throw new Error("The page can't be reached.");
    return new PagePort(this.session, this.sites, result.objectId);
  }

  /** Only the window's own document is heard, no frame in it. */
  private async answer({ name, payload, executionContextId }: Protocol.Runtime.BindingCalledEvent): Promise<void> {
    // Kept for the whole answer, so that the reply goes to the document that asked even if another
    // loads while the bridge works.
    const context = this.context;
    if (name !== this.names.binding || !context || executionContextId !== context.number) return;
    // The first line holds request number, kind and channel, parted by spaces; the packed
    // arguments follow. Number 0 marks news, which gets no reply.
    const end = payload.indexOf("\n");
    const [request = "", kind = "", channel = ""] = payload.slice(0, end).split(" ");
    if (request === "0") return this.onNews(kind as PageNews, channel);
    try {
      const port = await context.port;
      let message: string;
      let failed = false;
      // What the bridge throws, or an answer that can't be packed, goes to the page as text with
      // `failed` set. The outer `try` takes only what goes wrong in reaching the page.
      try {
        const answer = kind === "path" ? await this.pathOf(port, Number(request)) : await this.bridge?.handle(channel, (await port.open(payload.slice(end + 1))) as unknown[]);
        message = await port.message(answer);
      } catch (error) {
        failed = true;
        message = await port.message(error instanceof Error ? error.message : String(error));
      }
      await port.call("settle", Number(request), message, failed);
    } catch {
      // The page that asked is gone.
    }
  }

  private async pathOf(port: PagePort, request: number): Promise<string> {
    const { result } = await this.session.send("Runtime.callFunctionOn", {
      objectId: port.objectId,
      functionDeclaration: "function (request) { return this.file(request); }",
      arguments: [{ value: request }],
    });
    // The browser names the object's class, so any other value that the page passed is refused
    // before a path is asked for.
    if (result.className !== "File" || !result.objectId) throw new Error("That is not a file.");
    return (await this.session.send("DOM.getFileInfo", { objectId: result.objectId })).path;
  }

  private async messageOf({ exception, text }: Protocol.Runtime.ExceptionDetails): Promise<string> {
    // A thrown text or number has no object id: `throw "no"` gives "no". For an object the page
    // itself reads the message, or turns the whole into text when it has none.
    if (!exception?.objectId) return exception ? String(exception.value) : text;
    const { result } = await this.session.send("Runtime.callFunctionOn", {
      objectId: exception.objectId,
      functionDeclaration: "function () { return String(this.message ?? this); }",
    });
    return String(result.value);
  }
}
