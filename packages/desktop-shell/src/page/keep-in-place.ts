import type { PortClient } from "./port";

/** Nothing that the page does replaces it or opens a window. Runs in pages, as text: it may use nothing from outside itself. */
export function keepInPlace(port: PortClient, asksToClose: boolean): void {
  interface NavigateEvent extends Event {
    destination: { url: string; sameDocument: boolean };
    navigationType: string;
  }
  const { navigation } = globalThis as unknown as { navigation: EventTarget };
  const lead = (url: string) => {
    const address = new URL(url, location.href);
    if (address.origin !== location.origin) port.tell("link", address.href);
  };

  navigation.addEventListener("navigate", (event) => {
    const { destination, navigationType } = event as NavigateEvent;
    if (destination.sameDocument) return;
    event.preventDefault();
    if (navigationType !== "reload") lead(destination.url);
  });
  const click = (event: MouseEvent) => {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement && node.href) as HTMLAnchorElement | undefined;
    const opensWindow = link && event.button < 2 && (link.target || event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey);
    if (!opensWindow || event.defaultPrevented) return;
    event.preventDefault();
    lead(link.href);
  };
  addEventListener("click", click);
  addEventListener("auxclick", click);
  // A file dropped where the page takes none would open in a window of its own.
  for (const type of ["dragover", "drop"] as const) {
    addEventListener(type, (event) => {
      const forField = event.target instanceof HTMLInputElement && event.target.type === "file";
      if (event.dataTransfer?.types.includes("Files") && !forField) event.preventDefault();
    });
  }
  globalThis.open = (url) => {
    if (url) lead(String(url));
    return null;
  };
  // The shell answers this question at once, so nobody sees it.
  if (asksToClose) addEventListener("beforeunload", (event) => event.preventDefault());
}
