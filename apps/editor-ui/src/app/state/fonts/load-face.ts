/** Puts a face on the page; rejects when its file can't be used. */
export async function loadFace(family: string, source: string | Uint8Array<ArrayBuffer>): Promise<void> {
  document.fonts.add(await new FontFace(family, typeof source === "string" ? `url(${JSON.stringify(source)})` : source).load());
}
