/*
 * Holds the catalogue of operations as plain data, together with the inputs they take and the
 * texts those inputs start with. An operation names its inputs in `fields`; each name leads to a
 * label and width in casFields, and joined to the type, as in "sum.from", to a starting text in
 * casFieldDefaults. Worksheet rows refer to an operation by its `type` alone. The entry "simplify"
 * has to stay, because casItemOperation falls back to it and casts away the case that it is
 * absent.
 */
import type { CasOperationType } from "./types.ts";

/**
 * `as const` keeps the four literals, from which the type of `category` is derived, so an
 * operation with a misspelt category doesn't compile. The order here is independent of
 * casOperations, where the entries of "Assumptions" stand before those of "Calculus".
 */
export const casOperationCategories = ["Algebra", "Calculus", "Matrices", "Assumptions"] as const;

/**
 * The name tells what an input means, not where a row stores it: "to" is the second field of
 * "limit" and so lies in vl2, but the third of "sum" and so in vl3. A new name must get an entry
 * in casFields, which the compiler demands. The keys of casFieldDefaults are plain strings, so a
 * default left out there goes unnoticed by the compiler.
 */
export type CasFieldName = "variable" | "from" | "to" | "assumption";

export interface CasOperation {
  /**
   * Documents store this string as the row's `operation`. After a renaming, rows saved with the
   * old string would be taken for "simplify". It must be unique, since the lookup stops at the
   * first match, and it is also the first half of the keys in casFieldDefaults.
   */
  readonly type: CasOperationType;
  /**
   * Besides naming the operation to people, it goes into exported LaTeX as it stands, without
   * passing through the converter. A character with a meaning in LaTeX, such as & or %, would
   * therefore act as markup there.
   */
  readonly title: string;
  readonly description: string;
  /**
   * One of the literals of casOperationCategories, so a new category has to be added to that array
   * first.
   */
  readonly category: (typeof casOperationCategories)[number];
  /**
   * The order is part of the stored format: the first name belongs to vl1, the second to vl2, the
   * third to vl3. Reordering the names of an operation would give the values in existing rows
   * another meaning. Left out, the operation takes nothing but the expression.
   */
  readonly fields?: readonly CasFieldName[];
  /** Other words by which people look for it. */
  readonly keywords?: string;
  /** What its result relies on. */
  readonly condition?: string;
}

/** What the panel offers, in the order of its cards. */
export const casOperations: readonly CasOperation[] = [
  {
    type: "substitute",
    title: "Substitute",
    description: "Replace one symbol or expression with another.",
    category: "Algebra",
    keywords: "replace evaluate insert",
    fields: ["from", "to"],
  },
  {
    type: "simplify",
    title: "Simplify",
    description: "Reduce the current expression to a simpler form.",
    category: "Algebra",
    keywords: "evaluate compute calculate decimal numeric",
  },
  {
    type: "expand",
    title: "Expand",
    description: "Expand products and powers.",
    category: "Algebra",
  },
  {
    type: "factor",
    title: "Factor",
    description: "Factor the current expression.",
    category: "Algebra",
    keywords: "factorise factorize",
  },
  {
    type: "cancel",
    title: "Cancel",
    description: "Cancel common factors in rational expressions.",
    category: "Algebra",
  },
  {
    type: "apart",
    title: "Partial Fractions",
    description: "Decompose a rational expression into partial fractions.",
    category: "Algebra",
    keywords: "decomposition",
  },
  {
    type: "together",
    title: "Together",
    description: "Combine terms into a common denominator.",
    category: "Algebra",
  },
  {
    type: "trigsimp",
    title: "Trig Simplify",
    description: "Simplify trigonometric expressions.",
    category: "Algebra",
  },
  {
    type: "powsimp",
    title: "Power Simplify",
    description: "Combine powers with related bases or exponents.",
    category: "Algebra",
  },
  {
    type: "radsimp",
    title: "Radical Simplify",
    description: "Simplify radicals and rationalized denominators.",
    category: "Algebra",
  },
  {
    type: "ratsimp",
    title: "Rational Simplify",
    description: "Simplify rational expressions into a canonical form.",
    category: "Algebra",
  },
  {
    type: "combsimp",
    title: "Combinatorial Simplify",
    description: "Simplify combinatorial expressions.",
    category: "Algebra",
  },
  {
    type: "signsimp",
    title: "Sign Simplify",
    description: "Simplify signs in expressions.",
    category: "Algebra",
  },
  {
    type: "powdenest",
    title: "Power Denest",
    description: "Denest powers where valid.",
    category: "Algebra",
    condition: "It holds for positive letters.",
  },
  {
    type: "logcombine",
    title: "Log Combine",
    description: "Combine logarithms where valid.",
    category: "Algebra",
    condition: "It holds for positive letters.",
  },
  {
    type: "expand_trig",
    title: "Expand Trig",
    description: "Expand trigonometric functions.",
    category: "Algebra",
  },
  {
    type: "expand_log",
    title: "Expand Log",
    description: "Expand logarithms where valid.",
    category: "Algebra",
    condition: "It holds for positive letters.",
  },
  {
    type: "expand_power_base",
    title: "Expand Power Base",
    description: "Expand powers over products where valid.",
    category: "Algebra",
    condition: "It holds for positive letters.",
  },
  {
    type: "collect",
    title: "Collect",
    description: "Collect terms with respect to a variable.",
    category: "Algebra",
    fields: ["variable"],
  },
  {
    type: "solve",
    title: "Solve",
    description: "Solve an equation or expression.",
    category: "Algebra",
    keywords: "roots zeros system",
    fields: ["variable"],
  },
  {
    type: "ask",
    title: "Ask Predicate",
    description: "Ask SymPy whether the selected predicate is true.",
    category: "Assumptions",
  },
  {
    type: "refine",
    title: "Refine",
    description: "Refine the expression under an assumption.",
    category: "Assumptions",
    fields: ["assumption"],
  },
  {
    type: "differentiate",
    title: "Differentiate",
    description: "Differentiate with respect to a variable.",
    category: "Calculus",
    keywords: "derivative slope",
    fields: ["variable"],
  },
  {
    type: "integrate",
    title: "Integrate",
    description: "Integrate with respect to a variable.",
    category: "Calculus",
    keywords: "integral antiderivative area",
    fields: ["variable"],
  },
  {
    type: "limit",
    title: "Limit",
    description: "Evaluate a limit.",
    category: "Calculus",
    fields: ["variable", "to"],
  },
  {
    type: "sum",
    title: "Sum",
    description: "Compute a symbolic sum with bounds.",
    category: "Calculus",
    keywords: "series",
    fields: ["variable", "from", "to"],
  },
  {
    type: "product",
    title: "Product",
    description: "Compute a symbolic product with bounds.",
    category: "Calculus",
    fields: ["variable", "from", "to"],
  },
  {
    type: "matrix-determinant",
    title: "Matrix Det",
    description: "Compute the determinant of a matrix.",
    category: "Matrices",
  },
  {
    type: "matrix-inverse",
    title: "Matrix Inverse",
    description: "Compute the inverse of a matrix.",
    category: "Matrices",
  },
  {
    type: "matrix-transpose",
    title: "Matrix Transpose",
    description: "Transpose a matrix.",
    category: "Matrices",
  },
  {
    type: "matrix-rref",
    title: "Matrix RREF",
    description: "Compute reduced row echelon form.",
    category: "Matrices",
    keywords: "gauss elimination",
  },
  {
    type: "matrix-eigenvalues",
    title: "Matrix Eigenvalues",
    description: "Compute matrix eigenvalues.",
    category: "Matrices",
  },
  {
    type: "matrix-eigenvectors",
    title: "Matrix Eigenvectors",
    description: "Compute matrix eigenvectors.",
    category: "Matrices",
  },
];

/** The inputs of a card. `width` is in pixels. */
export const casFields: Readonly<Record<CasFieldName, { label: string; width: number }>> = {
  variable: { label: "var", width: 78 },
  from: { label: "from", width: 68 },
  to: { label: "to", width: 68 },
  assumption: { label: "assuming", width: 110 },
};

/** What the fields hold before the user changes them. */
export const casFieldDefaults: Readonly<Record<string, string>> = {
  "global.assumptions": "",
  "substitute.from": "x",
  "substitute.to": "y",
  "differentiate.variable": "x",
  "integrate.variable": "x",
  "collect.variable": "x",
  "refine.assumption": "positive(x)",
  "solve.variable": "x",
  "limit.variable": "x",
  "limit.to": "0",
  "sum.variable": "n",
  "sum.from": "0",
  "sum.to": "10",
  "product.variable": "n",
  "product.from": "1",
  "product.to": "10",
};
