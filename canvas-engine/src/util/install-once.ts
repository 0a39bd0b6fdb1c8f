/** Extends the classes of the object model, for every object and canvas of the page. */
export interface Hook {
  hook(): void;
}

const installed = new Set<Hook>();

/** Installs hooks in order, each once per page however often it is asked for: a second run would wrap a wrapper. */
export function installOnce(...hooks: Hook[]): void {
  for (const hook of hooks) {
    if (installed.has(hook)) continue;
    hook.hook();
    installed.add(hook);
  }
}
