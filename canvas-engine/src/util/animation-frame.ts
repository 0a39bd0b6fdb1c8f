/** The motion timeline ends its frame loop with this, also in a page that has no animation frames. */
globalThis.cancelRequestAnimFrame = globalThis.cancelAnimationFrame ?? globalThis.clearTimeout;

export {};
