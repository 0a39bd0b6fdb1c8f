/** The rail of tools, its panel, and the shapes that come with the editor. */
import { openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "the left tools open one panel, switch between them, and close",
  "the panel can be dragged wider, and not away to nothing",
  "the shape library is complete, every shape draws, and none is repeated",
  "choosing a shape on the page still opens the shape library",
  "a shape added from the library is a shape, not a picture",
] as const;
type Run = FrameOf<typeof checks>;

export const sidebar: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
  },
  async run(frame: Run) {
    await panels(frame);
    await shapes(frame);
  },
};

async function panels({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ rail, openTool, pressTool, find, all, need, wait }) => {
    if (openTool() !== "none") await pressTool(openTool());
    await pressTool("Shapes", () => find("wenu-shapes"));
    const opened = [openTool(), all("wenu-sidebar .panel").length];
    await pressTool("Layers", () => find("wenu-layers"));
    const switched = Boolean(find("wenu-layers")) && !find("wenu-shapes");
    await pressTool("Layers", () => !find("wenu-layers"));
    const closed = !find("wenu-sidebar .panel");
    await pressTool("Shapes", () => find("wenu-shapes"));

    const width = () => Math.round(need("wenu-sidebar .panel").getBoundingClientRect().width);
    const drag = async (to: (left: number) => number) => {
      const grip = need("wenu-sidebar .grip");
      const { left, top } = grip.getBoundingClientRect();
      const send = (type: string, clientX: number) => grip.dispatchEvent(new PointerEvent(type, { clientX, clientY: top + 20, pointerId: 1, bubbles: true, cancelable: true }));
      send("pointerdown", left + 2);
      send("pointermove", to(left));
      send("pointerup", to(left));
      await wait(300);
      return width();
    };
    const before = width();
    const wider = (await drag((left) => left + 90)) - before;
    const floor = await drag(() => 0);
    return { tools: rail().length, opened, switched, closed, wider, floor };
  });
  check("the left tools open one panel, switch between them, and close",
    seen.tools === 7 && seen.opened.join() === "Shapes,1" && seen.switched && seen.closed, JSON.stringify(seen));
  check("the panel can be dragged wider, and not away to nothing", seen.wider >= 80 && seen.floor >= 200 && seen.floor <= 220,
    `dragged ${seen.wider}px wider; smallest it would go is ${seen.floor}px`);
}

async function shapes({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ all, count, until, objects, find, pressTool, select, openTool, undo }) => {
    const cells = all("wenu-shapes .shape");
    const drawn = cells.every((cell) => [...cell.querySelectorAll("path")].some((path) => path.getBoundingClientRect().width > 0));
    const before = count();
    cells[0]!.click();
    await until(() => count() > before);
    const shape = objects().at(-1)!;
    const added = {
      added: count() === before + 1, kind: shape.zunElementType === "shape", colours: Array.isArray(shape.zunColors) && shape.zunMineType === "image/svg+xml",
      clickThrough: shape.perPixelTargetFind,
    };
    await pressTool("Layers", () => find("wenu-layers"));
    await select();
    const tabs = [openTool()];
    await select(shape);
    await until(() => openTool() === "Shapes");
    tabs.push(openTool());
    await undo();
    return { shapes: cells.length, drawn, groups: all("wenu-shapes h3").length, distinct: new Set(cells.map(({ title }) => title)).size, added, tabs };
  });
  check("the shape library is complete, every shape draws, and none is repeated",
    seen.shapes >= 40 && seen.drawn && seen.groups >= 6 && seen.distinct === seen.shapes, `${seen.shapes} shapes in ${seen.groups} groups, ${seen.distinct} distinct`);
  check("choosing a shape on the page still opens the shape library", seen.tabs.join() === "Layers,Shapes", seen.tabs.join(" → "));
  check("a shape added from the library is a shape, not a picture", Object.values(seen.added).every(Boolean), JSON.stringify(seen.added));
}
