/*
 * Packs a package into a zip in memory: manifest, document, licence if there is one, then assets
 * and thumbnails in the order of their maps.
 */
import AdmZip from "adm-zip";
import type { PackageContents } from "./package";

/** The archive's bytes; nothing is checked or changed. */
export function writePackage(pkg: PackageContents): Buffer {
  // Without `noSort` the library would sort the entries by name.
  const zip = new AdmZip(undefined, { noSort: true });
  const add = (name: string, bytes: Uint8Array): void => {
    // Wraps just the bytes of the view, without copying them.
    zip.addFile(name, Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength));
  };
  add("manifest.json", Buffer.from(JSON.stringify(pkg.manifest, null, 2)));
  add("document.json", Buffer.from(JSON.stringify(pkg.document)));
  if (pkg.license) add("license.json", Buffer.from(JSON.stringify(pkg.license, null, 2)));
  for (const [name, bytes] of [...pkg.assets, ...pkg.thumbnails]) add(name, bytes);
  return zip.toBuffer();
}
