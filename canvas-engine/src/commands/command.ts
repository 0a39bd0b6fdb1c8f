import type { Canvas } from "../model";

/** Does one thing to the canvas it was made for. */
export abstract class Command<Result = unknown> {
  constructor(protected readonly canvas: Canvas) {}

  abstract execute(): Result;
}
