import { model } from "@wenucraft/canvas-engine";
import { afterEach, describe, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { openDesign, picture, shape, words } from "../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

describe("the page on the canvas", () => {
  let open: Open;
  afterEach(() => open.close());

  const ids = () => open.canvas.getObjects().map(({ id }) => id);
  /** As saves and page commands do it. */
  const capture = () => {
    const page = open.bridge.serialisePage();
    if (page) open.store.replaceCurrentPage(page);
  };
  /** A mask and its picture, which reaches beyond it on both sides. */
  const pair = (name: string, left: number) => {
    const mask = shape(name, { left, top: 100 });
    return [mask, shape(`${name}'s`, { left: left - 20, top: 100, width: 80, clipPath: { ...mask, absolutePositioned: true } })];
  };
  const stored = () => open.store.document()!.pages.map(({ elements }) => elements.map(({ id }) => id));

  test("an addition is one step, taken back and brought again", async () => {
    open = await openDesign([{ elements: [shape("a")] }]);
    const { bridge } = open;
    expect([bridge.dirty(), bridge.canUndo()]).toEqual([false, false]);
    await bridge.addShape("ellipse");
    expect(bridge.selection()).toMatchObject({ type: "ellipse", fill: "#3b6cf0", left: 170, top: 120, width: 60 });
    expect([bridge.dirty(), bridge.canUndo()]).toEqual([true, true]);
    await bridge.undo();
    expect(ids()).toEqual(["a"]);
    expect([bridge.selection(), bridge.canUndo(), bridge.canRedo()]).toEqual([null, false, true]);
    await bridge.redo();
    expect(ids()).toHaveLength(2);
    expect(bridge.layers()[0]).toMatchObject({ label: "ellipse", index: 1 });
  });

  test("pages turned faster than they load keep their own elements", async () => {
    open = await openDesign(["a", "b", "c"].map((id) => ({ elements: [shape(id)] })));
    const { bridge, store } = open;
    open.object("a").set({ left: 99 });
    capture();
    store.goToPage(1);
    capture();
    store.goToPage(2);
    const drawn = open.draw();
    capture();
    await drawn;
    capture();
    expect(stored()).toEqual([["a"], ["b"], ["c"]]);
    expect(store.document()!.pages[0].elements[0].left).toBe(99);
    expect([bridge.dirty(), bridge.canUndo()]).toEqual([false, false]);
  });

  test("what is added while a page loads waits for it, and is dropped when another page opens", async () => {
    open = await openDesign([{ elements: [shape("a")] }, { elements: [shape("b")] }, { elements: [shape("c")] }]);
    open.store.goToPage(1);
    const added = open.bridge.addShape("rect");
    await open.draw();
    await added;
    expect(ids()).toEqual(["b", expect.any(String)]);
    const late = open.bridge.addSvgShape("data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg'><path d='M0 0H9V9Z'/></svg>", "Star");
    open.store.goToPage(2);
    await Promise.all([open.draw(), expect(late).rejects.toThrow("no longer open")]);
    expect(ids()).toEqual(["c"]);
  });

  test("after a failed draw the document's own record counts, not what the canvas shows", async () => {
    open = await openDesign([{ elements: [shape("a")] }, { elements: [shape("b")] }]);
    open.store.goToPage(1);
    await open.bridge.pageLoading();
    open.bridge.pageFailed();
    capture();
    expect(stored()).toEqual([["a"], ["b"]]);
    await expect(open.bridge.addShape("rect")).rejects.toThrow("could not be drawn");
  });

  test("while an undo step loads, a save takes the last whole page; one that fails changes nothing", async () => {
    open = await openDesign([{ elements: [shape("a")] }]);
    await open.bridge.addShape("rect");
    const whole = ids();
    const reload = vi.spyOn(open.engine, "reloadCanvas").mockImplementationOnce(async () => {
      open.canvas.clear();
      capture();
      throw new Error("no room");
    });
    await expect(open.bridge.undo()).rejects.toThrow("no room");
    reload.mockRestore();
    expect(stored()).toEqual([whole]);
    expect(ids()).toEqual(whole);
    expect([open.bridge.canUndo(), open.bridge.canRedo()]).toEqual([true, false]);
  });

  test("an edit made while a save runs stays unsaved", async () => {
    open = await openDesign([{ elements: [shape("a")] }]);
    const { bridge } = open;
    await bridge.addShape("rect");
    const saved = bridge.changeCount();
    bridge.setBackgroundColor("#ffffff");
    bridge.markClean(saved);
    expect(bridge.dirty()).toBe(true);
    bridge.markClean(bridge.changeCount());
    expect(bridge.dirty()).toBe(false);
  });

  test("a text that is saved while it is typed can be selected and moved afterwards", async () => {
    open = await openDesign([{ elements: [words("t", "Tea")] }]);
    open.bridge.selectLayer("t");
    const [before] = open.bridge.serialisePage()!.elements;
    (open.object("t") as model.IText).enterEditing();
    expect(open.bridge.serialisePage()!.elements).toEqual([before]);
  });

  test.each([["", false], ["!", true]])("a text that is saved while it is open, and left with “%s” typed meanwhile, is unsaved: %s", async (meanwhile, isUnsaved) => {
    open = await openDesign([{ elements: [words("t", "Tea")] }]);
    const { bridge } = open;
    bridge.selectLayer("t");
    (open.object("t") as model.IText).enterEditing();
    bridge.insertText("s");
    bridge.serialisePage();
    const changes = bridge.changeCount();
    if (meanwhile) bridge.insertText(meanwhile);
    bridge.clearSelection();
    bridge.markClean(changes);
    expect(bridge.dirty()).toBe(isUnsaved);
    while (bridge.canUndo()) await bridge.undo();
    expect((open.object("t") as model.IText).text).toBe("Tea");
  });

  test("a run of nudges can be undone before it is recorded", async () => {
    open = await openDesign([{ elements: [shape("a")] }]);
    const { bridge } = open;
    bridge.selectLayer("a");
    for (let press = 0; press < 3; press += 1) bridge.nudge(5, 0);
    expect([open.object("a").left, bridge.canUndo()]).toEqual([35, true]);
    await bridge.undo();
    expect([open.object("a").left, bridge.canUndo(), bridge.canRedo()]).toEqual([20, false, true]);
  });

  test("an arrow key held in a box is one step, and what follows at once another", async () => {
    open = await openDesign([{ elements: [shape("a"), shape("b")] }]);
    const { bridge } = open;
    bridge.selectLayer("a");
    const box = document.body.appendChild(Object.assign(document.createElement("input"), { type: "number", value: "20" }));
    box.onchange = () => bridge.apply({ left: box.valueAsNumber });
    box.focus();
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    try {
      for (let press = 0; press < 5; press += 1) {
        await userEvent.keyboard("{ArrowUp}");
        vi.advanceTimersByTime(30);
      }
    } finally {
      vi.useRealTimers();
      box.remove();
    }
    bridge.deleteSelected();
    await bridge.undo();
    expect(open.object("a").left).toBe(25);
    await bridge.undo();
    expect([open.object("a").left, bridge.canUndo()]).toEqual([20, false]);
  });

  test("a drag right after a nudge is a step of its own", async () => {
    open = await openDesign([{ elements: [shape("a")] }]);
    const { bridge, canvas } = open;
    bridge.selectLayer("a");
    bridge.nudge(5, 0);
    const { left, top } = canvas.upperCanvasEl.getBoundingClientRect();
    const mouse = (type: string, on: EventTarget, x: number) => on.dispatchEvent(new MouseEvent(type, { clientX: left + x, clientY: top + 40, bubbles: true }));
    mouse("mousedown", canvas.upperCanvasEl, 40);
    mouse("mousemove", document, 90);
    mouse("mouseup", document, 90);
    expect(open.object("a").left).toBe(75);
    await bridge.undo();
    expect(open.object("a").left).toBe(25);

    // While the button is held, only the drag is taken back.
    mouse("mousedown", canvas.upperCanvasEl, 40);
    mouse("mousemove", document, 90);
    await bridge.undo();
    mouse("mousemove", document, 100);
    mouse("mouseup", document, 100);
    expect(open.object("a").left).toBe(25);
    await bridge.undo();
    expect([open.object("a").left, bridge.canUndo()]).toEqual([20, false]);
  });

  test("with Shift, a click chooses what lies on a chosen element, or lets go of it", async () => {
    const card = shape("card", { left: 0, top: 0, width: 300, height: 200 });
    open = await openDesign([{ elements: [card, shape("a", { left: 50 }), shape("b", { left: 150 }), shape("locked", { left: 250, selectable: false, evented: false })] }]);
    const { upperCanvasEl: board } = open.canvas;
    const { left, top } = board.getBoundingClientRect();
    const chosenAfter = (x: number) => {
      for (const type of ["mousedown", "mouseup"]) board.dispatchEvent(new MouseEvent(type, { clientX: left + x, clientY: top + 40, bubbles: true, shiftKey: true }));
      return open.canvas.getActiveObjects().map(({ id }) => id);
    };
    expect([120, 70, 170, 70, 270].map(chosenAfter)).toEqual([["card"], ["card", "a"], ["card", "a", "b"], ["card", "b"], ["b"]]);
  });

  const underlined = () => [words("heading", "Supper", { left: 50, top: 50, width: 200 }), shape("line", { left: 100, top: 100, width: 100, height: 3 })];

  test.each([0, 8])("with Shift, a click adds the line below a heading, though the frame around both has a handle there, and the hand slips by %i pixels", async (slip) => {
    open = await openDesign([{ elements: underlined() }]);
    open.bridge.selectLayer("heading");
    const { upperCanvasEl: board } = open.canvas;
    const { left, top } = board.getBoundingClientRect();
    const mouse = (type: string, on: EventTarget, y: number) => on.dispatchEvent(new MouseEvent(type, { clientX: left + 150, clientY: top + y, bubbles: true, shiftKey: true }));
    mouse("mousedown", board, 101);
    if (slip) mouse("mousemove", document, 101 + slip);
    mouse("mouseup", document, 101 + slip);
    expect(open.canvas.getActiveObjects().map(({ id }) => id)).toEqual(["heading", "line"]);
    expect(open.canvas.getActiveObject()).toMatchObject({ scaleX: 1, scaleY: 1 });
  });

  test("several chosen elements are moved by the line at their edge, but not by the card beside it", async () => {
    open = await openDesign([{ elements: [...underlined(), shape("card", { left: 160, top: 104 })] }]);
    const { upperCanvasEl: board } = open.canvas;
    const chosenAfter = async (x: number, y: number) => {
      open.canvas.setActiveObject(new model.ActiveSelection([open.object("heading"), open.object("line")]));
      await userEvent.dragAndDrop(board, board, { sourcePosition: { x, y }, targetPosition: { x, y: y + 60 } });
      return open.canvas.getActiveObjects().map(({ id }) => id);
    };
    expect([await chosenAfter(185, 106), await chosenAfter(120, 105)]).toEqual([["card"], ["heading", "line"]]);
    expect(open.canvas.getActiveObject()!.top).toBeGreaterThan(100);
  });

  test("a row of small dots that are chosen is moved by a press a little beside it, and not the card below", async () => {
    const dots = ["a", "b", "c"].map((id, index) => shape(id, { left: 100 + 30 * index, top: 100, width: 4, height: 4 }));
    open = await openDesign([{ elements: [shape("card", { top: 0, width: 400, height: 300 }), ...dots] }]);
    const { upperCanvasEl: board } = open.canvas;
    open.canvas.setActiveObject(new model.ActiveSelection(["a", "b", "c"].map(open.object)));
    await userEvent.dragAndDrop(board, board, { sourcePosition: { x: 115, y: 106 }, targetPosition: { x: 115, y: 166 } });
    expect([open.object("card").top, open.canvas.getActiveObject()!.top]).toEqual([0, 160]);
  });

  test("with Shift, a click beside the next element keeps those chosen before, and ends what is typed", async () => {
    open = await openDesign([{ elements: [shape("a"), shape("b", { left: 100 }), words("c", "Tea", { left: 200 })] }]);
    const { upperCanvasEl: board } = open.canvas;
    const miss = () => userEvent.click(board, { position: { x: 350, y: 200 }, modifiers: ["Shift"] });
    open.canvas.setActiveObject(new model.ActiveSelection([open.object("a"), open.object("b")]));
    await miss();
    expect(open.canvas.getActiveObjects().map(({ id }) => id)).toEqual(["a", "b"]);
    await userEvent.dblClick(board, { position: { x: 210, y: 30 } });
    await miss();
    expect(open.bridge.selection()).toBeNull();
  });

  test("with Shift, a frame adds to what was chosen, and moves nothing", async () => {
    open = await openDesign([{ elements: [shape("a"), shape("b", { left: 100 }), shape("c", { left: 200 }), shape("d", { left: 300 })] }]);
    open.canvas.setActiveObject(new model.ActiveSelection([open.object("a"), open.object("b")]));
    const { upperCanvasEl: board } = open.canvas;
    const { left, top } = board.getBoundingClientRect();
    const mouse = (type: string, on: EventTarget, x: number, y: number) => on.dispatchEvent(new MouseEvent(type, { clientX: left + x, clientY: top + y, bubbles: true, shiftKey: true }));
    mouse("mousedown", board, 290, 200);
    mouse("mousemove", document, 210, 30);
    mouse("mouseup", document, 210, 30);
    expect(open.canvas.getActiveObjects().map(({ id }) => id)).toEqual(["a", "b", "c"]);
    open.bridge.clearSelection();
    expect(open.canvas.getObjects().map((object) => Math.round(object.left))).toEqual([20, 100, 200, 300]);
  });

  test("with Shift, a masked picture comes and goes with its mask", async () => {
    open = await openDesign([{ elements: [...pair("a", 50), ...pair("b", 150), shape("name", { left: 250, top: 100 })] }]);
    const chosenAfter = async (x: number, modifiers: "Shift"[] = ["Shift"]) => {
      await userEvent.click(open.canvas.upperCanvasEl, { position: { x, y: 120 }, modifiers });
      return open.canvas.getActiveObjects().map(({ id }) => id);
    };
    expect(await chosenAfter(70, [])).toEqual(["a's"]);
    expect(await chosenAfter(270)).toEqual(["a", "a's", "name"]);
    expect(await chosenAfter(170)).toEqual(["a", "a's", "b", "b's", "name"]);
    expect(await chosenAfter(70)).toEqual(["b", "b's", "name"]);
  });

  test("among several chosen elements, a click chooses what it hits, or nothing, the menu is for others between them, too, and a double click opens a text", async () => {
    open = await openDesign([{ elements: [shape("a"), shape("between", { left: 70 }), words("b", "Tea", { left: 130 })] }]);
    const { upperCanvasEl: board } = open.canvas;
    const chosenAfter = async (x: number, press: (x: number) => unknown) => {
      open.canvas.setActiveObject(new model.ActiveSelection([open.object("a"), open.object("b")]));
      await press(x);
      return open.canvas.getActiveObjects().map(({ id }) => id);
    };
    const click = (x: number) => userEvent.click(board, { position: { x, y: 30 } });
    expect([await chosenAfter(40, click), await chosenAfter(90, click), await chosenAfter(65, click)]).toEqual([["a"], ["between"], []]);
    const { left, top } = board.getBoundingClientRect();
    const openMenu = (x: number) => open.bridge.chooseUnderPointer(new MouseEvent("contextmenu", { clientX: left + x, clientY: top + 30 }));
    expect([await chosenAfter(40, openMenu), await chosenAfter(90, openMenu)]).toEqual([["a", "b"], ["between"]]);
    open.bridge.selectAll();
    await userEvent.dblClick(board, { position: { x: 140, y: 30 } });
    await userEvent.keyboard("Milk");
    expect(open.object("b")).toMatchObject({ text: "Milk" });
  });

  test.each([
    ["a line of text", [words("above", "MMMM", { width: 80, top: 50 }), words("below", "MMMM", { width: 80, top: 85 })]],
    ["a thin line", [words("below", "MMMM", { width: 80, top: 85 }), shape("above", { width: 80, height: 2, top: 64 })]],
  ])("a click chooses %s, though the dot that turns the chosen text below lies on it", async (_name, elements) => {
    open = await openDesign([{ elements }]);
    open.canvas.setActiveObject(open.object("below"));
    const { x, y } = open.object("below").oCoords["mtr"];
    await userEvent.click(open.canvas.upperCanvasEl, { position: { x, y } });
    expect(open.bridge.selection()).toMatchObject({ id: "above" });
  });

  test("a pull at the side of a word that can't be narrower chooses nothing where it ends", async () => {
    open = await openDesign([{ elements: [words("word", "MMMM", { width: 20, top: 50 }), words("below", "MMMM", { top: 90 })] }]);
    open.bridge.selectLayer("word");
    const { x, y } = open.object("word").oCoords["mr"];
    const { upperCanvasEl: canvas } = open.canvas;
    await userEvent.dragAndDrop(canvas, canvas, { sourcePosition: { x, y }, targetPosition: { x: x - 30, y: 105 } });
    expect(open.bridge.selection()).toMatchObject({ id: "word" });
  });

  test("a click chooses the number on a photo's corner, under the photo's handle, but not the card behind or the next photo; with Shift, too", async () => {
    const card = shape("card", { left: 0, top: 0, width: 300, height: 200 });
    open = await openDesign([{ elements: [card, shape("photo", { left: 100, top: 50, width: 100, height: 100 }), shape("number", { left: 90, top: 40, width: 20, height: 20 }), shape("next", { left: 200, top: 50, width: 100, height: 110 })] }]);
    const chosenAfter = async (x: number, y: number, modifiers: "Shift"[] = []) => {
      open.bridge.selectLayer("photo");
      await userEvent.click(open.canvas.upperCanvasEl, { position: { x, y }, modifiers });
      return open.canvas.getActiveObjects().map(({ id }) => id);
    };
    expect([await chosenAfter(100, 50), await chosenAfter(202, 152)]).toEqual([["number"], ["photo"]]);
    expect([await chosenAfter(100, 50, ["Shift"]), await chosenAfter(202, 152, ["Shift"])]).toEqual([["photo", "number"], ["photo"]]);
  });

  test("among several chosen elements, a click chooses one, and with Shift lets go of it, also under a handle of their frame", async () => {
    open = await openDesign([{ elements: [shape("a"), shape("b", { left: 100 })] }]);
    const chosenAfter = async (modifiers: "Shift"[]) => {
      open.bridge.selectAll();
      await userEvent.click(open.canvas.upperCanvasEl, { position: { x: 22, y: 22 }, modifiers });
      return open.canvas.getActiveObjects().map(({ id }) => id);
    };
    expect([await chosenAfter([]), await chosenAfter(["Shift"])]).toEqual([["a"], ["b"]]);
  });

  test("a frame around a masked picture and a masked pattern leaves the pattern behind them, and its neighbours' pictures, which reach into it unseen", async () => {
    const ground = words("ground", "Tea", { type: "textboxPattern", left: 110, top: 100, width: 380 });
    const [b, picture] = pair("b", 100);
    const masked = { ...ground, id: "b's pattern", clipPath: picture!.clipPath };
    open = await openDesign([{ elements: [ground, ...pair("a", 50), b!, picture!, masked, ...pair("c", 150)] }]);
    const { upperCanvasEl: board } = open.canvas;
    const { left, top } = board.getBoundingClientRect();
    const mouse = (type: string, on: EventTarget, x: number, y: number) => on.dispatchEvent(new MouseEvent(type, { clientX: left + x, clientY: top + y, bubbles: true }));
    const chosenFrom = (y: number) => {
      mouse("mousedown", board, 95, y);
      mouse("mousemove", document, 145, y + 60);
      mouse("mouseup", document, 145, y + 60);
      return open.canvas.getActiveObjects().map(({ id }) => id);
    };
    expect(chosenFrom(90)).toEqual(["b", "b's", "b's pattern"]);
    open.bridge.nudge(0, 100);
    open.bridge.clearSelection();
    expect(chosenFrom(190)).toEqual(["b", "b's", "b's pattern"]);
  });

  test("a frame that reaches a mask where its picture is clear takes the picture along", async () => {
    const [mask, picture] = pair("a", 50);
    open = await openDesign([{ elements: [mask!, { ...picture!, fill: "" }] }]);
    expect(open.canvas.collectObjects({ left: 40, top: 90, width: 20, height: 20 }).map(({ id }) => id)).toEqual(["a's", "a"]);
  });

  test("a frame around a dot with its number leaves the number beside it, whose box reaches over the dot", async () => {
    const number = (id: string, left: number) => words(id, "5", { left: left - 100, top: 100, width: 220, textAlign: "center" });
    open = await openDesign([{ elements: [shape("dot", { left: 50, top: 100, width: 20, height: 20 }), number("on it", 50), number("beside", 150)] }]);
    const { upperCanvasEl: board } = open.canvas;
    const { left, top } = board.getBoundingClientRect();
    const mouse = (type: string, on: EventTarget, x: number, y: number) => on.dispatchEvent(new MouseEvent(type, { clientX: left + x, clientY: top + y, bubbles: true }));
    mouse("mousedown", board, 40, 90);
    mouse("mousemove", document, 85, 130);
    mouse("mouseup", document, 85, 130);
    expect(open.canvas.getActiveObjects().map(({ id }) => id)).toEqual(["dot", "on it"]);
  });

  test("a frame around a dot leaves the ring of words that it lies in, unless it reaches the letters", async () => {
    const path = { type: "path", path: [["M", 0, 80], ["A", 80, 80, 0, 1, 1, 1, 80]], fill: "", stroke: "" };
    const ring = { ...words("ring", "JANUARY FEBRUARY MARCH APRIL MAY JUNE JULY"), type: "textPath", left: 100, top: 20, pathAlign: "center", path };
    open = await openDesign([{ elements: [shape("dot", { left: 175, top: 95, width: 10, height: 10 }), ring] }]);
    const { canvas } = open;
    const chosenUpTo = (width: number) => canvas.collectObjects({ left: 165, top: 85, width, height: 30 }).map(({ id }) => id);
    expect([chosenUpTo(30), chosenUpTo(100)]).toEqual([["dot"], ["ring", "dot"]]);
  });

  const line = { fill: "", stroke: "#000000", strokeWidth: 1 };
  const wreath = '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="200"><ellipse cx="150" cy="100" rx="148" ry="98" fill="none" stroke="#339933" stroke-width="4"/></svg>';
  test.each([
    ["rectangle", shape("border", line)],
    ["ellipse", shape("border", { ...line, type: "ellipse", rx: 150, ry: 100 })],
    ["picture of a wreath", picture("border", { src: `data:image/svg+xml,${encodeURIComponent(wreath)}` })],
  ])("a frame around a dot leaves the %s that it lies in, unless it reaches the line", async (_name, border) => {
    const place = { left: 0, top: 0, width: 300, height: 200 };
    open = await openDesign([{ elements: [{ ...border, ...place }, shape("dot", { left: 145, top: 95, width: 10, height: 10 })] }]);
    const { canvas } = open;
    const chosenUpTo = (width: number) => canvas.collectObjects({ left: 135, top: 85, width, height: 30 }).map(({ id }) => id);
    expect([chosenUpTo(30), chosenUpTo(170)]).toEqual([["dot"], ["dot", "border"]]);
  });

  test("a large frame chooses a thin line that leads out of it, and leaves the glowing border around it", async () => {
    const glow = { color: "#00ffff", blur: 60 };
    const border = shape("border", {
      left: 10, top: 10, width: 980, height: 980, fill: "", stroke: "#00ffff", strokeWidth: 4,
      shadow: { ...glow, offsetX: 0, offsetY: 0 }, zunStyles: { shadowLayers: [{ ...glow, x: 0, y: 0 }] },
    });
    open = await openDesign([{ elements: [border, shape("line", { left: 100, top: 500, width: 800, height: 1 })] }], {}, { width: 1000, height: 1000 });
    expect(open.canvas.collectObjects({ left: 40, top: 40, width: 700, height: 800 }).map(({ id }) => id)).toEqual(["line"]);
  });

  test("a click beside the ink chooses nothing, though the hand shakes; a frame of three pixels chooses", async () => {
    open = await openDesign([{ elements: [shape("dot", { left: 101, top: 90 })] }]);
    const { upperCanvasEl: board } = open.canvas;
    const { left, top } = board.getBoundingClientRect();
    const chosenOver = (distance: number) => {
      const mouse = (type: string, on: EventTarget, by: number) => on.dispatchEvent(new MouseEvent(type, { clientX: left + 100 + by, clientY: top + 100, bubbles: true }));
      mouse("mousedown", board, 0);
      mouse("mousemove", document, distance);
      mouse("mouseup", document, distance);
      return open.canvas.getActiveObjects().map(({ id }) => id);
    };
    expect([chosenOver(2), chosenOver(3)]).toEqual([[], ["dot"]]);
  });

  test("a colour that is given up leaves each element its own, selected as before, and no step", async () => {
    open = await openDesign([{ elements: [shape("a"), words("t", "Tea", { styles: { 0: { 1: { fill: "#cc3300" } } } })] }]);
    const { bridge } = open;
    bridge.selectAll();
    const before = bridge.serialisePage();
    const selected = bridge.selection();
    bridge.applyEach({ fill: "#00ff00" }, false);
    // The colour that the swatch had at first may be crossed more than once.
    await Promise.all([bridge.giveUp(), bridge.giveUp()]);
    expect(bridge.serialisePage()).toEqual(before);
    expect(bridge.selection()).toEqual(selected);
    expect([bridge.canUndo(), bridge.canRedo()]).toEqual([false, false]);
  });
});
