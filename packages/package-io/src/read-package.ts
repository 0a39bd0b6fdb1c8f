/*
 * Opens an archive from memory and sorts its entries into manifest, document, licence, assets and
 * thumbnails. The entries stay packed until asked for: the three JSON files are unpacked here,
 * pictures and fonts when the caller gets them. The size check comes before all unpacking, and the
 * format and version checks before the document is parsed. An entry outside the known names and
 * folders is ignored.
 */
import { isRecord, soundDocument, WENU_FORMAT_VERSION, type DesignDocument } from "@wenucraft/design-format";
import AdmZip from "adm-zip";
import { WenuFormatError, type DesignTerms, type PackageContents, type PackageManifest } from "./package";
import { damaged, PackedFiles } from "./packed-files";

/** Reads a `.wenu` archive; whether its files are what their names say is for the caller to check. */
export function readPackage(bytes: Uint8Array): PackageContents {
  const entries = readEntries(bytes);
  const manifestBytes = entries.get("manifest.json");
  if (!manifestBytes) throw new WenuFormatError("manifest.json missing");
  const documentBytes = entries.get("document.json");
  if (!documentBytes) throw new WenuFormatError("document.json missing");

  const manifest = parse(manifestBytes);
  const format = isRecord(manifest) ? manifest["format"] : undefined;
  if (!isRecord(manifest) || format !== "wenu") throw new WenuFormatError(`unknown format "${String(format)}"`);
  // Without a version this is NaN, the comparison below is false, and the package is read.
  const version = Number(manifest["formatVersion"]);
  if (version > WENU_FORMAT_VERSION) {
    throw new WenuFormatError(`package is format v${version}; this build reads up to v${WENU_FORMAT_VERSION}. Update Wenucraft.`);
  }

  const document = parse(documentBytes);
  if (!isRecord(document)) throw new WenuFormatError("document.json holds no design");
  // The licence is optional. If it is absent or holds no object, the result has no `license` key
  // at all.
  const licenseBytes = entries.get("license.json");
  const license = licenseBytes && parse(licenseBytes);
  return {
    manifest: manifest as unknown as PackageManifest,
    document: soundDocument(document as unknown as DesignDocument),
    ...(isRecord(license) && { license: license as DesignTerms }),
    assets: entries.within("assets/"),
    thumbnails: entries.within("thumbnails/"),
  };
}

function readEntries(bytes: Uint8Array): PackedFiles {
  // Later entries replace earlier ones of the same name. Folders were dropped before, so a name
  // leads to a file.
  const files = new PackedFiles(new Map(entriesOf(bytes).map((entry) => [entry.entryName, entry])));
  // Must come before the first `get`, which unpacks.
  files.refuseBomb(bytes.length);
  return files;
}

function entriesOf(bytes: Uint8Array): AdmZip.IZipEntry[] {
  try {
    // The offset and length matter when `bytes` is a window on a larger buffer: without them the
    // archive would be read from the wrong place. The memory is shared, not copied.
    return new AdmZip(Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength)).getEntries().filter((entry) => !entry.isDirectory);
  } catch (cause) {
    throw damaged(cause);
  }
}

function parse(bytes: Buffer): unknown {
  return JSON.parse(bytes.toString("utf8"));
}
