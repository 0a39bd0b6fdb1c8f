import { expect, test } from "vitest";
import { fileNameFrom } from "./file-names";

test.each([
  [" Menu 3/4: \"Ana\" ", "Menu 3-4- -Ana-"],
  ["\tMonday\tsoup\n", "Monday-soup"],
  [" \t", "design"],
  ["é".repeat(150), "é".repeat(100)],
])("%j is offered as a file's name that every disk takes", (name, file) => {
  expect(fileNameFrom(name, 150, "design")).toBe(file);
});
