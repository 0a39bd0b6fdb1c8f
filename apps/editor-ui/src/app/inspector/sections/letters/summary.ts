import type { SelectionSummary } from "../../../state/canvas-bridge";
import { joined } from "../../joined";

export const lettersSummary = ({ textStyle, letters, multipleColors }: SelectionSummary): string =>
  textStyle
    ? joined(
        textStyle.textAlign !== "left" && textStyle.textAlign,
        new Set(letters?.map(({ color }) => color)).size > 1 && "Several colours",
        multipleColors && "repeating",
      )
    : "";
