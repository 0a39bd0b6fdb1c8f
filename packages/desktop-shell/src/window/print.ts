import type { Session } from "../browser/connection";
import type { PrintOptions } from "../types";

/** The loaded page as a PDF without margins, read in slices. */
export async function printToPdf(session: Session, { width, height, preferCssPageSize, printBackground }: PrintOptions = {}): Promise<Uint8Array> {
  const { stream } = await session.send("Page.printToPDF", {
    paperWidth: width,
    paperHeight: height,
    preferCSSPageSize: preferCssPageSize,
    printBackground,
    marginTop: 0,
    marginBottom: 0,
    marginLeft: 0,
    marginRight: 0,
    transferMode: "ReturnAsStream",
  });
  if (!stream) throw new Error("The page could not be printed.");
  const slices: Buffer[] = [];
  try {
    for (let end = false; !end; ) {
      const slice = await session.send("IO.read", { handle: stream, size: 3 * 1024 * 1024 });
      slices.push(Buffer.from(slice.data, slice.base64Encoded ? "base64" : "latin1"));
      end = slice.eof;
    }
  } finally {
    await session.send("IO.close", { handle: stream });
  }
  return new Uint8Array(Buffer.concat(slices));
}
