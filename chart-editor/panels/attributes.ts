// Attributes of traces and layouts are named by paths such as "marker.line.color" or
// "xaxis.range[0]", as the charting engine names them.

interface AttributeRecord {
  readonly [key: string]: unknown;
}

const split = (path: string): readonly string[] => path.replaceAll(/\[(\d+)\]/g, ".$1").split(".");

export const attributes = {
  get: (record: object | undefined, path: string): unknown =>
    split(path).reduce<unknown>(
      (value, key) =>
        typeof value === "object" && value !== null ? (value as AttributeRecord)[key] : undefined,
      record,
    ),

  /** A new record; what the path leads through is made where it is missing. Undefined leaves the
   * attribute to its default. */
  set: <Target extends object>(record: Target, path: string, value: unknown): Target =>
    setAt(record, split(path), value) as Target,

  setAll: <Target extends object>(record: Target, changes: AttributeRecord): Target =>
    Object.entries(changes).reduce(
      (changed, [path, value]) => attributes.set(changed, path, value),
      record,
    ),
};

function setAt(
  target: unknown,
  [key = "", ...rest]: readonly string[],
  value: unknown,
): AttributeRecord | readonly unknown[] {
  const isObject = typeof target === "object" && target !== null;
  const next = (current: unknown) => (rest.length > 0 ? setAt(current, rest, value) : value);
  if (Array.isArray(target) || (!isObject && /^\d+$/.test(key))) {
    const items = [...((target as readonly unknown[] | undefined) ?? [])];
    items[Number(key)] = next(items[Number(key)]);
    return items;
  }
  const { [key]: current, ...others } = (isObject ? target : {}) as AttributeRecord;
  const changed = next(current);
  return changed === undefined ? others : { ...(target as AttributeRecord), [key]: changed };
}
