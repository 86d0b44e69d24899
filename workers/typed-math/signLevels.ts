// Which signs between operands bind closer: the writers of formulas ask it, since the languages for
// which they write decide otherwise.
import type { CasNode, InfixOperator, RelationOperator } from "./types.ts";

export type Nodes = readonly CasNode[];
export type Sign = RelationOperator | InfixOperator;
type IsSign = (sign: Sign) => boolean;

export const isRelation: IsSign = (sign) => "=<>≤≥≠∈".includes(sign);

/** What binds least comes first. */
export const signLevels: readonly IsSign[] = [
  (sign) => sign === "⇔",
  (sign) => sign === "⇒",
  (sign) => sign === "∨" || sign === "⊻",
  (sign) => sign === "∧",
  isRelation,
  (sign) => sign === "∪" || sign === "∖",
  (sign) => sign === "∩",
  (sign) => sign === "mod" || sign === "(mod)",
];

export function splitAtSigns(nodes: Nodes, isSign: IsSign) {
  const operands: CasNode[][] = [[]];
  const signs: Sign[] = [];
  for (const node of nodes) {
    const isOperator = node.type === "relation-symbol" || node.type === "infix-func-symbol";
    if (isOperator && isSign(node.op)) {
      signs.push(node.op);
      operands.push([]);
    } else operands.at(-1)?.push(node);
  }
  return { operands, signs };
}
