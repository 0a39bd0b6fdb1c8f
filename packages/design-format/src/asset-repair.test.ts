import { describe, expect, test } from "vitest";
import { dropMissingAssets, repairEmptyAssetRefs } from "./asset-repair";
import type { DesignDocument } from "./document";
import { repairCorruptStyleFills } from "./style-repair";

const withElements = (...elements: unknown[]): DesignDocument =>
  ({ name: "", width: 1, height: 1, unit: "px", dpi: 300, pages: [{ page_num: 7, elements, background: null }] }) as DesignDocument;

describe("empty references", () => {
  test("a clip keeps its empty src, and goes only when the clip is blank too", () => {
    const clip = { type: "image", src: "", videoSrc: "a.mp4" };
    const doc = withElements(clip, { type: "image", src: "   ", videoSrc: "" }, "no record");
    expect(repairEmptyAssetRefs(doc)).toEqual([
      { page: 1, type: "image", key: "src", action: "dropped" },
      { page: 1, type: "image", key: "videoSrc", action: "cleared" },
    ]);
    expect(doc.pages[0]?.elements).toEqual([{ type: "image", src: "", videoSrc: "a.mp4" }, "no record"]);
  });

  test("a group loses the child that can't draw and keeps the others", () => {
    const doc = withElements({ type: "group", objects: [{ source: "" }, { type: "image", src: "data:,x", url_thumb: " " }] });
    expect(repairEmptyAssetRefs(doc)).toEqual([
      { page: 1, type: "unknown", key: "source", action: "dropped" },
      { page: 1, type: "image", key: "url_thumb", action: "cleared" },
    ]);
    expect(doc.pages[0]?.elements).toEqual([{ type: "group", objects: [{ type: "image", src: "data:,x" }] }]);
  });
});

test("missing files take their elements, background and soundtrack along, and no other place keeps naming them", () => {
  const doc = withElements(
    { type: "image", src: "gone.png" },
    { type: "image", src: "", videoSrc: "gone.mp4" },
    { type: "group", objects: [{ type: "sprite", src: "here.png", spriteSrc: "gone.png" }, { type: "rect", fill: { type: "pattern", source: "gone.png" } }] },
    { type: "image", src: "data:gone", zunReviewSrc: "gone.png" },
  );
  doc.pages[0]!.backgroundImage = { src: "gone.png" };
  doc.music = { url: "gone.mp3" };
  doc.pages.push(null as never);

  expect(dropMissingAssets(doc, (ref) => ref.includes("gone"))).toEqual([
    { page: 1, type: "image", key: "src", action: "dropped" },
    { page: 1, type: "image", key: "videoSrc", action: "dropped" },
    { page: 1, type: "sprite", key: "spriteSrc", action: "dropped" },
    { page: 1, type: "background", key: "src", action: "dropped" },
    { page: 0, type: "music", key: "url", action: "dropped" },
    { page: 0, type: "pattern", key: "source", action: "cleared" },
    { page: 0, type: "image", key: "zunReviewSrc", action: "cleared" },
  ]);
  expect(doc.music).toBeNull();
  expect(doc.pages[0]).toMatchObject({
    backgroundImage: null,
    elements: [{ type: "group", objects: [{ type: "rect", fill: { type: "pattern" } }] }, { type: "image", src: "data:gone" }],
  });
});

test("damaged character styles are emptied, and the element's own fill stays", () => {
  const ownFill = { type: "pattern", source: "a.png" };
  const styles = {
    0: { 0: [], 1: { fill: "#fff" }, 2: { fill: { source: { __zone_symbol__state: 1 } }, fontSize: 3 } },
    1: [{ fill: null }, [1]],
  };
  const doc = withElements({ type: "group", objects: [{ type: "textbox", fill: ownFill, styles }] }, { type: "textbox", styles: {} });
  expect(repairCorruptStyleFills(doc)).toEqual([{ page: 1, type: "textbox", removed: 1, arrays: 2, zoneJs: true }]);
  expect(doc.pages[0]?.elements[0]?.objects?.[0]).toEqual({
    type: "textbox",
    fill: ownFill,
    styles: { 0: { 0: {}, 1: { fill: "#fff" }, 2: { fontSize: 3 } }, 1: [{ fill: null }, {}] },
  });
});
