export type { AssetKind, AssetListRow, AssetSource, DesignName } from "./assets";
export { SCHEMA_VERSION } from "./database";
export type { DesignRow } from "./design-row";
export type { NewDesignOptions, Removal, StoredDesign } from "./designs";
export { extractText } from "./extract-text";
export type { FontListRow, FontSource } from "./fonts";
export type { ImportedPackage } from "./packages";
export { Vault } from "./vault";
