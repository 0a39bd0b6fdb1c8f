import type { Canvas } from "../model";
import { Action } from "../commands/action";
import type { Invoker } from "../commands/invoker";
import { OrderCommand, type OrderType } from "../commands/order-command";
import { RotateCommand } from "./rotate-command";

export class Rotate extends Action {
  constructor(canvas: Canvas, invoker: Invoker, private readonly degrees: number) {
    super(canvas, invoker);
  }

  protected async perform() {
    await this.run(new RotateCommand(this.canvas, this.degrees));
    this.canvas.fire("object:modified", { target: this.canvas.getActiveObject()! });
  }
}

export class Order extends Action {
  constructor(canvas: Canvas, invoker: Invoker, private readonly type: OrderType) {
    super(canvas, invoker);
  }

  protected async perform() {
    await this.run(new OrderCommand(this.canvas, this.type));
    this.canvas.zunDataChanged();
    this.canvas.fire("zun_sorted", {});
  }
}
