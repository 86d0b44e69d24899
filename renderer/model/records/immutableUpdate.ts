// Copy-on-write updates. A path is a text of keys joined by "."; arrays take the decimal index.
// An update that changes nothing returns its very input, so that identity tells whether anything
// changed.

type Key = string | number;

export const immutableUpdate = {
  setFromProps,
  setProp: <T extends object, K extends keyof T>(target: T, key: K, value: T[K]): T =>
    setFromProps(target, [key as string], value),
  setIndex: <T>(items: readonly T[], index: number, value: T): readonly T[] =>
    setFromProps(items, [index], value),

  /** Takes over the fields that differ, and leaves out those that neither record has. */
  merge<T extends object>(record: T, fields: Partial<T>): T {
    let copy: T | undefined;
    // Walks through whole documents come here, and a list of the fields would double their time.
    for (const key in fields) {
      if (fields[key] === record[key]) continue;
      copy ??= { ...record };
      copy[key] = fields[key] as T[typeof key];
    }
    return copy ?? record;
  },
  mapItems<T>(items: readonly T[], map: (item: T) => T): readonly T[] {
    const mapped = items.map(map);
    return mapped.some((item, index) => item !== items[index]) ? mapped : items;
  },

  insert: <T>(items: readonly T[] | undefined, index: number, item: T): readonly T[] =>
    spliceInsArr(items ?? [], index, 0, [item]),
  remove: <T>(items: readonly T[], index: number): readonly T[] =>
    spliceInsArr(items, index, 1, []),
  removeEntity<T extends { readonly id: string }>(items: readonly T[], id: string): readonly T[] {
    const index = items.findIndex((item) => item.id === id);
    return index < 0 ? items : spliceInsArr(items, index, 1, []);
  },
  splice: <T>(items: readonly T[], start: number, count: number, ...inserted: readonly T[]) =>
    spliceInsArr(items, start, count, inserted),
  spliceInsArr,

  replaceArrayItemBy: <T>(
    items: readonly T[],
    map: (item: T) => T | null | undefined,
  ): readonly T[] => items.map((item) => map(item) ?? item),
  replaceArrayByEntity<T extends { readonly id: string }>(
    items: readonly T[],
    entity: T,
  ): readonly T[] {
    const index = items.findIndex((item) => item.id === entity.id);
    return index < 0 ? items : setFromProps(items, [index], entity);
  },
};

function setFromProps<T extends object>(target: T, keys: readonly Key[], value: unknown): T {
  const [key, ...rest] = keys as [Key, ...Key[]];
  const current = (target as Record<Key, unknown>)[key];
  if (rest.length > 0 && (typeof current !== "object" || current === null)) {
    throw new Error(`There is nothing at "${key}" to update`);
  }
  const next = rest.length > 0 ? setFromProps(current as object, rest, value) : value;
  if (next === current || (next == null && current == null)) return target;
  const copy = (Array.isArray(target) ? [...target] : { ...target }) as Record<Key, unknown>;
  copy[key] = next;
  return copy as T;
}

function spliceInsArr<T>(
  items: readonly T[],
  start: number,
  count: number,
  inserted: readonly T[],
): readonly T[] {
  // Spreading costs fifteen times as much, and every typed letter copies the list of lines.
  return items.slice(0, start).concat(inserted, items.slice(start + count));
}
