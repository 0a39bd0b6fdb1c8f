import { isRecord, WENU_FORMAT_VERSION, type DesignDocument } from "@wenucraft/design-format";
import AdmZip from "adm-zip";
import { crc32, inflateRawSync } from "node:zlib";
import { WenuFormatError, type DesignTerms, type PackageContents, type PackageManifest } from "./package";

const DEFLATED = 8;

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
  const version = Number(manifest["formatVersion"]);
  if (version > WENU_FORMAT_VERSION) {
    throw new WenuFormatError(`package is format v${version}; this build reads up to v${WENU_FORMAT_VERSION}. Update Wenucraft.`);
  }

  const document = parse(documentBytes);
  if (!isRecord(document)) throw new WenuFormatError("document.json holds no design");
  const licenseBytes = entries.get("license.json");
  const license = licenseBytes && parse(licenseBytes);
  return {
    manifest: manifest as unknown as PackageManifest,
    document: document as unknown as DesignDocument,
    ...(isRecord(license) && { license: license as DesignTerms }),
    assets: withPrefix(entries, "assets/"),
    thumbnails: withPrefix(entries, "thumbnails/"),
  };
}

function readEntries(bytes: Uint8Array): Map<string, Buffer> {
  try {
    const zip = new AdmZip(Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength));
    const files = zip.getEntries().filter((entry) => !entry.isDirectory);
    return new Map(files.map((entry) => [entry.entryName, contentOf(entry)]));
  } catch (error) {
    throw new WenuFormatError("not a readable .wenu archive: it is damaged or incomplete. Copy or download it again.", { cause: error });
  }
}

/** What the zip library's `getData` does, with the system's own checksum: most of an import's time went into that one. */
function contentOf(entry: AdmZip.IZipEntry): Buffer {
  const { method, size, crc, encrypted } = entry.header;
  if (method !== DEFLATED || encrypted) return entry.getData();
  const data = inflateRawSync(entry.getCompressedData(), { maxOutputLength: Math.max(1, size) });
  if (crc32(data) !== crc) throw new Error(`"${entry.entryName}" is damaged`);
  return data;
}

function withPrefix(entries: ReadonlyMap<string, Uint8Array>, prefix: string): Map<string, Uint8Array> {
  return new Map([...entries].filter(([name]) => name.startsWith(prefix)));
}

function parse(bytes: Buffer): unknown {
  return JSON.parse(bytes.toString("utf8"));
}
