/** Where addresses of the schemes stand in markup and style sheets. */
export function addressPattern(schemes: string[]): string {
  // The group takes what stands before an address, such as ` src="` or `url(`, and the address
  // itself is only looked ahead at. A replacement of `$1` plus a prefix therefore puts the prefix
  // between the two and leaves the address whole.
  return `((?:\\s(?:src|href|poster|data)\\s*=\\s*|url\\(\\s*)(?:["']|&quot;)?)(?=(?:${schemes.join("|")})://)`;
}

/**
 * Lets pages use an application's own schemes as they use http: the engine knows no such scheme, so `scheme://host/path`
 * loads from the page's own address, as a path there, and reads back as it was written.
 * Runs in pages and workers, as text: it may use nothing from outside itself.
 */
export function installSchemeUrls(schemes: string[], pattern: string, restHeader: string): void {
  type Method = (this: unknown, ...args: unknown[]) => unknown;
  const base = `${globalThis.origin}/`;
  const written = schemes.map((scheme) => `${scheme}://`);
  const stored = written.map((start) => base + start);
  const scope = globalThis as unknown as Record<string, { prototype: object } | undefined>;

  // An address that was already rewritten starts with the origin instead, so a second pass adds no
  // second prefix.
  const isOurs = (value: string) => written.some((start) => value.startsWith(start));
  /** Dots are resolved before the address becomes a path, where they could climb out of its host. */
  const inward = (value: string) => (isOurs(value) ? base + (value.includes("/.") ? new URL(value).href : value) : value);
  // Replaces every occurrence, wherever it stands, so it serves single addresses and whole markup
  // alike.
  const outward = (value: string) => {
    for (const [index, start] of stored.entries()) if (value.includes(start)) value = value.replaceAll(start, written[index]!);
    return value;
  };
  const inText = new RegExp(pattern, "g");
  const textInward = (value: string) => (written.some((start) => value.includes(start)) ? value.replace(inText, `$1${base}`) : value);

  const convert = (value: unknown, how: (value: string) => string) => (typeof value === "string" ? how(value) : value);

  // Types that a scope doesn't have, as in workers, are passed over. The accessor must be the
  // prototype's own: an inherited one isn't found, so the callers name the type that declares it.
  function wrapProperty(type: string, name: string, read: (value: string) => string, write?: (value: string) => string): void {
    const prototype = scope[type]?.prototype;
    const property = prototype && Object.getOwnPropertyDescriptor(prototype, name);
    if (!property?.get) return;
    const { get, set } = property;
    Object.defineProperty(prototype, name, {
      ...property,
      get(this: unknown) {
        return convert(get.call(this), read);
      },
      set: set && function (this: unknown, value: unknown) {
        set.call(this, write ? convert(value, write) : value);
      },
    });
  }

  /** `index`: the argument that holds an address or a text with addresses. */
  function wrapMethod(type: string, name: string, index: number, write: (value: string) => string, read?: (value: string) => string): void {
    const prototype = scope[type]?.prototype as Record<string, Method> | undefined;
    const method = prototype?.[name];
    if (!prototype || !method) return;
    // A plain function, since `this` has to be the element or object that the method was called
    // on.
    prototype[name] = function (...args) {
      if (typeof args[index] === "string") args[index] = write(args[index]);
      const result = method.apply(this, args);
      return read ? convert(result, read) : result;
    };
  }

  function wrapConstructor(name: string, index: number, write: (value: string) => string): void {
    const original = scope[name];
    if (!original) return;
    // A proxy keeps the static members and `instanceof` working, and `newTarget` gives subclasses
    // their own prototype.
    (scope as Record<string, unknown>)[name] = new Proxy(original, {
      construct: (target, args: unknown[], newTarget) => {
        if (typeof args[index] === "string") args[index] = write(args[index]);
        return Reflect.construct(target as unknown as new () => object, args, newTarget) as object;
      },
    });
  }

  // For methods whose argument is only a name or a node and whose result alone is converted.
  const same = (value: string) => value;

  for (const [type, name] of [
    ["HTMLImageElement", "src"], ["HTMLMediaElement", "src"], ["HTMLSourceElement", "src"], ["HTMLTrackElement", "src"],
    ["HTMLVideoElement", "poster"], ["HTMLLinkElement", "href"], ["HTMLScriptElement", "src"], ["HTMLIFrameElement", "src"],
    ["HTMLEmbedElement", "src"], ["HTMLObjectElement", "data"], ["HTMLInputElement", "src"], ["HTMLAnchorElement", "href"],
    ["SVGAnimatedString", "baseVal"],
  ] as const) wrapProperty(type, name, outward, inward);
  for (const [type, name] of [["HTMLImageElement", "currentSrc"], ["HTMLMediaElement", "currentSrc"], ["Request", "url"], ["Response", "url"], ["XMLHttpRequest", "responseURL"]] as const) {
    wrapProperty(type, name, outward);
  }
  // These hold text in which addresses may stand, so only those after an attribute or `url(`
  // change. A sentence that merely mentions such an address stays as it is.
  for (const [type, name] of [
    ["Element", "innerHTML"], ["Element", "outerHTML"], ["ShadowRoot", "innerHTML"], ["Node", "textContent"], ["HTMLElement", "innerText"],
    ["CSSStyleDeclaration", "cssText"], ["CSSRule", "cssText"],
  ] as const) wrapProperty(type, name, outward, textInward);

  // An attribute may be an address itself or, like `style`, a text that contains some.
  const attribute = (value: string) => (isOurs(value) ? inward(value) : textInward(value));
  wrapMethod("Element", "setAttribute", 1, attribute);
  wrapMethod("Element", "setAttributeNS", 2, attribute);
  wrapMethod("Element", "getAttribute", 0, same, outward);
  wrapMethod("Element", "getAttributeNS", 0, same, outward);
  wrapMethod("Element", "insertAdjacentHTML", 1, textInward);
  wrapMethod("Range", "createContextualFragment", 0, textInward);
  wrapMethod("Document", "createTextNode", 0, textInward);
  wrapMethod("XMLSerializer", "serializeToString", 0, same, outward);
  wrapMethod("CSSStyleDeclaration", "setProperty", 1, textInward);
  wrapMethod("CSSStyleDeclaration", "getPropertyValue", 0, same, outward);
  for (const name of ["insertRule", "replace", "replaceSync"]) wrapMethod("CSSStyleSheet", name, 0, textInward);
  wrapMethod("XMLHttpRequest", "open", 1, inward);
  wrapConstructor("FontFace", 1, textInward);
  wrapConstructor("Request", 0, inward);
  wrapConstructor("Audio", 0, inward);

  // The engine's own fetch, which also gets the later slices: the wrapped one would run each of
  // them through `complete` again.
  const load = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    const url = inward(input instanceof Request ? "" : String(input));
    if (!url.startsWith(base)) return load(input, init);
    // A copy, so that the caller's `init` keeps its own headers.
    const headers = new Headers(init?.headers);
    headers.set(restHeader, "");
    return complete(url, await load(url, { ...init, headers }));
  };

  /** Large files come in slices, the next one when the page has read the last. */
  function complete(url: string, response: Response): Response {
    // The answer names here the range that is still to come. Without it the response is complete
    // and goes back untouched.
    let rest = response.headers.get(restHeader);
    if (!rest || !response.body) return response;
    let reader = response.body.getReader();
    const body = new ReadableStream({
      async pull(controller) {
        // When a slice ends, the loop goes on into the next within the same pull, because a stream
        // doesn't repeat a pull that delivered nothing.
        for (;;) {
          const { done, value } = await reader.read();
          if (!done) return controller.enqueue(value);
          if (!rest) return controller.close();
          const slice = await load(url, { headers: { range: `bytes=${rest}`, [restHeader]: "" } });
          // Any status but 206 could mean the file from its start again, which would be appended
          // to what was already read. Throwing fails the page's read instead of ending the file
          // early.
          if (slice.status !== 206 || !slice.body) throw new TypeError("The file could not be read to its end.");
          rest = slice.headers.get(restHeader);
          reader = slice.body.getReader();
        }
      },
      // `reader` is looked up at the time of the call, so this stops the slice being read at that
      // moment.
      cancel: (reason) => reader.cancel(reason),
    });
    // The new response takes over status and headers, and unlike those of a fetched one its
    // headers can be changed. It has no address of its own, so `url` is defined on it.
    const whole = new Response(body, response);
    whole.headers.delete(restHeader);
    return Object.defineProperty(whole, "url", { value: outward(url) });
  }
}
