const EXT_BY_TYPE: ReadonlyMap<string, string> = new Map([
  ["image/png", "png"],
  ["image/jpeg", "jpg"],
  ["image/gif", "gif"],
  ["image/svg+xml", "svg"],
  ["image/webp", "webp"],
  ["font/ttf", "ttf"],
  ["font/otf", "otf"],
  ["font/woff", "woff"],
  ["font/woff2", "woff2"],
  ["application/font-sfnt", "ttf"],
  ["application/x-font-ttf", "ttf"],
]);

/** The extension for a downloaded file: from its media type, else from its address. */
export function inferExtension(url: string, contentType?: string | null): string {
  const type = (contentType ?? "").split(";")[0]!.trim().toLowerCase();
  const fromUrl = /\.([a-z0-9]{2,5})(?:[?#]|$)/i.exec(url)?.[1]?.toLowerCase();
  return EXT_BY_TYPE.get(type) ?? fromUrl ?? "bin";
}
