import { idGenerator } from "../../../renderer/model/idGenerator.ts";

/** Keeps editor content in the name of a SymPy symbol: what stands in a variable's index. */
export const casModelJson = {
  /** Without ids and run-time caches, so that the same index always makes the same name. */
  toJson: (value: unknown): string =>
    JSON.stringify(value, (key, field) => {
      const isId = key === "id" && typeof field === "string" && field.startsWith("n");
      return isId || (key.length > 3 && key.startsWith("___")) ? undefined : field;
    }),

  parseJson: (text: string): unknown => JSON.parse(text, giveIds),
};

function giveIds(key: string, value: unknown): unknown {
  if ((key === "lines" || key === "blocks") && Array.isArray(value)) {
    return value.map((item) => ({ ...item, id: idGenerator.nextId() }));
  }
  if (key !== "elements" || !value) return value;
  const editors = Object.entries(value).map(([name, editor]) => [
    name,
    editor && { id: idGenerator.nextId(), ...editor },
  ]);
  return Object.fromEntries(editors);
}
