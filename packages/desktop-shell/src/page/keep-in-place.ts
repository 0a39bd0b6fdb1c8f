import type { PortClient } from "./port";

/** Nothing that the page does replaces it or opens a window. Runs in pages, as text: it may use nothing from outside itself. */
export function keepInPlace(port: PortClient, asksToClose: boolean): void {
  interface NavigateEvent extends Event {
    destination: { url: string; sameDocument: boolean };
    navigationType: string;
  }
  const { navigation } = globalThis as unknown as { navigation: EventTarget };
  const lead = (url: string) => {
    if (new URL(url, location.href).origin !== location.origin) port.tell("link", encodeURI(url));
  };

  navigation.addEventListener("navigate", (event) => {
    const { destination, navigationType } = event as NavigateEvent;
    if (destination.sameDocument) return;
    event.preventDefault();
    if (navigationType !== "reload") lead(destination.url);
  });
  addEventListener("click", (event) => {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement && node.href) as HTMLAnchorElement | undefined;
    const opensWindow = link && (link.target || event.ctrlKey || event.metaKey || event.shiftKey);
    if (!opensWindow || event.defaultPrevented) return;
    event.preventDefault();
    lead(link.href);
  });
  globalThis.open = (url) => {
    if (url) lead(String(url));
    return null;
  };
  // The shell answers this question at once, so nobody sees it.
  if (asksToClose) addEventListener("beforeunload", (event) => event.preventDefault());
}
