import type { CompositeBlock } from "../model/records/types.ts";
import { type CasOperation, casOperations } from "./casOperations.ts";
import type { CasBlocks } from "./types.ts";

/** A worksheet row as documents store it. The elements "vl1" to "vl3" are the operation's fields. */
export interface CasItemBlock extends CompositeBlock {
  /** The type of its operation; "simplify" without one. */
  readonly operation?: string | undefined;
  /** In pixels. */
  readonly mathColumnWidth?: number | undefined;
  /** The row is drawn as a placeholder at this place. */
  readonly viewSizeOnly?: { readonly x: number; readonly y: number } | undefined;
}

type CasItemValues = Readonly<Record<"expr" | "vl1" | "vl2" | "vl3", CasBlocks | undefined>>;

/** What the row's editors hold in their first lines; nothing for an empty one. */
export function casItemBlocks({ elements }: CasItemBlock): CasItemValues {
  const read = (key: string) => {
    const blocks = elements[key]?.lines[0]?.blocks;
    return blocks?.length ? blocks : undefined;
  };
  return { expr: read("value"), vl1: read("vl1"), vl2: read("vl2"), vl3: read("vl3") };
}

export function casItemOperation({ operation = "simplify" }: CasItemBlock): CasOperation {
  const known = casOperations.find(({ type }) => type === operation);
  return known ?? (casOperations.find(({ type }) => type === "simplify") as CasOperation);
}
