import { canvasOf, filterAsShown, model } from "@wenucraft/canvas-engine";
import type { DesignPage } from "@wenucraft/design-format";
import { frame } from "../../../canvas-engine/bench/parts/drag";
import { compare, type Figure } from "../../../canvas-engine/bench/parts/measure";
import { mixed, shadowed } from "../../../canvas-engine/bench/parts/pages";
import { testDesign } from "../src/app/state/test-design";
import { openDesign } from "../src/app/state/testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

/** What pictures cost on a computer without a graphics unit. */
export async function bench(): Promise<Figure[]> {
  model.setFilterBackend(new model.Canvas2dFilterBackend());
  const photo = await photoOf12Megapixels();
  return [
    { name: "a live step of “Blur” on a photo of 12 megapixels, to filtering the whole photo", limit: 0.1, ratio: await blurring(photo) },
    { name: "undoing a change elsewhere on that photo's page, to the same without its filter", limit: 3, ratio: await undoingElsewhere(photo) },
    { name: "undoing a change of that photo's place, to the same without its filter", limit: 3, ratio: await undoingElsewhere(photo, "photo") },
    { name: "a live step of “Brightness” among 300 objects with shadows, to drawing the whole page", limit: 0.2, ratio: await amongShadows() },
    { name: "the first zoom into a page with 16 photos of 12 megapixels, to opening it", limit: 0.15, ratio: await zoomingPhotos(photo) },
  ];
}

async function photoOf12Megapixels(): Promise<DesignPage["elements"][number]> {
  const [surface, ctx] = canvasOf(4000, 3000);
  for (let stripe = 0; stripe < 40; stripe += 1) {
    ctx.fillStyle = `hsl(${stripe * 9} 60% 50%)`;
    ctx.fillRect(stripe * 100, 0, 100, 3000);
  }
  const file = await new Promise<Blob>((resolve) => surface.toBlob((blob) => resolve(blob!), "image/jpeg"));
  return { type: "image", id: "photo", src: URL.createObjectURL(file), width: 4000, height: 3000, scaleX: 0.1, scaleY: 0.1, left: 0, top: 0, strokeWidth: 0, zunElementType: "image", filters: [] };
}

async function blurring(photo: DesignPage["elements"][number]): Promise<number> {
  const open = await openDesign([{ elements: [photo] }]);
  open.bridge.selectLayer("photo");
  let step = 0;
  const ratio = await compare(
    () => {
      open.bridge.setAdjustments({ blur: (step = (step + 1) % 100) / 100 }, false);
      open.bridge.selection();
      frame(open.canvas);
    },
    () => {
      filterAsShown(false);
      const { _originalElement: source } = open.object("photo") as model.FabricImage;
      new model.FabricImage(source, { filters: [new model.filters.Blur({ blur: 0.3 })] });
      filterAsShown(true);
    },
    3,
  );
  await open.close();
  return ratio;
}

async function undoingElsewhere(photo: DesignPage["elements"][number], id = "object-1"): Promise<number> {
  const filtered = await openDesign([{ elements: [{ ...photo, filters: [{ type: "Blur", blur: 0.2 }] }, ...(mixed(20) as DesignPage["elements"])] }]);
  const plain = await openDesign([{ elements: [photo, ...(mixed(20) as DesignPage["elements"])] }]);
  for (const { bridge } of [filtered, plain]) {
    bridge.selectLayer(id);
    bridge.apply({ angle: 10 });
  }
  const undo = ({ bridge, canvas }: Open) => async () => {
    await (bridge.canUndo() ? bridge.undo() : bridge.redo());
    frame(canvas);
  };
  const ratio = await compare(undo(filtered), undo(plain));
  await filtered.close();
  await plain.close();
  return ratio;
}

async function amongShadows(): Promise<number> {
  const [surface] = canvasOf(400, 300);
  const picture = { type: "image", id: "photo", src: surface.toDataURL(), width: 400, height: 300, left: 10, top: 10, zunElementType: "image", filters: [] };
  const objects = shadowed(300) as DesignPage["elements"];
  const open = await openDesign([{ elements: objects.toSpliced(150, 0, picture) }]);
  open.bridge.selectLayer("photo");
  let step = 0;
  return compare(
    () => {
      open.bridge.setAdjustments({ brightness: (step = (step + 1) % 100) / 100 }, false);
      open.bridge.selection();
      frame(open.canvas);
    },
    () => {
      open.canvas.zunIsChanging = false;
      frame(open.canvas);
      open.canvas.zunIsChanging = true;
    },
    12,
    // The first step makes the bitmaps of what stands still.
    () => {
      open.bridge.setAdjustments({ brightness: 0.5 }, false);
      frame(open.canvas);
    },
  );
}

async function zoomingPhotos(photo: DesignPage["elements"][number]): Promise<number> {
  const file = await (await fetch(photo["src"] as string)).blob();
  const open = await openDesign([{}]);
  const openPage = async () => {
    // More than the browser keeps unpacked, each at an address that nobody has seen.
    const elements = Array.from({ length: 16 }, (_, index) =>
      ({ ...photo, id: `photo-${index}`, src: URL.createObjectURL(file), left: (index % 4) * 100, top: Math.floor(index / 4) * 75, scaleX: 0.024, scaleY: 0.024 }));
    open.store.open(testDesign({ pages: [{ elements }] }));
    await open.draw();
    frame(open.canvas);
  };
  const zoomIn = () => {
    open.engine.setDimensions({ width: 400, height: 300, zoom: 2 });
    frame(open.canvas);
  };
  await openPage();
  const ratio = await compare(zoomIn, openPage, 3);
  await open.close();
  return ratio;
}
