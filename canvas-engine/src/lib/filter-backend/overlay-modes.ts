import { filters } from "../../model";

type BlendColor = InstanceType<typeof filters.BlendColor>;

/** Designs name modes that the object model calls otherwise. */
const KNOWN_AS: Record<string, string> = { diff: "difference" };
const MODES = new Set(["multiply", "add", "difference", "screen", "subtract", "darken", "lighten", "overlay", "exclusion", "tint"]);

/** A colour overlay draws by the word in its record, and keeps it; one that nobody knows changes nothing. */
export function readOverlayModes(): void {
  const { prototype } = filters.BlendColor as unknown as { prototype: Record<string, (...args: unknown[]) => unknown> };
  for (const name of ["getCacheKey", "getFragmentSource", "applyTo2d"]) {
    const own = prototype[name]!;
    prototype[name] = function (this: BlendColor, ...args) {
      const { mode } = this;
      this.mode = (KNOWN_AS[mode] ?? mode) as typeof mode;
      try {
        return own.apply(this, args);
      } finally {
        this.mode = mode;
      }
    };
  }
  prototype["isNeutralState"] = function (this: BlendColor) {
    return !MODES.has(KNOWN_AS[this.mode] ?? this.mode);
  };
}
