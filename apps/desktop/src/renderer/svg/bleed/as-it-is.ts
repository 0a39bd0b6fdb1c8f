import { effectsOf, isSvgUrl, layersOf, model } from "@wenucraft/canvas-engine";
import { groupsOf } from "../members";
import { becomesPicture, castsShadow } from "../pictures";
import type { Ending } from "./ending-at-cut";

type FabricObject = model.FabricObject;

/** Whether an element may lie on a larger copy. That would show through holes, with its outline around the page, and with its shadow on what goes on there. */
export const canBeTwice = ({ element, isWhole }: Ending): boolean => isWhole && !isOutlined(element) && !castsShadow(element);

const isOutlined = (element: FabricObject) => element.hasStroke() || layersOf(element).strokes.length > 0 || Boolean(effectsOf(element.zunStyles)?.stroke);

export const isShape = (element: FabricObject): boolean => !(element instanceof model.FabricImage || element instanceof model.Group || element.fill instanceof model.Pattern);

/** The place of the last one whose bleed has to be a picture, which hides what lies beneath. */
export const lastDrawn = (endings: Ending[]): number => endings.findLastIndex((ending) => !goesOnAsItIs(ending));

export const goesOnAsItIs = (ending: Ending) => canBeTwice(ending) && (isShape(ending.element) || isPhotoOnPage(ending.element)) && !losesCopies(ending.element);

/** Where the cut goes through a pixel, all parts of a drawing that end there would show. */
const isPhotoOnPage = (element: FabricObject) => element instanceof model.FabricImage && !isSvgUrl(element.getSrc());

/** What becomes a picture is drawn without them, and a group's mask ends at the cut, too. */
const losesCopies = (element: FabricObject) => becomesPicture(element) || groupsOf(element).some((group) => group.clipPath !== undefined || becomesPicture(group));
