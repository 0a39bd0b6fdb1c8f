import { FabricText } from "../../model";
import type { Hook } from "../../util/install-once";

interface SpanWriter {
  getSvgSpanStyles(style: object, useWhiteSpace?: boolean): string;
}

/** A text's font and its fallbacks are separate families, not one family with commas in its name. */
export const SvgFontStackHook: Hook = {
  hook() {
    const texts = FabricText.prototype as unknown as SpanWriter;
    const { getSvgSpanStyles } = texts;
    texts.getSvgSpanStyles = function (...style) {
      const css = getSvgSpanStyles.apply(this, style);
      return css.replace(/font-family: '([^',]*,[^']*)'/, (_, stack: string) => `font-family: ${familiesOf(stack)}`);
    };
  },
};

const familiesOf = (stack: string) =>
  stack
    .split(",")
    .map((name) => name.trim().replace(/^["']|["']$/g, ""))
    .filter(Boolean)
    .map((name) => `'${name}'`)
    .join(", ");
