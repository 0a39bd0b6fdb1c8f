const texts = new Map<string, Promise<string | null>>();

/** The text of an SVG file, read once per address; null when it can't be read. */
export function svgText(url: string): Promise<string | null> {
  let text = texts.get(url);
  if (!text) texts.set(url, (text = read(url).catch(() => null)));
  return text;
}

async function read(url: string): Promise<string | null> {
  if (url.startsWith("data:")) return decode(url);
  const response = await fetch(url);
  return response.ok ? response.text() : null;
}

function decode(url: string): string {
  const comma = url.indexOf(",");
  const data = url.slice(comma + 1);
  if (!/;base64/i.test(url.slice(0, comma))) return decodeURIComponent(data);
  return new TextDecoder().decode(Uint8Array.from(atob(data), (byte) => byte.charCodeAt(0)));
}
