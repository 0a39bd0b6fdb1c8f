import { filterAsShown } from "@wenucraft/canvas-engine";
import { diagSvg, klassProbe } from "./diagnose";
import { renderDesign, renderPage } from "./draw-page";
import { filmSlice, recordDesignVideo, recordVideo } from "./film/film";
import { filmProgress } from "./film/progress";
import { rasterize, thumbnail } from "./raster";
import { fadedGradients } from "./svg/faded-gradients";
import { largeDrawing } from "./svg/large-drawing";
import { prepareOutlines } from "./svg/outline/outline-fonts";
import { redrawn } from "./svg/photo";
import { toSVG } from "./svg/to-svg";

// Whole, a few large photos would take minutes.
filterAsShown(true);

/** What exporters call, by evaluating script in this page. One load of the page draws one page of a design. */
const ENTRY_POINTS = { renderDesign, renderPage, thumbnail, rasterize, redrawn, fadedGradients, largeDrawing, toSVG, prepareOutlines, recordDesignVideo, recordVideo, filmProgress, filmSlice, diagSvg, __klassProbe: klassProbe };

export type Bench = typeof ENTRY_POINTS;

Object.assign(globalThis, ENTRY_POINTS, { __ready: true });
