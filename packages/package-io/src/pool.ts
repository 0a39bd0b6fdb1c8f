export type PoolResult<Item, Value> = { item: Item; value: Value } | { item: Item; error: unknown };

/** Runs `fn` for every item, at most `limit` at a time; answers in the items' order and never rejects. */
export async function pool<Item, Value>(
  items: readonly Item[],
  limit: number,
  fn: (item: Item, index: number) => Promise<Value> | Value,
): Promise<PoolResult<Item, Value>[]> {
  const results = new Array<PoolResult<Item, Value>>(items.length);
  let next = 0;
  const work = async (): Promise<void> => {
    while (next < items.length) {
      const index = next;
      next += 1;
      const item = items[index]!;
      try {
        results[index] = { item, value: await fn(item, index) };
      } catch (error) {
        results[index] = { item, error };
      }
    }
  };
  await Promise.all(Array.from({ length: Math.min(limit, items.length) }, work));
  return results;
}
