import { isRecord } from "../model/records/isRecord.ts";

// What parsed JSON of others must look like before its type is believed.

export type Check = (value: unknown) => boolean;
export type FieldChecks = Readonly<Record<string, Check>>;

export const isNumber: Check = (value) => Number.isSafeInteger(value);
export const isSize: Check = (value) => Number.isFinite(value);
export const isText: Check = (value) => typeof value === "string";
export const isBoolean: Check = (value) => typeof value === "boolean";
export const isName: Check = (value) => isText(value) && value !== "";

export const isOneOf =
  (...values: readonly unknown[]): Check =>
  (value) =>
    values.includes(value);
export const isListOf =
  (check: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(check);
/** A list with exactly these items. */
export const isTupleOf =
  (...checks: readonly Check[]): Check =>
  (value) =>
    Array.isArray(value) &&
    value.length === checks.length &&
    checks.every((check, index) => check(value[index]));
export const isAbsentOr =
  (check: Check): Check =>
  (value) =>
    value === undefined || value === null || check(value);
export const hasFields =
  (fields: FieldChecks): Check =>
  (value) =>
    isRecord(value) && Object.entries(fields).every(([name, check]) => check(value[name]));
/** Records that tell by their type which fields they have. */
export const isAnyOf =
  (shapes: Readonly<Record<string, FieldChecks>>): Check =>
  (value) => {
    const type = isRecord(value) ? (value.type as string) : "";
    return Object.hasOwn(shapes, type) && hasFields(shapes[type] as FieldChecks)(value);
  };
