import type { Canvas, FabricObject, FabricText } from "../model";
import { isText } from "../util/kinds";
import { installCenteredScaling } from "./centered-scaling";
import "./engine-events";
import { tellLeader, updateFlowCopies } from "./flow-copies";
import { findMaskCopies, updateMaskCopies, type MaskChange } from "./mask-copies";
import { installPageEdges } from "./page-edges";
import { showPath } from "./path-display";
import { layTilesOfSelection } from "./pattern-tiles";
import { onDeselection, onSelection } from "./selection-events";
import { applyTypingRules } from "./typed-text";

/**
 * Keeps what depends on an object in step with it: flow copies, mask copies, tiles, the line of a text.
 * It listens before any host does, so that a host finds everything in place.
 */
export const ObjectEventsHook = {
  _setClipPaths: findMaskCopies,
  updateClipPath: updateMaskCopies,
  zunUpdateFlowObject: updateFlowCopies,
  zunPatternActiveSelectionCreateObjects: layTilesOfSelection,
  zunShowPathOfObject: showPath,

  hook(canvas: Canvas) {
    const follow = (change: MaskChange, changed?: FabricObject) => {
      updateFlowCopies(canvas, changed);
      updateMaskCopies(canvas, change, changed);
    };

    canvas.on("zun_set_clippath", () => findMaskCopies(canvas));
    canvas.on("selection:created", (event) => onSelection(canvas, event));
    canvas.on("selection:updated", (event) => onSelection(canvas, event));
    canvas.on("selection:cleared", onDeselection);

    canvas.on("text:changed", ({ target }) => {
      // A word that was dragged into another text, which is active now, leaves this one.
      const text: FabricObject | undefined = target ?? canvas.getActiveObject();
      if (!text) return;
      if (isText(text) && applyTypingRules(text as FabricText)) canvas.renderAll();
      text.zunUpdateGradient();
      if (isText(text)) tellLeader(text as FabricText);
      follow("text_changed", text);
    });

    installCenteredScaling(canvas);
    installPageEdges(canvas);
    canvas.on("object:scaling", () => follow("scaling"));
    canvas.on("object:scaled", ({ target }) => {
      if (isText(target)) target.zunUpdateGradient();
      updateMaskCopies(canvas, "scaling");
      layTilesOfSelection(canvas);
    });

    canvas.on("object:moving", () => {
      follow("moving");
      showPath(canvas, true);
    });
    canvas.on("object:moved", () => {
      showPath(canvas);
      updateMaskCopies(canvas, "moving");
    });

    canvas.on("object:rotating", () => follow("rotating"));
    canvas.on("object:rotated", () => layTilesOfSelection(canvas));

    canvas.on("object:modified", () => {
      follow("moving");
      canvas.zunDataChanged();
    });

    canvas.on("zun_object_moving", () => follow("moving"));
    canvas.on("zun_after_align_objects", () => updateMaskCopies(canvas, "moving"));
    canvas.on("zun_after_object_update_stroke", () => updateMaskCopies(canvas, "stroke"));
    canvas.on("zun_after_object_update", ({ type }) => updateMaskCopies(canvas, type));
    canvas.on("znu_curved_text_style_change", () => updateMaskCopies(canvas, "curved_text_style"));
    canvas.on("znu_text_path_style_change", () => updateMaskCopies(canvas, "text_path_style"));
    canvas.on("zun_show_path", () => showPath(canvas, true));
    canvas.on("zun_remove_path", () => showPath(canvas));
  },
};
