import { isRecord } from "../model/records/isRecord.ts";

// What parsed JSON of others must look like before its type is believed.

export type Check<T = unknown> = (value: unknown) => value is T;
/** One for every field of the record, also for those that may be absent. */
export type FieldChecks<T> = { readonly [Name in keyof T]-?: Check<T[Name]> };
/** The records that such checks let through. */
export type Checked<Fields> = {
  readonly [Name in keyof Fields]: Fields[Name] extends Check<infer T> ? T : never;
};

export const isNumber: Check<number> = (value): value is number => Number.isSafeInteger(value);
export const isSize: Check<number> = (value): value is number => Number.isFinite(value);
export const isText: Check<string> = (value) => typeof value === "string";
export const isBoolean: Check<boolean> = (value) => typeof value === "boolean";
export const isName: Check<string> = (value): value is string => isText(value) && value !== "";
/** For what the reader looks at itself, or repairs. */
export const isAnything = <T>(_value: unknown): _value is T => true;

export const isOneOf =
  <const T>(...values: readonly T[]): Check<T> =>
  (value): value is T =>
    values.includes(value as T);
export const isListOf =
  <T>(check: Check<T>): Check<readonly T[]> =>
  (value): value is readonly T[] =>
    Array.isArray(value) && value.every(check);
/** A list with exactly these items. */
export const isTupleOf =
  <T extends readonly unknown[]>(...checks: FieldChecks<T>): Check<T> =>
  (value): value is T =>
    Array.isArray(value) &&
    value.length === checks.length &&
    checks.every((check, index) => check(value[index]));
export const isAbsentOr =
  <T>(check: Check<T>): Check<T | null | undefined> =>
  (value): value is T | null | undefined =>
    value === undefined || value === null || check(value);
export const hasFields =
  <T>(fields: FieldChecks<T>): Check<T> =>
  (value): value is T =>
    isRecord(value) && Object.entries<Check>(fields).every(([name, check]) => check(value[name]));

/** For each type of a record the checks of its other fields. */
export type Variants<T extends { readonly type: string }> = {
  readonly [Type in T["type"]]: FieldChecks<Omit<Extract<T, { readonly type: Type }>, "type">>;
};
/** Records that tell by their type which fields they have. */
export const isAnyOf =
  <T extends { readonly type: string }>(shapes: Variants<T>): Check<T> =>
  (value): value is T => {
    const type = isRecord(value) && value.type;
    // A list with the name in it would be taken for the name.
    if (!isText(type) || !Object.hasOwn(shapes, type)) return false;
    return hasFields(shapes[type as T["type"]])(value);
  };
