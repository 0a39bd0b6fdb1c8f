/** The library's designs beside the page, guides, and codes for phones. */
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

/**
 * Tests three editor features in turn on one open design: the cards of the Designs panel, the page
 * guides and the QR dialog. Each part works the real controls in a scene and returns plain values,
 * which are judged outside it; the guides are also looked up in the vault after a save. The
 * Designs panel has to be showing when the run starts, and its part ends by switching to Layers.
 */
const checks = [
  "the Designs panel shows a preview big enough to recognise, at the design's own shape",
  "and the name gets the width rather than the size",
  "the card's actions are behind one button, in a menu that stays on screen",
  "renaming a design from that menu opens ready to type, and Escape leaves the name alone",
  "the menu closes on a click outside it; Layers comes back",
  "centre guides are added from the page panel",
  "guides show on the board but never in an export",
  "elements snap to a guide",
  "guides are saved in orvane terms",
  "QR code: previewed, added as a vector SVG shape",
  "QR code undoes",
] as const;
type Run = FrameOf<typeof checks>;

export const panels: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    // Waits for a first card, because designs() measures the cards without waiting for them.
    await frame.scene(({ showTool, find }) => showTool("Designs", () => find("wenu-designs .row")));
  },
  async run(frame: Run) {
    await designs(frame);
    await guides(frame);
    await qrCode(frame);
  },
};

async function designs({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ all, find, need, wait, buttons, tidy, pressTool, until }) => {
    const rows = () => all("wenu-designs .row");
    const box = (selector: string, row = rows()[0]!) => row.querySelector(selector)!.getBoundingClientRect();
    const name = () => tidy(rows()[0]!.querySelector(".name")?.textContent);
    // Compares the declared ratio with the drawn one: "1080 / 1350" is 0.8, so a 96 by 120 preview
    // passes, while 96 by 110 gives 0.87 and fails the 0.05 tolerance.
    const proportioned = rows().every((row) => {
      const [width, height] = row.querySelector<HTMLElement>(".thumb")!.style.aspectRatio.split("/").map(Number);
      const drawn = box(".thumb", row);
      return Math.abs(drawn.width / drawn.height - width! / height!) < 0.05;
    });
    // The name is noted before the rename field opens, as the reference for what Escape has to
    // leave in place.
    const shown = { rows: rows().length, thumb: [box(".thumb").width, box(".thumb").height].map(Math.round), name: Math.round(box(".name").width), nameText: name(), proportioned };

    const menu = () => find("wenu-designs .menu");
    // Opens the menu of one card and tells whether its whole box lies within the window. A menu
    // that does not open makes the scene throw here.
    const openMenu = async (row: HTMLElement) => {
      row.querySelector<HTMLElement>(".more")!.click();
      await until(menu, 300);
      const { left, top, right, bottom } = menu()!.getBoundingClientRect();
      return left >= 0 && top >= 0 && right <= innerWidth && bottom <= innerHeight;
    };
    const onScreen = await openMenu(rows()[0]!);
    const items = buttons("wenu-designs .menu").map((button) => tidy(button.textContent));
    // Relies on Rename being the first item, which the check on the item texts confirms.
    buttons("wenu-designs .menu")[0]!.click();
    const field = await until(() => find<HTMLInputElement>("wenu-designs .rename"), 300);
    // Taken before Escape, while the field still exists. The selected length has to equal the
    // name's length: for a name of five letters, a selection from 0 to 5 means that typing
    // replaces the whole of it.
    const rename = {
      focused: document.activeElement === field, startsFrom: field?.value, menuClosed: !menu(),
      selected: (field?.selectionEnd ?? 0) - (field?.selectionStart ?? 0),
    };
    // The event has to bubble to reach a listener placed on an ancestor of the field.
    field?.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true }));
    await wait(300);
    const kept = !find("wenu-designs .rename") && name() === shown.nameText;

    // The scrim takes the click outside the menu, so clicking it directly stands in for a click
    // elsewhere on the page.
    const closesOnClickOutside = async () => {
      need("wenu-designs .scrim").click();
      await wait(300);
      return !menu();
    };
    await openMenu(rows()[0]!);
    const closed = await closesOnClickOutside();
    // Puts the last card at the lower edge, where a menu opening downwards has the least room.
    rows().at(-1)!.scrollIntoView({ block: "end" });
    const lowCard = await openMenu(rows().at(-1)!);
    await closesOnClickOutside();
    await pressTool("Layers", () => find("wenu-layers"));
    return { shown, items, onScreen, lowCard, rename, kept, closed, layers: Boolean(find("wenu-layers")) };
  });
  const { shown, rename } = seen;
  check("the Designs panel shows a preview big enough to recognise, at the design's own shape",
    shown.rows > 1 && shown.thumb[1]! >= 100 && shown.thumb[0]! >= 60 && shown.proportioned, `${shown.rows} card(s), preview ${shown.thumb.join("×")}`);
  check("and the name gets the width rather than the size", shown.name >= 110, `"${shown.nameText}" has ${shown.name}px`);
  check("the card's actions are behind one button, in a menu that stays on screen",
    seen.items.join() === "Rename…,Duplicate,Delete" && seen.onScreen && seen.lowCard, JSON.stringify({ items: seen.items, onScreen: seen.onScreen, lowCard: seen.lowCard }));
  check("renaming a design from that menu opens ready to type, and Escape leaves the name alone",
    rename.focused && rename.menuClosed && rename.selected > 0 && rename.selected === rename.startsFrom?.length && seen.kept, `${JSON.stringify(rename)}, escape kept the name: ${seen.kept}`);
  check("the menu closes on a click outside it; Layers comes back", seen.closed && seen.layers, JSON.stringify({ closed: seen.closed, layers: seen.layers }));
}

/**
 * Adds both centre guides, looks for them on the board and in an export, drags a rectangle onto
 * one, and then reads the saved document.
 */
async function guides({ scene, check, app, state }: Run): Promise<void> {
  const seen = await scene(async ({ select, need, all, canvas, wait, add, save }) => {
    await select();
    const { zun_canvas_width: width } = canvas();
    const click = async (selector: string) => {
      need(`wenu-page-panel ${selector}`).click();
      await wait(300);
    };
    await click(".guide-centre");
    // A chip's text includes the × of its remove button, which is taken off to leave the guide's
    // own label.
    const chips = all("wenu-page-panel .guide-chip").map((chip) => chip.textContent.replace("×", "").trim());
    // renderAll draws at once, so the pixel read below already contains the guides.
    canvas().renderAll();
    // Entries 0, 4 and 5 of the transform are the zoom and the two pan offsets. For a page 800
    // wide at zoom 0.5, pan 20 and a retina scale of 2, the centre lies at 400 × 0.5 + 20 = 220,
    // which is canvas pixel 440.
    const [zoom, , , , panX, panY] = canvas().viewportTransform;
    const scale = canvas().getRetinaScaling();
    // The middle of the page's upper edge lies in the line's first dash.
    const px = [...canvas().contextContainer.getImageData(Math.round((width / 2) * zoom + panX) * scale, Math.round(3 * zoom + panY) * scale, 1, 1).data];
    const picture = () => canvas().toCanvasElement(1).toDataURL();
    const shown = picture();
    // Hides the guides for a second export picture and then shows them again, since the snapping
    // below needs them.
    await click(".guides-show");
    const sameExport = picture() === shown;
    await click(".guides-show");

    const rect = await add("Add a rectangle");
    // Starts three units beside the guide: on a page 800 wide the left edge is set to 397 and has
    // to end at 400. A rectangle placed on the guide itself would prove nothing.
    rect.set({ left: width / 2 - 3 });
    rect.setCoords();
    // Fires the event of a drag by hand, so the snapping listeners run without a real pointer.
    canvas().fire("object:moving", { target: rect } as never);
    // One decimal is kept, so tiny floating point remainders do not break the exact comparison
    // with the centre.
    const snapped = Math.round(rect.getBoundingRect().left * 10) / 10;
    canvas().fire("object:modified", { target: rect } as never);
    // The last check reads the vault, so the guides have to be saved before the scene ends.
    await save();
    return { chips, px, sameExport, snapped, centre: width / 2 };
  });
  check("centre guides are added from the page panel", seen.chips.length === 2, seen.chips.join(", "));
  const [red, green, blue] = seen.px;
  // Blue above 180 with red below 90 identifies the guide's colour against a light page, where red
  // would be high as well.
  check("guides show on the board but never in an export", blue! > 180 && red! < 90 && seen.sameExport,
    `board pixel rgb(${red},${green},${blue}), export ${seen.sameExport ? "identical" : "DIFFERENT"} with guides hidden`);
  check("elements snap to a guide", seen.snapped === seen.centre, `left edge at ${seen.snapped}, guide at ${seen.centre}`);
  const grid = app.vault.get(state.designId)?.document.grid;
  check("guides are saved in orvane terms", grid?.unit === "px" && grid.v?.length === 1 && grid.h?.length === 1, JSON.stringify(grid));
}

async function qrCode({ scene, check }: Run): Promise<void> {
  const link = "https://example.org/reply?guest=maria-4";
  const { undone, ...seen } = await scene(async ({ need, enter, find, wait, count, until, objects, select, pageText, undo }, typed) => {
    await select();
    // The page's text form is kept to compare with after the undo, which is stricter than
    // comparing object counts.
    const start = pageText();
    const before = count();
    need("header .add-qr").click();
    const add = (await until(() => find<HTMLButtonElement>("wenu-qr-dialog .qr-add"), 300))!;
    // Has to be read before the text is entered, while the field is still empty.
    const disabledEmpty = add.disabled;
    enter(need<HTMLTextAreaElement>("wenu-qr-dialog .qr-text"), typed);
    await wait(300);
    const preview = Boolean(find("wenu-qr-dialog .preview svg path"));
    add.click();
    await until(() => count() > before);
    const code = objects().at(-1)!;
    // Fetches the stored shape itself, because the size of the code is read from its SVG.
    const svg = await (await fetch(code.zunShapeSrc!)).text();
    // The viewBox gives the modules per side: "0 0 29 29" yields 29 and just passes. Without a
    // match the number is NaN, which fails the comparison. Width and height may differ by less
    // than one unit.
    const found = {
      disabledEmpty, preview, added: count() === before + 1, zun: code.zunElementType, name: code.zunName, vector: code.type !== "image",
      square: Math.abs(code.getScaledWidth() - code.getScaledHeight()) < 1, stored: code.zunShapeSrc!.startsWith("wenu:"), modules: Number(/viewBox="0 0 (\d+)/.exec(svg)?.[1]),
    };
    await undo();
    return { ...found, undone: pageText() === start };
  }, link);
  const isRight = seen.disabledEmpty && seen.preview && seen.added && seen.zun === "shape" && seen.vector && seen.square && seen.stored;
  check("QR code: previewed, added as a vector SVG shape", isRight && seen.name === `QR ${link}` && seen.modules >= 29, JSON.stringify(seen));
  check("QR code undoes", undone);
}
