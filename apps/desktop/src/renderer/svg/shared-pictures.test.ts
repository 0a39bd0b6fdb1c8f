import { expect, test } from "vitest";
import { sharePictures } from "./shared-pictures";

test("a picture is written once, and every copy keeps its own place, mask, turn and look", () => {
  const picture = (source: string) => `width="10" height="10" xlink:href="${source}"`;
  const body = (look: string) => `<g><image ${look} ${picture("data:image/png;base64,AAAA")}></image></g>`;
  const single = `<image ${picture("wenu://vault/a.png")}></image>`;
  const { drawings, pictures } = sharePictures([body('style="filter: url(#a)" clip-path="url(#b)"'), body('x="-5" transform="rotate(5)" y="5"') + single], "shared");
  expect(pictures).toBe(`<image id="shared-0" ${picture("data:image/png;base64,AAAA")}></image>\n`);
  expect(drawings).toEqual([
    '<g><g style="filter: url(#a)" clip-path="url(#b)"><use xlink:href="#shared-0"></use></g></g>',
    `<g><g transform="rotate(5)"><use x="-5" y="5" xlink:href="#shared-0"></use></g></g>${single}`,
  ]);
  expect(sharePictures([single], "shared", 2).drawings).toEqual(['<g><use xlink:href="#shared-0"></use></g>']);
});
