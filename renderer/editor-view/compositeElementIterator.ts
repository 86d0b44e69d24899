import type { CompositeBlock } from "../model/types.ts";

/** Steps through the elements of a composite in the order in which the caret visits them. */
export const compositeElementIterator = {
  next: (block: CompositeBlock, key: string) => existing(block, nextElement(block.text, key)),
  previous: (block: CompositeBlock, key: string) =>
    existing(block, previousElement(block.text, key)),
  nextElement,
  previousElement,
};

const bigOperators =
  "int iint iiint oint oiint oiiint sum bigcap prod coprod bigcup bigvee bigwedge lim liminf limsup sup varliminf varlimsup";

/** A command that is not listed has no such order. */
const compositeElementOrder: Readonly<Record<string, readonly string[]>> = {
  ...orderOf("frac dfrac cfrac tfrac", ["value", "sub1"]),
  ...orderOf(bigOperators, ["from", "to"]),
  ...orderOf("leftarrow rightarrow", ["top", "bottom"]),
  ...orderOf("power-index", ["powerValue", "indexValue"]),
  ...orderOf("sqrt stackrel overset overbrace", ["sub1", "value"]),
  ...orderOf("overunderset", ["sub1", "value", "sub2"]),
  ...orderOf("underset underbrace", ["value", "sub1"]),
};

function orderOf(commands: string, keys: readonly string[]): Record<string, readonly string[]> {
  return Object.fromEntries(commands.split(" ").map((command) => [`\\${command}`, keys]));
}

function nextElement(command: string, key: string): string | null {
  const keys = compositeElementOrder[command] ?? [];
  const index = keys.indexOf(key);
  return index < 0 ? null : (keys[index + 1] ?? null);
}

function previousElement(command: string, key: string): string | null {
  const keys = compositeElementOrder[command] ?? [];
  return keys[keys.indexOf(key) - 1] ?? null;
}

function existing(block: CompositeBlock, key: string | null): string | null {
  return key !== null && block.elements[key] ? key : null;
}
