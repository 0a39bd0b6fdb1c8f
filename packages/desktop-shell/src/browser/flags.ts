/** Nothing leaves the machine: names aren't looked up, and every way out leads to a proxy that isn't there. */
const OFFLINE = [
  "--proxy-server=socks5://127.0.0.1:9",
  "--proxy-bypass-list=<-loopback>",
  "--webrtc-ip-handling-policy=disable_non_proxied_udp",
];

/** The browser's own services have no place in an application's window. */
const QUIET = [
  "--no-first-run",
  "--no-default-browser-check",
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-domain-reliability",
  "--disable-breakpad",
  "--disable-crash-reporter",
  "--disable-sync",
  "--disable-default-apps",
  "--disable-extensions",
  "--no-pings",
  "--no-service-autorun",
  "--hide-crash-restore-bubble",
  "--password-store=basic",
];

export function browserFlags({ profile, headless }: { profile: string; headless: boolean }): string[] {
  return [
    "--remote-debugging-pipe=cbor",
    `--user-data-dir=${profile}`,
    ...OFFLINE,
    ...QUIET,
    ...(headless ? ["--headless=new", "--autoplay-policy=no-user-gesture-required", "--disable-background-timer-throttling", "--disable-renderer-backgrounding", "--disable-backgrounding-occluded-windows"] : []),
    // The sandbox can't start for root; the second flag keeps the warning bar about that out of the window.
    ...(process.getuid?.() === 0 ? ["--no-sandbox", "--test-type"] : []),
  ];
}
