/** Runs `action` while `object` has other properties, and gives it its own back whatever happens. */
export function withProps<O extends object, R>(object: O, props: Partial<O>, action: () => R): R {
  const names = Object.keys(props) as (keyof O)[];
  const own = names.map((name) => object[name]);
  Object.assign(object, props);
  try {
    return action();
  } finally {
    names.forEach((name, i) => (object[name] = own[i]!));
  }
}
