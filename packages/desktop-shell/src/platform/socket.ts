/** A local socket that lives in no folder, so that nothing is left of it when its process ends. */
export function socketNamed(name: string): string {
  return `\0${name}`;
}
