import type { PageObject } from "../editing/editing";
import { isText } from "../editing/texts";
import { areSeveral, coloursOf } from "../operations/look/fill";
import { readTextStyle } from "../operations/text/typography";
import type { SelectionSummary } from "./selection-summary";

/** The text properties on which several texts may differ, as `mixed` names them. */
const TEXT_KEYS = ["fontFamily", "bold", "italic", "underline", "textAlign", "lineHeight", "charSpacing"] as const;

/** One summary for several elements: what they agree on, and the names of what they don't. */
export function severalSummary(wrapper: SelectionSummary, members: PageObject[]): SelectionSummary {
  const texts = members.filter(isText);
  const opacities = members.map(({ opacity = 1 }) => opacity);
  const sizes = texts.map(({ fontSize }) => Math.round(fontSize ?? 0));
  const styles = texts.flatMap((text) => readTextStyle(text) ?? []);
  const colours = members.flatMap(coloursOf);
  const hasOneColour = !areSeveral(colours);
  const sharedColour = (hasOneColour && colours[0]) || null;

  return {
    ...wrapper,
    count: members.length,
    fill: sharedColour,
    fillKind: hasOneColour && sharedColour === null ? "none" : "color",
    opacity: opacities[0],
    fontSize: sizes[0] ?? wrapper.fontSize,
    fontFamily: styles[0]?.fontFamily ?? null,
    textStyle: styles.length > 0 ? { ...styles[0], range: null, curved: null, path: null, ...sharedTextColour(styles.map(({ color }) => color)) } : null,
    textCount: texts.length,
    mixed: [
      ...(hasOneColour ? [] : ["fill"]),
      ...(agree(opacities) ? [] : ["opacity"]),
      ...(agree(sizes) ? [] : ["fontSize"]),
      ...TEXT_KEYS.filter((key) => !agree(styles.map((style) => style[key]))),
    ],
  };
}

const agree = (values: unknown[]) => values.every((value) => value === values[0]);

const sharedTextColour = (colours: (string | null)[]) =>
  agree(colours) ? { color: colours[0], mixedColor: false } : { color: null, mixedColor: true };
