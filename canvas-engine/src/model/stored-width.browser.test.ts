import { expect, it } from "vitest";
import { type ElementRecord, reviveObject, Textbox } from ".";

it("a text box that is saved in a wider substitute for its font has its own width and place where that font is there", async () => {
  const stored: ElementRecord = { type: "textbox", text: "14", left: 300, width: 75, fontSize: 60, textAlign: "center" };
  const substituted = (await reviveObject({ ...stored, fontSize: 120 })) as Textbox;
  expect(substituted.width).toBeGreaterThan(75);
  expect(substituted.toObject()).toMatchObject({ left: 300, width: 75 });
  // One that a person centres on the page is centred there, too.
  substituted.set({ left: 250 });
  expect(substituted.toObject()).toMatchObject({ left: 250, width: substituted.width });
  // What a person sets stays.
  substituted.set({ width: 200 });
  expect(substituted.toObject()).toMatchObject({ width: 200 });
});
