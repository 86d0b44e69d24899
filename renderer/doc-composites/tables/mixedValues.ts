// One dialog shows and changes what many cells have in common. Where they differ, their common
// record holds a marker, which the fields show as empty and which changes nothing when the record
// is put back into each of them.
import { isRecord } from "../../model/records/isRecord.ts";

const mixedValue: unique symbol = Symbol("mixed");

/** A record in which any entry, at any depth, may differ among those it stands for. */
export type Mixable<T> =
  | typeof mixedValue
  | (T extends object
      ? T extends readonly unknown[]
        ? T
        : { readonly [Key in keyof T]: Mixable<T[Key]> }
      : T);

export const mixedValues = {
  isMixedValue: (value: unknown): value is typeof mixedValue => value === mixedValue,
  /** The value if there is one and it is the same everywhere. */
  specificValue: <T, F>(value: T, fallback: F): Exclude<NonNullable<T>, typeof mixedValue> | F =>
    value == null || value === mixedValue
      ? fallback
      : (value as Exclude<NonNullable<T>, typeof mixedValue>),

  mixArr<T>(values: readonly T[]): Mixable<T> | undefined {
    return values.slice(1).reduce(mix, values[0] as unknown) as Mixable<T> | undefined;
  },
  compare,
  merge: <T>(base: T, change: Mixable<T>): T => merge(base, change) as T,

  /** The marker must never reach a document. */
  verifyObjectClean(value: unknown): void {
    if (value === mixedValue) throw new Error("Mixed Object found");
    if (isRecord(value)) Object.values(value).forEach(mixedValues.verifyObjectClean);
  },
};

function mix(a: unknown, b: unknown): unknown {
  if (a === b || (a == null && b == null)) return a;
  // What a record sets is all that is known of one that is missing.
  if (isRecord(a) && !b) return a;
  if (isRecord(b) && !a) return b;
  if (isRecord(a) && isRecord(b)) {
    const keys = new Set([...Object.keys(a), ...Object.keys(b)]);
    return Object.fromEntries([...keys].map((key) => [key, mix(a[key], b[key])]));
  }
  return compare(a, b) ? a : mixedValue;
}

function compare(a: unknown, b: unknown): boolean {
  if (a === mixedValue || b === mixedValue) return false;
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((entry, index) => entry === b[index]);
  }
  if (!isRecord(a) || !isRecord(b)) return a === b;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => key in b && compare(a[key], b[key]))
  );
}

function merge(base: unknown, change: unknown): unknown {
  if (change === undefined || change === mixedValue) return base;
  if (!isRecord(change)) return change;
  const known = isRecord(base) ? base : {};
  const merged = Object.entries(change)
    .map(([key, value]) => [key, merge(known[key], value)])
    .filter(([, value]) => value !== undefined);
  return { ...known, ...Object.fromEntries(merged) };
}
