import { expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { openDesign, shape, words } from "../state/testing";
import { listenForHandles } from "./handle-presses";

test("a click on the dot that rounds a calendar's cell means the number beneath it, which a double click opens", async () => {
  const cell = shape("cell", { left: 50, top: 50, width: 200, height: 150 });
  const open = await openDesign([{ elements: [cell, words("number", "25", { left: 57, top: 55, width: 30 })] }]);
  const { bridge, canvas } = open;
  const board = canvas.wrapperEl;
  listenForHandles(board, canvas, bridge);
  bridge.selectLayer("cell");
  const { x, y } = bridge.transformHandles()!.handles[0]!;
  await userEvent.click(board, { position: { x, y } });
  const chosen = bridge.selection()?.id;
  bridge.selectLayer("cell");
  await userEvent.dblClick(board, { position: { x, y } });
  await userEvent.keyboard("26");
  expect([chosen, open.object("number")]).toMatchObject(["number", { text: "26" }]);
  await open.close();
});
