import type { EditorModel, LineModel } from "./types.ts";

/** Below 2 the page strips the list styles of older documents whenever it opens one. */
export const newDocumentVersion = 2;

/**
 * The text that the store keeps: JSON with every id as it is, without the run-time notes that
 * views leave on records. A text is saved text already.
 */
export function stringifyForSave(
  model: EditorModel | string | null | undefined,
): string | undefined {
  if (!model || typeof model === "string") return model ?? undefined;
  return stringifyRecord(model);
}

const stringifyRecord = (record: object): string =>
  JSON.stringify(record, (key, value) => (isKeyToIgnoreOnSave(key) ? undefined : value));

const lineTexts = new WeakMap<LineModel, string>();

/**
 * The same document, but without measured sizes, for copies that are made while somebody types: only
 * lines that changed since the last one are written anew.
 */
export function stringifyForCopy({
  delayRenderCache: _sizes,
  lines,
  ...root
}: EditorModel): string {
  const texts = lines.map((line) => {
    const text = lineTexts.get(line) ?? stringifyRecord(line);
    lineTexts.set(line, text);
    return text;
  });
  return `${stringifyRecord({ ...root, lines: [] }).slice(0, -2)}${texts.join()}]}`;
}

/** Damage inside the document is repaired when it is shown; a text that holds none is refused. */
export function parseFromSavedModel(text: string | null | undefined): EditorModel | undefined {
  if (!text) return undefined;
  const model = parseForeignJson(text);
  if (typeof model !== "object" || model === null || Array.isArray(model)) {
    throw new Error("The text holds no document");
  }
  return model as EditorModel;
}

/** Views keep caches under keys of this form, which belong in no text that leaves the page. Elements
 * that were set aside are content and only named alike. */
export function isRuntimeKey(key: string): boolean {
  return key.length > 3 && key.startsWith("___") && key !== "___tempElements";
}

/** For records that hold pieces of documents. */
export const stringifyWithoutNotes = (record: object): string =>
  JSON.stringify(record, (key, value) => (isRuntimeKey(key) ? undefined : value));

function isKeyToIgnoreOnSave(key: string): boolean {
  return isRuntimeKey(key) && key[3] !== "$" && key !== "___version";
}

/** JSON from outside. A "__proto__" in it would change what a copied record inherits. */
export function parseForeignJson(text: string): unknown {
  // The check costs much on a long text, so it runs only where the key can be, also escaped.
  const mayHoldPrototype = text.includes("__proto__") || /\\u005f/i.test(text);
  return mayHoldPrototype
    ? JSON.parse(text, (key, value) => (key === "__proto__" ? undefined : value))
    : JSON.parse(text);
}
