import type { AssetTotals } from "@wenucraft/bridge";

const megabytes = (bytes: number): string => `${(bytes / (1024 * 1024)).toFixed(1)}MB`;

/** What files take up, and what they would take if every design kept its own copy. */
export const storageSummary = ({ files, bytes, uses, saved }: AssetTotals): string =>
  `${files} file(s) · ${megabytes(bytes)} on disk · ${uses} reference(s) · ${megabytes(saved)} saved by sharing`;
