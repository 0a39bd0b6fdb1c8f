import { FabricText, reviveObject, Textbox, type ElementRecord } from "../model";
import { Fonts } from "../loading/fonts";
import { mongoObjectId } from "../util/element-id";
import { CanvasService } from "./canvas-service";
import { Element2, type ElementOptions } from "./element2";
import { colorAgainst } from "./generate-the-opposite-color";

/** What a new text says until something is typed. */
export const PLACEHOLDER_TEXT = "Enter text here...";
/** What the editor's own say: real words, which stay when nobody types. */
export const NEW_TEXT = "New text";

const SMALL_PAGE = 200;

export class TextBox extends Element2 {
  async add(options: ElementOptions): Promise<void> {
    const { fontFamily, left, top, scaleX = 1, scaleY = 1, zunElementId } = options;
    if (fontFamily && !Fonts.isFontLoaded(fontFamily)) await awaitFont(fontFamily);

    const text = options.text || PLACEHOLDER_TEXT;
    const color = CanvasService.getOption("colors").at(-1) ?? colorAgainst(this.canvas);
    const pageWidth = this.canvas.zun_canvas_width;
    const fontSize = Math.ceil(pageWidth / (pageWidth < SMALL_PAGE ? 1.5 : 9));
    const font = { fontSize, textAlign: "center" as const, ...(fontFamily && { fontFamily }) };
    const width = options.isCenter
      ? pageWidth < SMALL_PAGE ? (pageWidth / scaleX) * 0.9 : pageWidth * 0.95
      : new FabricText(text, font).width + 5;

    const box = new Textbox(text, { ...font, width, left, top, scaleX, scaleY, fill: color, strokeWidth: 0 });
    box.set({
      id: mongoObjectId(),
      zunElementId,
      zunElementType: "text",
      zunStyles: { color },
      zunSelectionControl: "turn_off_middle_point",
      perPixelTargetFind: true,
      _controlsVisibility: shownHandles(),
    });
    this.place(box, options, !globalThis.isConvertImageToText);
    this.canvas.zunDataChanged();
  }

  /** Adds copies of stored texts as they are, none of them selected. */
  async addCopyText(records: ElementRecord[]): Promise<void> {
    this.canvas.setLoading(true);
    try {
      await Fonts.awaitFontsLoaded(records);
      for (const record of records) {
        this.canvas.add(await reviveObject({ ...structuredClone(record), type: "textbox", id: mongoObjectId() }));
      }
      this.canvas.renderAll();
      this.canvas.zunDataChanged();
    } finally {
      this.canvas.setLoading(false);
    }
  }
}

async function awaitFont(fontFamily: string) {
  const families = Fonts.parseFontStack(fontFamily);
  await Fonts.insertFontStylesheetLink(families);
  await Fonts.isAllFontsLoad(families);
}

function shownHandles() {
  const handles = ["tl", "tr", "bl", "br", "ml", "mr", "mt", "mb", "mtr"];
  const shown = globalThis.isMobile ? ["ml", "br", "tr", "mtr"] : ["tl", "tr", "bl", "br", "ml", "mr", "mtr"];
  return Object.fromEntries(handles.map((handle) => [handle, shown.includes(handle)]));
}
