/*
 * Finds the element before or after a given one inside a composite, such as a fraction or a root,
 * and answers null where there is none. Both directions read one order, looked up by the
 * composite's command, and both check that the neighbour is present. No state is kept between
 * calls.
 */
import { blockUtils } from "../model/records/blockUtils.ts";
import { remainderKeys } from "../model/records/remainderKeys.ts";
import type { CompositeBlock } from "../model/records/types.ts";

/** Steps through the elements of a composite in the order in which the caret visits them. */
export const compositeElementIterator = {
  // An unknown key has index -1; without the check the step forward would land on the first
  // element.
  next(block: CompositeBlock, key: string): string | null {
    const keys = getOrder(block);
    const index = keys.indexOf(key);
    return index < 0 ? null : existing(block, keys[index + 1]);
  },
  // The first key reads index -1 and an unknown key -2: both are undefined in an array, so both
  // give null.
  previous(block: CompositeBlock, key: string): string | null {
    const keys = getOrder(block);
    return existing(block, keys[keys.indexOf(key) - 1]);
  },
};

function getOrder(block: CompositeBlock): readonly string[] {
  const { elements, text } = block;
  if (blockUtils.isIntegralLikeBlock(block)) return ["from", "to"];
  const keys = compositeElementOrder[text] ?? [];
  // The working lines grow with the division.
  return text === "\\longdivision"
    ? [...keys, ...remainderKeys.getRemaindersSortedKeys1(Object.keys(elements))]
    : keys;
}

const arrows =
  "leftarrow rightarrow xleftrightarrow xLeftarrow xRightarrow xLeftrightarrow xleftrightarrows " +
  "xrightleftarrows xlongequal xhookleftarrow xhookrightarrow xmapsto xleftharpoondown " +
  "xrightharpoondown xleftharpoonup xrightharpoonup xleftrightharpoons xrightleftharpoons";

/** A command that is not listed has no such order. */
const compositeElementOrder: Readonly<Record<string, readonly string[]>> = {
  ...orderOf("frac dfrac cfrac tfrac fracslashed tfracslashed", ["value", "sub1"]),
  ...orderOf("binom dbinom tbinom", ["0_0", "1_0"]),
  ...orderOf(arrows, ["top", "bottom"]),
  ...orderOf("power-index prescript", ["powerValue", "indexValue"]),
  ...orderOf("dirac-bracket", ["value", "sub1", "sub2"]),
  ...orderOf("sqrt stackrel overset overbrace", ["sub1", "value"]),
  ...orderOf("overunderset", ["sub1", "value", "sub2"]),
  ...orderOf("underset underbrace", ["value", "sub1"]),
  ...orderOf("longdivision", ["quotient", "divisor", "divident"]),
};

/**
 * "frac dfrac" gives the entries \frac and \dfrac, which share one array. Names must stand exactly
 * one space apart.
 */
function orderOf(commands: string, keys: readonly string[]): Record<string, readonly string[]> {
  return Object.fromEntries(commands.split(" ").map((command) => [`\\${command}`, keys]));
}

/**
 * An absent neighbour ends the walk and is not skipped: in an overunderset without "value", the
 * next after "sub1" is null even if "sub2" exists.
 */
function existing(block: CompositeBlock, key: string | undefined): string | null {
  return key !== undefined && block.elements[key] ? key : null;
}
