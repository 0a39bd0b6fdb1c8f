import { expect, test } from "vitest";
import { fadedGradients } from "./faded-gradients";

test("nothing that a drawing holds runs while its styles are read", async () => {
  const run = "top.hasRun = parent.hasRun = true";
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" onload="${run}"><script>${run}</script><image href="data:," onerror="${run}"/>
    <linearGradient id="a"><stop/></linearGradient><path d="M0 0H9V9Z" fill="url(#a)" opacity="0.5"/></svg>`;
  expect(await fadedGradients(`data:image/svg+xml,${encodeURIComponent(drawing)}`)).toContain("stop-opacity: 0.5");
  // By then, the drawing's picture has failed, too.
  await new Promise((done) => Object.assign(new Image(), { onerror: done, src: "data:," }));
  expect([globalThis, globalThis.parent, globalThis.top].some((page) => "hasRun" in page!)).toBe(false);
});
