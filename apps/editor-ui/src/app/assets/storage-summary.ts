import type { AssetListRow } from "@wenucraft/bridge";

const MIB = 1024 * 1024;
const megabytes = (bytes: number): string => `${(bytes / MIB).toFixed(1)}MB`;

/** What files take up, and what they would take if every design kept its own copy. */
export function storageSummary(files: Pick<AssetListRow, "bytes" | "usedBy">[]): string {
  const sum = (value: (file: Pick<AssetListRow, "bytes" | "usedBy">) => number): number => files.reduce((total, file) => total + value(file), 0);
  return [
    `${files.length} file(s)`,
    `${megabytes(sum(({ bytes }) => bytes))} on disk`,
    `${sum(({ usedBy }) => usedBy)} reference(s)`,
    `${megabytes(sum(({ bytes, usedBy }) => bytes * Math.max(0, usedBy - 1)))} saved by sharing`,
  ].join(" · ");
}
