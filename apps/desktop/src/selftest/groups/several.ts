/** Several elements selected together: what they share, what they don't, and one entry for all. */
import type { model } from "@wenucraft/canvas-engine";
import { addElements, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

/**
 * The check calls below use these same texts, and `as const` passes them to FrameOf as literal
 * types, so both places change together.
 */
const checks = [
  "several texts selected: the panel says what they share and admits what they do not",
  "and one number, typed once, reaches all of them",
  "bold across a group that disagrees turns it on for all of them, then off",
  "a text chosen with a picture styles the text and does not claim to style two",
  "a selection with no text in it offers no type, and says why",
  "a collapsed Text Style header says which font and how big",
  "and the multiple-selection block leaves the page as it found it",
] as const;
type Run = FrameOf<typeof checks>;

export const several: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await addElements(frame);
  },
  // The order matters: textsThatDiffer leaves its two text boxes on the page and returns their
  // ids, and withAPicture works on the first of them. The undoing waits until the three parts are
  // done and compares the page with the text taken at the start.
  async run(frame: Run) {
    const start = await frame.scene(async ({ select, pageText }) => (await select(), pageText()));
    const ids = await textsThatDiffer(frame);
    await withAPicture(frame, ids);
    await withoutText(frame);
    const left = await frame.scene(async ({ undoTo, pageText }, page) => ({ steps: await undoTo(page, 40), same: pageText() === page }), start);
    frame.check("and the multiple-selection block leaves the page as it found it", left.same, `${left.steps} step(s) back`);
  },
};

async function textsThatDiffer({ scene, check }: Run): Promise<string[]> {
  const seen = await scene(async ({ add, texts, select, find, need, set, tidy, buttons, wait, idOf }) => {
    // The page has to use at least two different fonts: the new boxes take the first two distinct
    // families, and the panel is then expected to say "Several fonts".
    const families = [...new Set(texts().map(({ fontFamily }) => fontFamily))];
    const [one, two] = [await add("Add a text box"), await add("Add a text box")] as [model.Textbox, model.Textbox];
    // The two boxes differ in the six properties set here. Line height is left alone, which makes
    // it the shared value the panel should still show as 1.16.
    one.set({ fontSize: 40, fontWeight: "bold", textAlign: "left", charSpacing: 0, fill: "#ff0000", fontFamily: families[0] });
    two.set({ fontSize: 18, fontWeight: "normal", textAlign: "center", charSpacing: 120, fill: "#0000ff", fontFamily: families[1] });
    await select(one, two);

    // Falls back to the placeholder when the value is empty, so "Mixed" is recognised whether the
    // field holds it as a value or as a hint.
    const field = (name: string) => {
      const { value, placeholder } = need<HTMLInputElement>(`wenu-text-style .${name}`);
      return value || placeholder;
    };
    const bold = () => buttons("wenu-text-style .toggles")[0]!;
    const aligns = () => buttons("wenu-text-style .align");
    const shown = {
      size: field("font-size"), letter: field("char-spacing"), line: field("line-height"),
      font: tidy(need("wenu-font-picker .current").textContent), bold: bold().className, alignsLit: aligns().filter(({ className }) => className === "on").length,
      colour: need("wenu-several-style .colour").textContent.includes("Several colours"),
    };
    await set("wenu-text-style .font-size", "28");
    // Takes the size from both texts and from the panel, hence three times 28: a panel showing the
    // number without passing it on would fail, and so would the reverse.
    const sizes = [one.fontSize, two.fontSize, Number(field("font-size"))];
    const weights: unknown[] = [];
    // The first round starts from one bold and one normal text and must make both bold with the
    // button "on". The second starts from agreement and must make both normal.
    for (let i = 0; i < 2; i += 1) {
      bold().click();
      await wait(300);
      weights.push(one.fontWeight, two.fontWeight, bold().className);
    }
    aligns()[2]!.click();
    await wait(300);
    const alignments = [one.textAlign, two.textAlign];

    await select(one);
    const header = () => need("wenu-inspector [data-section=element]");
    // The header is a toggle, so it is clicked only when open. A click on a closed one would
    // unfold it, and the text read next would be that of the open state.
    if (header().ariaExpanded === "true") header().click();
    await wait(300);
    const folded = tidy(header().textContent);
    header().click();
    await wait(300);
    const unfolded = header().ariaExpanded === "true" && Boolean(find("wenu-text-style"));
    // Ids are returned instead of the objects, and the next part finds its text again with byId.
    return { shown, sizes, weights, alignments, folded, unfolded, ids: [one, two].map(idOf) };
  });
  const { shown, sizes, weights, alignments } = seen;
  const admits = shown.size === "Mixed" && shown.letter === "Mixed" && shown.font.includes("Several fonts") && shown.bold === "some" && shown.alignsLit === 0 && shown.colour;
  check("several texts selected: the panel says what they share and admits what they do not", admits && shown.line === "1.16", JSON.stringify(shown));
  check("and one number, typed once, reaches all of them", sizes.join() === "28,28,28" && alignments.join() === "right,right", JSON.stringify({ sizes, alignments }));
  // The trailing comma is intended: the last item is the button's class, which is empty once bold
  // is off.
  check("bold across a group that disagrees turns it on for all of them, then off", weights.join() === "bold,bold,on,normal,normal,", weights.join(" "));
  // The 28 was typed earlier for both texts. A name containing "zunFont" is an internal family
  // name and must not be what the header shows.
  check("a collapsed Text Style header says which font and how big", seen.folded.includes("28") && !seen.folded.includes("zunFont") && seen.unfolded, `header read "${seen.folded}"`);
  return seen.ids;
}

async function withAPicture({ scene, check }: Run, ids: string[]): Promise<void> {
  const seen = await scene(async ({ byId, pictures, select, find, tidy, set }, id) => {
    const [text, picture] = [byId(id) as model.Textbox, pictures()[0]!];
    await select(text, picture);
    const panel = tidy(find("wenu-text-style")?.textContent);
    // 33 differs from the 28 set before, so the text can't pass with its old size. The picture is
    // then checked for a fontSize property, which it would have if the entry had been written to
    // it as well.
    await set("wenu-text-style .font-size", "33");
    return { head: tidy(find("wenu-inspector .kind")?.textContent), offersType: panel !== "", saysTwoTexts: panel.includes("2 texts"), textSize: text.fontSize, pictureHasNoFontSize: !("fontSize" in picture) };
  }, ids[0]!);
  check("a text chosen with a picture styles the text and does not claim to style two",
    seen.offersType && !seen.saysTwoTexts && seen.textSize === 33 && seen.pictureHasNoFontSize, JSON.stringify(seen));
}

async function withoutText({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ add, select, find, set, tidy }) => {
    const two = [await add("Add a rectangle"), await add("Add a rectangle")];
    // Two different fills to begin with, so that ending with #00ff00 on both shows that one entry
    // reached the two of them.
    two.forEach((rect, index) => rect.set({ fill: ["#112233", "#445566"][index] }));
    await select(...two);
    // Read before the colour is set, while the panel still describes the selection as it was made.
    const [offersType, says] = [Boolean(find("wenu-text-style")), tidy(find("wenu-inspector .hint")?.textContent)];
    await set(".fill-colour input[type=color]", "#00ff00");
    return { offersType, says, colours: two.map(({ fill }) => fill) };
  });
  check("a selection with no text in it offers no type, and says why",
    !seen.offersType && seen.says.includes("no type to change") && seen.colours.join() === "#00ff00,#00ff00", JSON.stringify(seen));
}
