import type { PageDesign } from "@wenucraft/bridge";
import { Canvas, type model, type PageContent, setControlIconBase } from "@wenucraft/canvas-engine";
import type { DesignPage } from "@wenucraft/design-format";
import { registerFonts } from "./register-fonts";

/** Exporters look at `error` only; the rest helps a developer. */
export type RenderPageResult =
  | { error: string }
  | {
      error?: undefined;
      ok: true;
      objects: number;
      types: string[];
      /** For each object what paints it, such as "rect:string" or "path:Gradient(live)". */
      fills: string[];
      fontMs: number;
      totalMs: number;
    };

declare global {
  /** The drawn design's font files by family. */
  var __fontUrls: Record<string, string> | undefined;
}

export function renderDesign(doc: PageDesign, pageIndex: number): Promise<RenderPageResult> {
  globalThis.__fontUrls = doc.fontUrls ?? {};
  if (doc.controlIconBase) setControlIconBase(doc.controlIconBase);
  return renderPage(doc, pageIndex);
}

/** Never rejects: what fails is answered. */
export async function renderPage(doc: Pick<PageDesign, "width" | "height" | "pages">, pageIndex: number): Promise<RenderPageResult> {
  const start = performance.now();
  try {
    globalThis.isMobile = false;
    await registerFonts(globalThis.__fontUrls);
    const fontMs = Math.round(performance.now() - start);
    console.log(`fonts ok; drawing page ${pageIndex}`);

    const page = doc.pages[pageIndex];
    if (!page) throw new Error(`The design has no page ${pageIndex + 1}.`);
    if (!(doc.width > 0 && doc.height > 0)) throw new Error("The design has no size.");
    const engine = new Canvas();
    engine.setConfig({ enableContextMenu: false });
    const canvas = await engine.draw("c", {
      width: doc.width,
      height: doc.height,
      zoom: 1,
      ...contentOf(page),
      bleed: false,
      bleedValue: 0,
      is_watermarks: false,
      use_background_watermark: false,
      elements_selected_on_top: false,
    });
    canvas.discardActiveObject();
    canvas.renderAll();

    const objects = canvas.getObjects();
    return {
      ok: true,
      objects: objects.length,
      types: [...new Set(objects.map(({ type }) => type))],
      fills: objects.map(({ type, fill }) => `${type}:${describeFill(fill)}`),
      fontMs,
      totalMs: Math.round(performance.now() - start),
    };
  } catch (reason) {
    const error = reason instanceof Error ? reason : new Error(String(reason));
    console.error(`renderPage threw: ${error.stack ?? error.message}`);
    return { error: error.message };
  }
}

/** Stored records become the engine's as they are. */
const contentOf = ({ elements, background, backgroundImage }: DesignPage) => ({ objects: elements ?? [], background, backgroundImage }) as PageContent;

function describeFill(fill: model.FabricObject["fill"]): string {
  if (!fill) return "none";
  if (typeof fill === "string") return "string";
  return `${fill.constructor.name}${"toLive" in fill ? "(live)" : "(PLAIN)"}`;
}
