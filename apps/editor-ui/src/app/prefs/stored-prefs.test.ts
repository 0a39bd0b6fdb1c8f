import { expect, test } from "vitest";
import { readPrefs } from "./stored-prefs";

test("a damaged field costs only itself", () => {
  const stored = {
    hidden: ["effects", 7, "unknown"], shortcuts: { duplicate: "mod+KeyJ", copy: 3 }, theme: "sepia",
    sidebarTab: "toolbox", sidebarWidth: "300", favourites: { font: ["Georgia", null], shape: "star" },
  };
  expect(readPrefs(JSON.stringify(stored))).toEqual({
    hidden: ["effects", "unknown"], shortcuts: { duplicate: "mod+KeyJ" }, theme: "system",
    sidebarTab: "layers", sidebarWidth: 260, favourites: { font: ["Georgia"] },
  });
});

test.each([null, "", "{", "null", "3"])("%j stored leaves every choice open", (text) => {
  expect(readPrefs(text)).toEqual({});
});

test("a closed panel stays closed, and a width keeps within its bounds", () => {
  expect(readPrefs('{"sidebarTab":null,"sidebarWidth":600}')).toMatchObject({ sidebarTab: null, sidebarWidth: 520 });
});
