// The operators that take an upper and a lower limit.
import type { CompositeBlock } from "../../model/records/types.ts";

/** `from` is the upper limit and `to` the lower one; a plain sign has neither. */
export interface LimitOperatorBlock extends CompositeBlock {
  /** Limits over and under the sign, or beside it; unset, the operator decides. */
  readonly isLimitKind?: boolean | undefined;
}

interface LimitOperator {
  readonly filterTag: string;
  readonly description?: string;
  /** Inserted with its limits, whether asked for or not. */
  readonly isExpanded?: boolean;
}

export const integralOperators: Readonly<Record<string, LimitOperator>> = {
  "\\int": { description: " Integral", filterTag: "integral" },
  "\\iint": { description: " Double Integral", filterTag: "integral " },
  "\\iiint": { description: " Tripple Integral", filterTag: "integral  " },
  "\\oint": { description: " Contour Integral", filterTag: "integral o" },
  "\\oiint": { description: " Double Contour Integral", filterTag: "integral  o" },
  "\\oiiint": { description: " Triple Contour Integral", filterTag: "integral   o" },
};

export const bigOperators: Readonly<Record<string, LimitOperator>> = {
  "\\sum": { filterTag: "summation" },
  "\\prod": { filterTag: "prod" },
  "\\coprod": { filterTag: "coprod" },
  "\\bigcup": { filterTag: "cup", isExpanded: true },
  "\\bigcap": { filterTag: "cap" },
  "\\bigvee": { filterTag: "vee", isExpanded: true },
  "\\bigwedge": { filterTag: "wedge", isExpanded: true },
  "\\bigoplus": { filterTag: "oplus", description: "direct sum of a family" },
  "\\bigotimes": { filterTag: "otimes", description: "tensor product of a family" },
  "\\bigodot": { filterTag: "odot", description: "large circled dot" },
  "\\biguplus": { filterTag: "uplus", description: "large union with plus" },
  "\\bigsqcup": { filterTag: "sqcup", description: "large square union" },
};
