import { createHash } from "node:crypto";
import { rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { temporaryFolder } from "@wenucraft/desktop-shell";
import { bytesOfDataUrl } from "../render-window";
import type { StoredFile, StoredPicture } from "../svg/library-files";
import { once, placePictures } from "../svg/place-pictures";

type Reader = (address: string) => Promise<StoredPicture | null>;

/** Holds the document that is printed, and its pictures beside it: in one text, those of an album would be too long. */
export class PrintFolder {
  private readonly place;

  private constructor(private readonly path: string, read: Reader) {
    this.place = once(async (address) => {
      const picture = await read(address);
      return picture && { address: await this.addPicture(picture), turn: picture.turn };
    });
  }

  static async during<T>(read: Reader, work: (folder: PrintFolder) => Promise<T>): Promise<T> {
    const path = temporaryFolder("wenu-pdf");
    try {
      return await work(new PrintFolder(path, read));
    } finally {
      // For a developer who looks into how a page was laid out.
      if (process.env["WENU_PDF_KEEP"]) console.log(`pdf working folder kept: ${path}`);
      else await rm(path, { recursive: true, force: true });
    }
  }

  /** The drawing with its pictures in this folder, be they stored ones or written into it. */
  async takePictures(drawing: string): Promise<string> {
    const parts = (await placePictures(drawing, this.place)).split(/(?<=href=")(data:image\/(?:png|jpeg);base64,[^"]*)/);
    const taken = parts.map((part, at) => (at % 2 === 0 ? part : this.addPicture({ type: part.slice("data:".length, part.indexOf(";")), bytes: bytesOfDataUrl(part) })));
    return (await Promise.all(taken)).join("");
  }

  /** Answers the document's file. */
  async addDocument(html: string): Promise<string> {
    const file = join(this.path, "document.html");
    await writeFile(file, html);
    return file;
  }

  /** The same picture has the same address wherever it stands: the file then holds it once. */
  private async addPicture({ type, bytes }: StoredFile): Promise<string> {
    const name = `${createHash("sha256").update(bytes).digest("hex")}.${/\/(\w+)/.exec(type)?.[1]}`;
    await writeFile(join(this.path, name), bytes);
    return name;
  }
}
