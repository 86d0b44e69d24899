import type { CompositeBlock } from "../../model/records/types.ts";

/** Where the divisor stands, and what is drawn around it. */
export const layoutNames = [
  "left-top",
  "stacked-right-right",
  "medium-stacked-right-right",
  "short-stacked-right-right",
  "right-top",
  "left-slash-right",
  "left-bracket-right",
  "right-right",
  "stacked-left-left",
] as const;

export type LayoutName = (typeof layoutNames)[number];

/** The elements "quotient", "divisor" and "divident", and the working lines "r_0", "r_1", … */
export interface LongDivisionBlock extends CompositeBlock {
  readonly layout?: string | undefined;
}

/** The first layout stands for names that nobody knows. */
export function getLayoutName({ layout }: LongDivisionBlock): LayoutName {
  return layoutNames.find((name) => name === layout) ?? layoutNames[0];
}
