// The stations between editor mathematics and a Python program: tokens, then a tree.
import type { EditorModel } from "../../renderer/model/records/types.ts";

// Tokens

export type CasToken =
  /** An upright word may be a function, or a unit as in "5 min". */
  | { readonly type: "text-token"; readonly text: string; readonly isUpright?: true }
  | { readonly type: "space-token" }
  /** ASCII digits with at most one ".". */
  | { readonly type: "number-token"; readonly text: string }
  | { readonly type: "op-token"; readonly op: string }
  | { readonly type: "relation-token"; readonly op: string }
  | { readonly type: "infix-func-token"; readonly op: InfixOperator }
  | { readonly type: "factorial-token" }
  | { readonly type: "bracket-token"; readonly state: "open" | "close"; readonly text: string }
  | { readonly type: "bar-token" }
  | { readonly type: "coma-token" }
  | { readonly type: "name-token"; readonly text: string }
  | { readonly type: "encoded-var-token"; readonly name: string }
  | ContainerToken;

export type CasTokens = readonly CasToken[];

export type InfixOperator =
  | ("∧" | "∨" | "⇒" | "⇔" | "⊻" | "∈" | "∪" | "∩" | "∖")
  | "mod"
  /** That of a congruence. */
  | "(mod)";

export type ContainerToken = { readonly type: "container-token" } & ContainerContent;

export type ContainerContent =
  | PowerIndexContent
  | { readonly groupType: "frac"; readonly enumerator: CasTokens; readonly denominator: CasTokens }
  | { readonly groupType: "sqrt"; readonly base: CasTokens; readonly root: CasTokens }
  | { readonly groupType: "binom"; readonly top: CasTokens; readonly bottom: CasTokens }
  | {
      readonly groupType: "matrix" | "cases";
      readonly cells: readonly (readonly TokenCell[])[];
      /** A matrix between single bars. */
      readonly isDeterminant?: boolean | undefined;
    }
  | {
      readonly groupType: "big-operator";
      readonly funcName: BigOperatorName;
      readonly from: CasTokens;
      readonly to: CasTokens;
    }
  | { readonly groupType: "limit"; readonly from: CasTokens }
  | {
      readonly groupType: "integral";
      readonly intCount: number;
      readonly from: CasTokens;
      readonly to: CasTokens;
    };

export interface PowerIndexContent {
  readonly groupType: "power-index";
  readonly power: CasTokens;
  /** Called where a subscript is mathematics, as in a logarithm. */
  readonly readIndex: () => CasTokens;
  /** Elsewhere it is part of the variable's name and kept as it was written, whatever it holds. */
  readonly indexRaw?: EditorModel | undefined;
}

export interface TokenCell {
  readonly tokens: CasTokens;
}

/** What the prelude calls the function behind the sign. */
export type BigOperatorName =
  "__summation" | "__product" | "__big_union" | "__big_intersection" | "__big_or" | "__big_and";

// Trees

/** A list in reading order. Operators stand between their operands as written; Python resolves
 * which binds closer. */
export interface CasTree {
  readonly symbols: readonly CasNode[];
}

export type CasNode = LeafNode | FuncNode | GenericFuncNode | GroupNode;

type LeafNode =
  | VariableNode
  | { readonly type: "number-symbol"; readonly kind: "leaf"; readonly value: string }
  | { readonly type: "float-symbol"; readonly kind: "leaf"; readonly value: string }
  | { readonly type: "op-symbol"; readonly kind: "leaf"; readonly op: ArithmeticOperator }
  | { readonly type: "relation-symbol"; readonly kind: "leaf"; readonly op: RelationOperator }
  | { readonly type: "infix-func-symbol"; readonly kind: "leaf"; readonly op: InfixOperator };

export interface VariableNode {
  readonly type: "var-symbol";
  readonly kind: "leaf";
  readonly name: string;
  /** The subscript's lines as JSON. */
  readonly indexStr?: string | undefined;
  /** The subscript as mathematics, one tree for each index of aᵢⱼ. */
  readonly indices?: readonly CasTree[] | undefined;
}

type ArithmeticOperator = "+" | "-" | "*" | "/" | "×" | "%";
export type RelationOperator = "=" | "<" | ">" | "≤" | "≥" | "≠";

/** A construct that the editor draws, with its parts. */
export interface FuncNode {
  readonly type: "func-symbol";
  readonly kind: "container";
  readonly name: FuncName;
  readonly args: readonly CasTree[];
  /** Of a matrix. */
  readonly row?: number | undefined;
  readonly column?: number | undefined;
  /** The side from which a limit is approached, when it is only one. */
  readonly side?: "+" | "-" | undefined;
}

export type FuncName =
  | "power"
  /** Of the second, which is empty for a square root. */
  | "root"
  | "quotient"
  | "factorial"
  | "matrix"
  | "determinant"
  | "transpose"
  | "dot"
  | "cross"
  /** A letter and its indices. */
  | "indexed"
  /** A letter, and what stands in the brackets behind it. */
  | "unknown-function"
  | "function-or-product"
  | "finite-set"
  /** What stands before the bar and what behind it. */
  | "set-builder"
  | "binomial"
  /** A value, its condition, the next value …; an empty condition always holds. */
  | "piecewise"
  /** The term, the index, the lower and the upper bound. */
  | BigOperatorName
  /** The expression, the variable, its target. */
  | "limit"
  /** The integrand, the variable, and where given both bounds. */
  | "integral"
  /** The expression, a variable and how often, the next variable … */
  | "derivative"
  /** The expression, the variable and its value, which stand at the foot of a bar. */
  | "value-at";

/** A named function and its arguments. */
interface GenericFuncNode {
  readonly type: "generic-func-symbol";
  readonly kind: "container";
  readonly name: string;
  readonly args: readonly CasTree[];
}

interface GroupNode {
  readonly type: "group-symbol";
  readonly kind: "groupable";
  readonly symbols: readonly CasNode[];
}

/** Python identifiers and the names that SymPy's symbols get, in the order of declaration. */
export type SymbolMap = ReadonlyMap<string, string>;
