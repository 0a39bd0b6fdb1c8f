/** The list of layers beside the page. */
import { addElements, openExample } from "../example-design";
import type { FrameOf, Group } from "../group";

const checks = [
  "layer controls stay inside the panel",
  "layers list every object",
  "layers are top-first",
  "clicking a layer selects it",
  "layer hide/show",
  "layer lock/unlock",
  "layer reorder",
  "panel follows a reorder",
  "layers reorder by dragging, one undo step",
  "the background is listed under the layers",
  "the background is not counted as a layer",
  "clicking the background opens its settings",
  "layers follow the page",
] as const;
type Run = FrameOf<typeof checks>;

export const layers: Group = {
  checks,
  async prepare(frame) {
    await openExample(frame);
    await addElements(frame);
    await frame.scene(({ showTool, find }) => showTool("Layers", () => find("wenu-layers li")));
  },
  async run(frame: Run) {
    await listed(frame);
    await worked(frame);
    await dragged(frame);
    await background(frame);
    await onAnotherPage(frame);
  },
};

async function listed({ scene, check, capture }: Run): Promise<void> {
  const seen = await scene(async ({ all, need, objects, tidy, canvas, until }) => {
    const rows = all("wenu-layers li");
    const panel = need("wenu-sidebar .panel").getBoundingClientRect();
    const outside = rows.filter((row) => {
      const { left, right, width } = row.querySelector(".tools")!.getBoundingClientRect();
      return width === 0 || right > panel.right + 0.5 || left < panel.left;
    });
    const labels = rows.map((row) => tidy(row.querySelector(".label")?.textContent));
    rows.at(-1)!.querySelector<HTMLElement>(".pick")!.click();
    const picked = await until(() => canvas().getActiveObject() === objects()[0]);
    const top = objects().at(-1)! as { text?: string; zunName?: string };
    return { labels, outside: outside.length, tools: rows[0]!.querySelectorAll(".tools button").length, objects: objects().length, top: top.text ?? top.zunName, picked };
  });
  const { labels, outside, tools } = seen;
  const longest = labels.reduce((one, other) => (other.length > one.length ? other : one), "");
  check("layer controls stay inside the panel", outside === 0 && tools === 4, `${labels.length} rows × ${tools} buttons, ${outside} off-panel, longest label "${longest}"`);
  check("layers list every object", labels.length === seen.objects, `${labels.length} row(s) for ${seen.objects} object(s)`);
  check("layers are top-first", labels[0] === seen.top, `first row "${labels[0]}", topmost object "${seen.top}"`);
  check("clicking a layer selects it", seen.picked, "bottom row selected the bottom object");
  await capture("app-layers.png");
}

async function worked({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ all, objects, wait }) => {
    const subject = objects().at(-1)!;
    const row = all("wenu-layers li")[0]!;
    const tool = async (index: number) => {
      row.querySelectorAll<HTMLElement>(".tools button")[index]!.click();
      await wait(300);
    };
    const places = () => [objects().indexOf(subject), all("wenu-layers li").indexOf(row)];
    const sight: boolean[] = [];
    const holds: boolean[] = [];
    for (let i = 0; i < 2; i += 1) {
      await tool(2);
      sight.push(subject.visible);
    }
    for (let i = 0; i < 2; i += 1) {
      await tool(3);
      holds.push(Boolean(subject.locked), subject.selectable);
    }
    const before = places();
    await tool(1);
    return { sight, holds, before, after: places() };
  });
  const { before, after } = seen;
  check("layer hide/show", seen.sight.join() === "false,true", "visible toggled both ways");
  check("layer lock/unlock", seen.holds.join() === "true,false,false,true", "locked also clears selectable, as the engine defines it");
  check("layer reorder", after[0] === before[0]! - 1, `index ${before[0]} -> ${after[0]}`);
  check("panel follows a reorder", after[1] === before[1]! + 1, `row ${before[1]} -> ${after[1]}`);
}

async function dragged({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ all, objects, idOf, select, pageText, undo, wait }) => {
    await select();
    const start = pageText();
    const rows = () => all("wenu-layers li");
    const moving = rows().at(-1)!;
    const { top, left } = rows()[0]!.getBoundingClientRect();
    const dataTransfer = new DataTransfer();
    const send = (row: HTMLElement, type: string) =>
      row.dispatchEvent(new DragEvent(type, { dataTransfer, clientX: left + 5, clientY: top + 2, bubbles: true, cancelable: true }));
    send(moving, "dragstart");
    send(rows()[0]!, "dragover");
    send(rows()[0]!, "drop");
    await wait(400);
    const { id } = moving.dataset;
    const onTop = idOf(objects().at(-1)!) === id && rows()[0]!.dataset["id"] === id;
    await undo();
    return { onTop, undone: pageText() === start };
  });
  check("layers reorder by dragging, one undo step", seen.onTop && seen.undone, JSON.stringify(seen));
}

async function background({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ select, set, find, need, all, tidy, objects, canvas, until, undo }) => {
    await select();
    await set("wenu-page-panel .bg-field .hex", "#123456");
    const row = tidy(find("wenu-layers .background .label")?.textContent);
    const rows = all("wenu-layers li").length;
    need("wenu-layers li .pick").click();
    const selected = await until(() => canvas().getActiveObject());
    const header = () => find("wenu-page-panel [data-section=background]");
    need("wenu-layers .background .pick").click();
    const opened = await until(() => !canvas().getActiveObject() && header()?.ariaExpanded === "true");
    await undo();
    return { row, rows, objects: objects().length, selected: Boolean(selected), opened: Boolean(opened) };
  });
  check("the background is listed under the layers", seen.row === "Background", `row reads "${seen.row}"`);
  check("the background is not counted as a layer", seen.rows === seen.objects, `${seen.rows} row(s) for ${seen.objects} object(s)`);
  check("clicking the background opens its settings", seen.selected && seen.opened, JSON.stringify({ selected: seen.selected, opened: seen.opened }));
}

async function onAnotherPage({ scene, check }: Run): Promise<void> {
  const seen = await scene(async ({ clickInPageBar, pageLabel, count, all, tidy, objects }) => {
    const first = all("wenu-layers li").map((row) => row.dataset["id"]);
    await clickInPageBar("Next page", 300, () => pageLabel().includes("2 / 5") && count() === 0);
    const empty = all("wenu-layers li").length;
    await clickInPageBar("Next page", 300, () => pageLabel().includes("3 / 5") && count() > 0 && all("wenu-layers li").length === count());
    const rows = all("wenu-layers li");
    const ids = objects().map(({ id }) => id).reverse();
    return { empty, ids: rows.map((row) => row.dataset["id"]).join() === ids.join(), others: !ids.some((id) => first.includes(id)), labels: rows.map((row) => tidy(row.querySelector(".label")?.textContent)) };
  });
  check("layers follow the page", seen.empty === 0 && seen.ids && seen.others && seen.labels.length > 0, `page 3: ${seen.labels.map((label) => `"${label}"`).join(", ")}`);
}
