/** The header, its export panel, and the hand that moves the board. */
import type { Frame } from "../frame";

export async function editorControls(frame: Frame): Promise<void> {
  await headerClicks(frame);
  await exportPanel(frame);
  await panning(frame);
  await frame.capture("app-editor.png");
}

async function headerClicks({ scene, check }: Frame): Promise<void> {
  const { controls, dead, open, drags } = await scene(async ({ need, all, find, wait }) => {
    const menu = need("wenu-export-menu button.primary");
    menu.click();
    await wait(250);
    const region = (element: Element) => {
      for (let at: Element | null = element; at && at !== document.documentElement; at = at.parentElement) {
        const value = getComputedStyle(at).getPropertyValue("-webkit-app-region");
        if (value && value !== "none") return value;
      }
      return "none";
    };
    const found = [...new Set(all("header button, header input, header select, header [role=dialog] button"))];
    const isOpen = Boolean(find("wenu-export-menu [role=dialog]"));
    menu.click();
    return {
      controls: found.length,
      dead: found.filter((control) => region(control) === "drag").map((control) => (control.textContent || control.title || control.tagName).trim().slice(0, 20)),
      open: isOpen,
      // Were the header no handle itself, there would be nothing to look for.
      drags: region(need("header")) === "drag",
    };
  });
  check(
    "every header control receives clicks (not window-drag)",
    controls > 5 && dead.length === 0 && open && drags,
    dead.length > 0 ? `dead: ${dead.join(", ")}` : `${controls} controls, export menu included`,
  );
}

async function exportPanel({ scene, check }: Frame): Promise<void> {
  const closing = await scene(async ({ need, find, wait }) => {
    const menu = need("wenu-export-menu button.primary");
    const panel = () => find("wenu-export-menu [role=dialog]");
    const press = async (element: Element) => {
      element.dispatchEvent(new PointerEvent("pointerdown", { pointerId: 21, bubbles: true, cancelable: true }));
      await wait(250);
    };
    const closedBy = async (selector: string) => {
      if (!panel()) menu.click();
      await wait(300);
      const opened = Boolean(panel());
      await press(need(selector));
      return opened && !panel();
    };
    menu.click();
    await wait(300);
    const opened = panel();
    if (opened) await press(opened);
    const inside = Boolean(opened && panel());
    return { inside, board: await closedBy("wenu-canvas .stage"), inspector: await closedBy("wenu-inspector") };
  });
  check("the export panel closes when the pointer goes down outside it", Object.values(closing).every(Boolean), JSON.stringify(closing));
}

async function panning({ scene, check }: Frame): Promise<void> {
  const pan = await scene(async ({ canvas, select, need, wait, until }) => {
    const picture = canvas().getObjects().find(({ type }) => type === "image");
    if (!picture) return { picture: false };
    await select(picture);
    const place = () => `${picture.left.toFixed(2)} ${picture.top.toFixed(2)}`;
    const [before, stage] = [place(), need("wenu-canvas .stage")];
    const key = (type: string) => document.dispatchEvent(new KeyboardEvent(type, { code: "Space", key: " ", bubbles: true, cancelable: true }));
    const box = stage.getBoundingClientRect();
    const pointer = async (type: string, dx: number, dy: number) => {
      const at = { clientX: box.left + box.width / 2 + dx, clientY: box.top + box.height / 2 + dy };
      stage.dispatchEvent(new PointerEvent(type, { ...at, pointerId: 31, button: 0, buttons: type === "pointerup" ? 0 : 1, bubbles: true, cancelable: true }));
      await wait(100);
    };
    key("keydown");
    const hand = Boolean(await until(() => stage.classList.contains("hand"), 150, 3000));
    await pointer("pointerdown", 0, 0);
    await pointer("pointermove", -40, -30);
    const holdsBoard = stage.classList.contains("grabbing");
    await pointer("pointerup", -40, -30);
    key("keyup");
    const handOff = Boolean(await until(() => !stage.classList.contains("hand"), 250, 3000));
    return { hand, holdsBoard, handOff, keptSelection: canvas().getActiveObject() === picture, artworkStayedPut: place() === before };
  });
  check("panning with space keeps the selection", Object.values(pan).every(Boolean), JSON.stringify(pan));
}
