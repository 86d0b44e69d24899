// The kinds of values that recipes consist of. Each check throws what is wrong; the ones that give
// a value back give it with its type.

export function refuse(reason: string): never {
  throw new Error(`Invalid drawing template: ${reason}`);
}

export type Fields<Key extends string = string> = { readonly [K in Key]?: unknown };

/** An object as JSON has them, with none but these keys. */
export function checkObject<Key extends string>(
  value: unknown,
  allowed: readonly Key[],
): Fields<Key> {
  const fields = checkRecord(value);
  const isKnown = (key: string) => (allowed as readonly string[]).includes(key);
  return Object.keys(fields).every(isKnown) ? (fields as Fields<Key>) : refuse("unknown field");
}

export function checkRecord(value: unknown): Fields {
  const prototype = typeof value === "object" && value !== null && Object.getPrototypeOf(value);
  const isPlain = prototype === Object.prototype || prototype === null;
  return isPlain ? (value as Fields) : refuse("expected a plain object");
}

export const checkArray = (value: unknown, min: number, max: number): readonly unknown[] =>
  Array.isArray(value) && value.length >= min && value.length <= max
    ? value
    : refuse("invalid array length");

export const checkString = (value: unknown, max = 512): string =>
  typeof value === "string" && value.length <= max ? value : refuse("expected a bounded string");

export const checkNumber = (value: unknown): number =>
  typeof value === "number" && Math.abs(value) <= 1e9 ? value : refuse("expected a finite number");

export const checkBoolean = (value: unknown): void => {
  if (value !== undefined && typeof value !== "boolean") refuse("expected a boolean");
};

/** Names are keys of records, too, so they are none that objects have themselves. */
export function checkName(value: unknown): string {
  const name = checkString(value, 80);
  const isName = /^[A-Za-z][\w-]*$/.test(name) && name !== "constructor" && name !== "prototype";
  return isName ? name : refuse("invalid name");
}
