import { type FabricText, type IText, noTextStyles } from "../model";

type Style = string | number | boolean;

/** One style for the characters selected in a text that is being typed, or for the whole text. */
export const FormatText = {
  /** `isDirect` writes on the selected characters as asked, where a second press would otherwise take the style away again. */
  setStyle(text: FabricText, name: string, value: Style, isDirect = false): void {
    const { isEditing, selectionStart: start, selectionEnd: end } = text as IText;
    if (!isEditing) {
      setOnWhole(text, name, value);
      if (name === "fill") text.zunStyles = { ...text.zunStyles, color: value as string };
    } else if (isDirect) {
      text.setSelectionStyles({ [name]: value }, start, end);
    } else if (start === end || (start === 0 && end === text.text.length)) {
      setOnWhole(text, name, value);
    } else {
      toggleOnCharacters(text, name, value, start, end);
    }
    if (text.isEmptyStyles()) text.styles = noTextStyles();
    // The model draws a text anew when its own settings change, not when those of its characters do.
    text.dirty = true;
  },
};

/** The characters give up what they have of their own. */
function setOnWhole(text: FabricText, name: string, value: Style) {
  text.removeStyle(name as Parameters<FabricText["removeStyle"]>[0]);
  text.set(name, value);
}

function toggleOnCharacters(text: FabricText, name: string, value: Style, start: number, end: number) {
  const staysWhenRepeated = ["fill", "fontFamily", "zunElementId"].includes(name) || value === 0;
  text.getSelectionStyles(start, end).forEach((own, index) => {
    const isRepeated = (own as Record<string, Style>)[name] === value;
    text.setSelectionStyles({ [name]: isRepeated && !staysWhenRepeated ? "" : value }, start + index, start + index + 1);
  });
  text.setCoords();
}
