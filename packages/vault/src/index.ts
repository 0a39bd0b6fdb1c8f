export type { AssetKind, AssetListRow, AssetSource, AssetTotals, DesignName } from "./asset-lists";
export { SCHEMA_VERSION } from "./database";
export type { DesignRow } from "./design-row";
export type { Alongside, NewDesignOptions, Removal, StoredDesign } from "./designs";
export { extractText } from "./extract-text";
export type { FontListRow, FontSource } from "./fonts";
export type { ImportedPackage } from "./packages";
export { isDiskFull } from "./full-disk";
export { Vault } from "./vault";
