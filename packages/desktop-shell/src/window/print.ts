import type { Session } from "../browser/connection";
import type { PrintOptions } from "../types";

const SLICE = 16 * 1024 * 1024;

/** The loaded page as a PDF without margins. It comes in slices: the pictures of an album would fill the memory several times over. */
export async function printToPdf(session: Session, { width, height, preferCssPageSize, printBackground }: PrintOptions = {}): Promise<Uint8Array> {
  const { stream: handle } = await session.send("Page.printToPDF", {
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
  const slices: Buffer[] = [];
  for (let isLast = false; !isLast; ) {
    const { data, base64Encoded, eof } = await session.send("IO.read", { handle: handle!, size: SLICE }).catch(sayIfFull);
    slices.push(Buffer.from(data, base64Encoded ? "base64" : "latin1"));
    isLast = eof;
  }
  await session.send("IO.close", { handle: handle! });
  return Buffer.concat(slices);
}

/** The browser keeps the file on the disk until it is read, and only now tells that there was no room for it. */
function sayIfFull(error: Error): never {
  throw error.message === "Read failed" ? Object.assign(error, { code: "ENOSPC" }) : error;
}
