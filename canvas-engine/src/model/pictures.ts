import { util } from "fabric";

type Load = typeof util.loadImage;

/** The one road by which objects get their pictures; an extension may put a loader of its own in place. */
export const pictures: { load: Load } = { load: util.loadImage };
