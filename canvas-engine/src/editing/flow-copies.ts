import { CurvedText } from "../lib/curved-text/curved-text";
import { isPattern } from "../lib/patterns/pattern";
import { keepMiddle } from "../lib/text-forms/middle";
import type { Canvas, FabricObject, FabricText } from "../model";
import { growAsNeeded } from "../objects/grown-box";
import { rewriteText } from "../objects/rewrite-text";
import { withMembers } from "../objects/with-members";
import { isText } from "../util/kinds";

/** Brings the flow copies of the selected texts in line with them, or those of the one that was changed. */
export function updateFlowCopies(canvas: Canvas, changed: FabricObject | undefined = canvas.getActiveObject()) {
  if (!changed || isPattern(changed)) return;
  const updated = withMembers([changed]).map((object) => object.zunUpdateFlowObject());
  if (updated.includes(true)) canvas.requestRenderAll();
}

/** What is typed into a copy is for its leader, too, which would bring the old words back. */
export function tellLeader(text: FabricText) {
  const [leader] = text.zunGetSameTexts() as FabricText[];
  if (!leader || leader === text || !isText(leader)) return;
  const keepPlace = leader instanceof CurvedText ? keepMiddle : growAsNeeded;
  keepPlace(leader, () => rewriteText(leader, text.text));
  leader.zunUpdateGradient();
  leader.zunUpdateFlowObject();
}
