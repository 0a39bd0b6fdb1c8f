import { expect, test } from "vitest";
import { sharePictures } from "./shared-pictures";

test("a picture is written once, and every copy keeps its own mask, turn and look", () => {
  const picture = 'x="-5" y="-5" width="10" height="10" xlink:href="data:image/png;base64,AAAA"';
  const body = (look: string) => `<g><image ${look} ${picture}></image></g>`;
  const { bodies, pictures } = sharePictures([body('style="filter: url(#a)" clip-path="url(#b)"'), body('transform="rotate(5)"')]);
  expect(pictures.match(/base64/g)).toHaveLength(1);
  expect(bodies).toEqual([
    '<g><g style="filter: url(#a)" clip-path="url(#b)"><use href="#shared-picture-0"></use></g></g>',
    '<g><g transform="rotate(5)"><use href="#shared-picture-0"></use></g></g>',
  ]);
  expect(sharePictures(['<image href="wenu://vault/a.png"></image>'])).toEqual({ bodies: ['<image href="wenu://vault/a.png"></image>'], pictures: "" });
});
