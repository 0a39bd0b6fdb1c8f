import { FabricObject, Group, InteractiveFabricObject, Textbox, type Canvas, type Control } from "../model";
import { getControlIconBase, SELECTION_BORDER } from "../util/control-icons";

const look = {
  borderColor: SELECTION_BORDER,
  cornerColor: "#fff",
  cornerStyle: "circle",
  transparentCorners: false,
} as const;

interface Icon {
  file: string;
  size: number;
  padding: number;
}

const touchIcon = { size: 24, padding: 10 };

/** Gives the frame and the handles of selected objects their look, on every canvas of the page. */
export const CustomiseCornerIconsHook = {
  hook(canvas: Canvas) {
    const { isMobile } = globalThis;
    const settings = { ...look, cornerSize: isMobile ? 15 : 10 };
    Object.assign(InteractiveFabricObject.ownDefaults, settings);
    for (const object of canvas.getObjects()) dress(object, settings);

    const redraw = () => canvas.requestRenderAll();
    for (const { controls } of [FabricObject.createControls(), Textbox.createControls()]) {
      if (isMobile) {
        showIcon(controls["mtr"]!, { file: "control-rotate_1.png", ...touchIcon }, redraw);
        showIcon(controls["tl"]!, { file: "resize_1.png", ...touchIcon }, redraw);
        showIcon(controls["br"]!, { file: "resize_1.png", ...touchIcon }, redraw);
        showIcon(controls["tr"]!, { file: "delete-outline_1.png", ...touchIcon }, redraw);
        deleteOnPress(controls["tr"]!);
      } else {
        showIcon(controls["mtr"]!, { file: "control-rotate_1.png", size: 15, padding: 5 }, redraw);
      }
    }
  },
};

/** Objects loaded before the look was set were made with another. */
function dress(object: FabricObject, settings: object) {
  object.set(settings);
  if (object instanceof Group) object.forEachObject((member) => dress(member, settings));
}

function showIcon(control: Control, { file, size, padding }: Icon, onLoad: () => void) {
  const icon = new Image();
  // Without it the icon would keep the page's pixels from being read.
  icon.crossOrigin = "anonymous";
  icon.onload = onLoad;
  icon.src = `${getControlIconBase()}/${file}`;

  control.sizeX = control.sizeY = size;
  control.render = (ctx, left, top, _style, object) => {
    ctx.save();
    ctx.fillStyle = look.cornerColor;
    ctx.strokeStyle = object.cornerStrokeColor;
    ctx.beginPath();
    ctx.arc(left, top, size / 2, 0, 2 * Math.PI);
    ctx.fill();
    ctx.stroke();
    const side = size - padding;
    if (icon.naturalWidth > 0) ctx.drawImage(icon, left - side / 2, top - side / 2, side, side);
    ctx.restore();
  };
}

function deleteOnPress(control: Control) {
  control.cursorStyleHandler = () => "pointer";
  control.mouseDownHandler = (_event, { target }) => target.canvas?.deleteObjectByObject(target);
}
