import { crc32, deflateSync } from "node:zlib";
import type { Images } from "./types";
import type { BrowserWindow } from "./window/window";

/** The browser decodes, since it knows every kind of picture that its pages may hold. */
export function imagesWith(openWindow: () => Promise<BrowserWindow>): Images {
  return {
    async decode(bytes) {
      const window = await openWindow();
      try {
        return await window.withBytes(bytes, (address) => window.evaluate(`(async () => {
          const file = await (await fetch(${JSON.stringify(address)})).blob();
          const picture = await createImageBitmap(file, { colorSpaceConversion: "none" }).catch(() => null);
          if (!picture) return null;
          const { width, height } = picture;
          const brush = new OffscreenCanvas(width, height).getContext("2d");
          brush.drawImage(picture, 0, 0);
          return { width, height, rgba: new Uint8Array(brush.getImageData(0, 0, width, height).data.buffer) };
        })()`));
      } finally {
        await window.destroy();
      }
    },
    encodePng: async ({ width, height, rgba }) => encodePng(width, height, rgba),
  };
}

function encodePng(width: number, height: number, rgba: Uint8Array): Uint8Array {
  const stride = width * 4;
  if (rgba.length !== stride * height) throw new Error("The pixels don't fit the picture's size.");
  // Each row begins with the number of its filter: none.
  const rows = Buffer.alloc((stride + 1) * height);
  for (let y = 0; y < height; y += 1) rows.set(rgba.subarray(y * stride, (y + 1) * stride), y * (stride + 1) + 1);
  const header = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 8, 6, 0, 0, 0]);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  return new Uint8Array(Buffer.concat([Buffer.from("\x89PNG\r\n\x1a\n", "latin1"), chunk("IHDR", header), chunk("IDAT", deflateSync(rows)), chunk("IEND", Buffer.alloc(0))]));
}

function chunk(name: string, data: Buffer): Buffer {
  const content = Buffer.concat([Buffer.from(name), data]);
  const framed = Buffer.alloc(content.length + 8);
  framed.writeUInt32BE(data.length, 0);
  framed.set(content, 4);
  framed.writeUInt32BE(crc32(content), content.length + 4);
  return framed;
}
