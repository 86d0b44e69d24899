// The operators that take an upper and a lower limit.
import type { CompositeBlock } from "../../model/records/types.ts";

/** `from` is the upper limit and `to` the lower one; a plain sign has neither. */
export interface LimitOperatorBlock extends CompositeBlock {
  /** Limits over and under the sign, or beside it; unset, the operator decides. */
  readonly isLimitKind?: boolean | undefined;
}

interface LimitOperator {
  readonly symbol: string;
  readonly filterTag: string;
  readonly description?: string;
  /** Inserted with its limits, whether asked for or not. */
  readonly isExpanded?: boolean;
}

export const integralOperators: Readonly<Record<string, LimitOperator>> = {
  "\\int": { symbol: "∫", description: " Integral", filterTag: "integral" },
  "\\iint": { symbol: "∬", description: " Double Integral", filterTag: "integral " },
  "\\iiint": { symbol: "∭", description: " Tripple Integral", filterTag: "integral  " },
  "\\oint": { symbol: "∮", description: " Contour Integral", filterTag: "integral o" },
  "\\oiint": { symbol: "∯", description: " Double Contour Integral", filterTag: "integral  o" },
  "\\oiiint": { symbol: "∰", description: " Triple Contour Integral", filterTag: "integral   o" },
};

export const bigOperators: Readonly<Record<string, LimitOperator>> = {
  "\\sum": { symbol: "∑", filterTag: "summation" },
  "\\prod": { symbol: "∏", filterTag: "prod" },
  "\\coprod": { symbol: "∐", filterTag: "coprod" },
  "\\bigcup": { symbol: "⋃", filterTag: "cup", isExpanded: true },
  "\\bigcap": { symbol: "⋂", filterTag: "cap" },
  "\\bigvee": { symbol: "⋁", filterTag: "vee", isExpanded: true },
  "\\bigwedge": { symbol: "⋀", filterTag: "wedge", isExpanded: true },
};
