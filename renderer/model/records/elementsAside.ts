import { modelFactory } from "./modelFactory.ts";
import type { CompositeBlock, ElementMap } from "./types.ts";

/** A block with several forms. What a form doesn't show waits here for another one. */
export interface BlockWithForms extends CompositeBlock {
  readonly ___tempElements?: ElementMap | undefined;
}

/** The block with these elements, as they were when they last showed. */
export function showElements<B extends BlockWithForms>(block: B, keys: readonly string[]): B {
  const known = { ...block.___tempElements, ...block.elements };
  const shown = keys.map((key) => [key, known[key] ?? modelFactory.createEmptyEditor()]);
  const others = Object.entries(known).filter(([key]) => !keys.includes(key));
  return {
    ...block,
    elements: Object.fromEntries(shown),
    ___tempElements: others.length > 0 ? Object.fromEntries(others) : undefined,
  };
}
