import { bytesReceived, type Session } from "../browser/connection";
import type { PrintOptions } from "../types";

/** The loaded page as a PDF without margins. */
export async function printToPdf(session: Session, { width, height, preferCssPageSize, printBackground }: PrintOptions = {}): Promise<Uint8Array> {
  const { data } = await session.send("Page.printToPDF", {
    paperWidth: width,
    paperHeight: height,
    preferCSSPageSize: preferCssPageSize,
    printBackground,
    marginTop: 0,
    marginBottom: 0,
    marginLeft: 0,
    marginRight: 0,
  });
  return bytesReceived(data);
}
