/*
 * Pins down how the command line decides where the library lies and which unattended mode runs.
 */
import { resolve } from "node:path";
import { expect, test } from "vitest";
import { launchOptions, libraryFolder } from "./arguments";

// An empty `--vault=` still counts as named, so it gives the working folder and not the default
// one.
test.each([
  ["the folder that is named", ["plain", "--vault=/a/b"], false, "/a/b"],
  ["the working folder when the name is empty", ["--vault="], false, resolve(".")],
  ["a plain first argument while developing", ["some/where"], false, resolve("some/where")],
  ["no flag in the place of a folder", ["--smoke", "some/where"], false, "/data/vault"],
  ["no plain argument once installed", ["some/where"], true, "/data/vault"],
])("the library is %s", (_, args, packaged, folder) => {
  expect(libraryFolder(args, { packaged, userData: "/data" })).toBe(folder);
});

test("one mode runs, in a fixed order, whatever order the flags have", () => {
  // `--press` comes first here, yet `perf` wins, because the order of `MODES` decides. An empty
  // log name, unlike an empty folder, counts as none.
  expect(launchOptions(["--press", "--perf", "--selftest"])).toMatchObject({ mode: "perf", selfTest: true, smokeLog: null });
  expect(launchOptions(["--smoke-log="]).smokeLog).toBeNull();
});
