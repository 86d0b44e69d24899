// What the online service answers comes from outside: it counts only once its shape is checked, and
// nothing but the named fields goes on.

interface FieldKinds {
  text: string;
  flag: boolean;
  /** Becomes part of an address, so it must not lead elsewhere. */
  id: string;
  /** Milliseconds since 1970, or a text that names a date. */
  time: number | string;
}

type FieldKind = keyof FieldKinds;

/** The kind of each field; a question mark stands behind what may be missing. */
export type Fields<T> = {
  readonly [Key in keyof T]-?: undefined extends T[Key] ? `${FieldKind}?` : FieldKind;
};

const checks: { readonly [Kind in FieldKind]: (value: unknown) => boolean } = {
  text: (value) => typeof value === "string",
  flag: (value) => typeof value === "boolean",
  id: (value) => typeof value === "string" && /^[^\s/\\?#%]+$/.test(value) && !/^\.+$/.test(value),
  time: (value) => typeof value === "string" || Number.isFinite(value),
};

const refusal = "The service gave an answer that can't be read";

export const answerReader = {
  async record<T>(answer: Promise<Response>, fields: Fields<T>): Promise<T> {
    return readRecord(await (await answer).json(), fields);
  },

  /** A missing list has no entries. */
  async records<T>(answer: Promise<Response>, fields: Fields<T>): Promise<readonly T[]> {
    const entries: unknown = (await (await answer).json()) ?? [];
    if (!Array.isArray(entries)) throw new Error(refusal);
    return entries.map((entry) => readRecord(entry, fields));
  },

  link(value: unknown): string {
    if (!isWebLink(value)) throw new Error("The service gave no link that can be used");
    return value;
  },
};

/** Links are copied and put into the code of other pages, so they hold nothing but an address. */
export function isWebLink(value: unknown): value is string {
  return (
    typeof value === "string" && /^https?:\/\/[^\s"'<>\\]+$/i.test(value) && URL.canParse(value)
  );
}

function readRecord<T>(value: unknown, fields: Fields<T>): T {
  if (typeof value !== "object" || !value) throw new Error(refusal);
  const record: Partial<Record<string, unknown>> = {};
  for (const [name, kind] of Object.entries<string>(fields)) {
    const field = (value as Record<string, unknown>)[name] ?? undefined;
    const isMissing = field === undefined && kind.endsWith("?");
    if (!isMissing && !checks[kind.replace("?", "") as FieldKind](field)) throw new Error(refusal);
    record[name] = field;
  }
  return record as T;
}
