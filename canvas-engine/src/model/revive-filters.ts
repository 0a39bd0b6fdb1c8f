import { classRegistry, filters } from "fabric";
import type { ElementRecord } from "./element-record";
import type { Abortable } from "./revive";

type Filter = filters.BaseFilter<string>;

export const reviveFilters = (records: (ElementRecord | null)[] = [], options?: Abortable): Promise<Filter[]> =>
  Promise.all(records.filter((record) => record !== null).map((record) => reviveFilter(record, options)));

/** Makes a filter, or one that changes nothing and keeps the record when that fails. */
export async function reviveFilter(record: ElementRecord, options?: Abortable): Promise<Filter> {
  try {
    const kind = classRegistry.getClass<{ fromObject(record: object, options?: Abortable): Promise<Filter> }>(record.type);
    return await kind.fromObject(record, options);
  } catch (reason) {
    if (options?.signal?.aborted) throw reason;
    console.warn(`picture filter kept without effect (${record.type}):`, reason);
    return new KeptFilter(record);
  }
}

class KeptFilter extends filters.BaseFilter<string> {
  static override type = "KeptFilter";

  constructor(private readonly record: ElementRecord) {
    super();
  }

  override get type() {
    return this.record.type;
  }

  override isNeutralState() {
    return true;
  }

  override toObject() {
    return structuredClone(this.record) as ReturnType<Filter["toObject"]>;
  }
}
