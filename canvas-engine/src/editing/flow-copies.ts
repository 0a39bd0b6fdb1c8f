import { isPattern } from "../lib/patterns/pattern";
import { keepPlace } from "../lib/text-forms/middle";
import type { Canvas, FabricObject, FabricText } from "../model";
import { dress, lettersOf } from "../objects/letter-looks";
import { pinnedStyles } from "../objects/letter-styles";
import { withMembers } from "../objects/with-members";
import { writeText } from "../objects/write-text";
import { isText } from "../util/kinds";

/** Brings the flow copies of the selected texts in line with them, or those of the one that was changed. */
export function updateFlowCopies(canvas: Canvas, changed: FabricObject | undefined = canvas.getActiveObject()) {
  if (!changed || isPattern(changed)) return;
  const updated = withMembers([changed]).map((object) => object.zunUpdateFlowObject());
  if (updated.includes(true)) canvas.requestRenderAll();
}

/** What is typed into a copy is for its leader, too, which would bring the old words back. So are the looks of its letters. */
export function tellLeader(text: FabricText) {
  const [leader] = text.zunGetSameTexts() as FabricText[];
  if (!leader || leader === text || !isText(leader)) return;
  keepPlace(leader, () => {
    if (!pinnedStyles(leader)) dress(leader, lettersOf(text));
    writeText(leader, text.text);
  });
  leader.setCoords();
  leader.zunUpdateGradient();
  leader.zunUpdateFlowObject();
}
