import { type Canvas, type Control, controlsUtils, FabricObject, Group, InteractiveFabricObject, IText, Point, Textbox, util } from "../model";
import { getControlIconBase, SELECTION_BORDER, SELECTION_TINT } from "../util/control-icons";

const look = {
  borderColor: SELECTION_BORDER,
  cornerColor: "#fff",
  cornerStyle: "circle",
  transparentCorners: false,
} as const;

/** A text that is being typed in. */
const typing = {
  editingBorderColor: SELECTION_BORDER,
  selectionColor: SELECTION_TINT,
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
    Object.assign(IText.ownDefaults, typing);
    Object.assign(canvas, { selectionColor: SELECTION_TINT, selectionBorderColor: SELECTION_BORDER });
    for (const object of canvas.getObjects()) dress(object, settings);

    const redraw = () => canvas.requestRenderAll();
    for (const { controls } of [FabricObject.createControls(), Textbox.createControls()]) {
      for (const corner of ["tl", "tr", "bl", "br"]) pointAlong(controls[corner]!);
      if (isMobile) {
        showIcon(controls["mtr"]!, { file: "control-rotate_1.png", ...touchIcon }, redraw);
        showIcon(controls["tl"]!, { file: "resize_1.png", ...touchIcon }, redraw);
        showIcon(controls["br"]!, { file: "resize_1.png", ...touchIcon }, redraw);
        showIcon(controls["tr"]!, { file: "delete-outline_1.png", ...touchIcon }, redraw);
        deleteOnPress(controls["tr"]!);
      } else {
        drawTurn(controls["mtr"]!);
      }
    }
  },
};

/** Objects loaded before the look was set were made with another. */
function dress(object: FabricObject, settings: object) {
  object.set(settings);
  if (object instanceof IText) object.set(typing);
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

/** The pointer shows the two ways in which a corner scales, however wide the box: the object model goes by the way to its centre. */
function pointAlong(control: Control) {
  control.cursorStyleHandler = (event, corner, object, coord) => {
    const centre = object.getCenterPoint().transform(object.getViewportTransform());
    const turn = util.degreesToRadians(object.getTotalAngle());
    const way = util.rotateVector(new Point(corner.x * (object.flipX ? -1 : 1), corner.y * (object.flipY ? -1 : 1)), turn);
    return controlsUtils.scaleCursorStyleHandler(event, corner, object as FabricObject, Object.assign(centre.add(way), { corner: coord.corner, touchCorner: coord.touchCorner }));
  };
}

const TURN_SIZE = 18;

/** An arrow that runs round, in the colour of the frame. */
function drawTurn(control: Control) {
  control.sizeX = control.sizeY = TURN_SIZE;
  control.render = (ctx, left, top) => {
    const radius = 5;
    ctx.save();
    ctx.translate(left, top);
    ctx.fillStyle = look.cornerColor;
    ctx.strokeStyle = look.borderColor;
    ctx.beginPath();
    ctx.arc(0, 0, TURN_SIZE / 2, 0, 2 * Math.PI);
    ctx.fill();
    ctx.lineWidth = 1.6;
    ctx.beginPath();
    ctx.arc(0, 0, radius, -0.15 * Math.PI, 1.45 * Math.PI);
    ctx.stroke();
    const end = { x: Math.cos(-0.15 * Math.PI) * radius, y: Math.sin(-0.15 * Math.PI) * radius };
    ctx.fillStyle = look.borderColor;
    ctx.beginPath();
    ctx.moveTo(end.x - 3.6, end.y - 0.6);
    ctx.lineTo(end.x + 2.8, end.y + 1.2);
    ctx.lineTo(end.x + 1.2, end.y - 4);
    ctx.fill();
    ctx.restore();
  };
}

function deleteOnPress(control: Control) {
  control.cursorStyleHandler = () => "pointer";
  control.mouseDownHandler = (_event, { target }) => target.canvas?.deleteObjectByObject(target);
}
