/*
 * Checks the expressions, named values and nodes of a recipe by walking them recursively. Tables
 * give each node type and math part its field checks, and one generic loop runs them. A Place
 * carries two scopes through the walk: the names visible around a node and, for nodes that add
 * names, a copy that also takes their index and values. Every expression, node and math part is
 * paid for from the one mutable budget in TemplateContent, so the caller must pass the same object
 * for values and nodes.
 */
import type { MathPart, TemplateNode } from "../types.ts";
import {
  checkArray,
  checkBoolean,
  checkName,
  checkNumber,
  checkObject,
  checkRecord,
  checkString,
  type Fields,
  refuse,
} from "./templateChecks.ts";
import { isTemplateOperator, templateOperators } from "./templateExpressions.ts";

/** What limits a recipe as a whole. */
export interface TemplateContent {
  readonly labelKeys: ReadonlySet<string>;
  /** Expressions, nodes and math parts that the recipe may still hold. */
  budget: number;
}

/** The names that an expression may use. */
export type VisibleNames = ReadonlySet<string>;

const maxExpressionDepth = 32;
const maxNodeDepth = 8;
const maxNamedValues = 128;

/**
 * Pays first and compares afterwards: a budget of 1 covers one more item and becomes 0, and the
 * next item makes it -1 and is refused.
 */
function spend(content: TemplateContent, reason: string): void {
  content.budget -= 1;
  if (content.budget < 0) refuse(reason);
}

function validateTemplateExpression(
  expression: unknown,
  names: VisibleNames,
  content: TemplateContent,
  depth = 0,
): void {
  // Plain numbers and names cost one as well, so ["+", 1, 2] costs three: the sum and its two
  // operands.
  spend(content, "expression limit exceeded");
  if (depth > maxExpressionDepth) refuse("expression limit exceeded");
  if (typeof expression === "number") {
    checkNumber(expression);
  } else if (typeof expression === "string") {
    if (!names.has(expression)) refuse(`unknown value: ${expression}`);
  } else {
    // An operator and 1 to 16 operands; the operator's own range is narrower or equal to what
    // passes below.
    const [first, ...operands] = checkArray(expression, 2, 17);
    const operator = checkString(first);
    const isKnown = isTemplateOperator(operator);
    // For an unknown operator the range 1 to 0 fits no count, so it fails in the same test as a
    // wrong number of operands.
    const [least, most] = isKnown ? templateOperators[operator].operands : [1, 0];
    if (operands.length < least || operands.length > most) {
      refuse("unsupported expression or arity");
    }
    // The operand is looked up among the label keys and not walked as an expression, so it costs
    // nothing extra and a computed key is refused.
    if (operator === "text-length") {
      if (!content.labelKeys.has(checkString(operands[0]))) refuse("unknown label reference");
    } else {
      for (const operand of operands) {
        validateTemplateExpression(operand, names, content, depth + 1);
      }
    }
  }
}

/** Checks the values in order; each becomes visible after its expression. */
export function validateNamedValues(
  values: unknown,
  names: Set<string>,
  content: TemplateContent,
): void {
  if (values === undefined) return;
  const entries = Object.entries(checkRecord(values));
  if (entries.length > maxNamedValues) refuse("too many named values");
  for (const [key, expression] of entries) {
    const name = checkName(key);
    // The set holds everything visible here, including names from enclosing nodes, so a value
    // can't hide an outer one.
    if (names.has(name)) refuse(`duplicate or reserved value: ${name}`);
    validateTemplateExpression(expression, names, content);
    // Added only after its expression has passed, so a value can use neither itself nor a later
    // one: with b = ["+", "a", 1] written before a, b is refused.
    names.add(name);
  }
}

/** Where a node stands. */
interface Place {
  readonly content: TemplateContent;
  readonly depth: number;
  readonly names: VisibleNames;
  /** With what the node itself adds, its index and its named values; empty when it can add none. */
  readonly inner: Set<string>;
}

/**
 * Shared by all nodes without a scope, so nothing may ever be added to it. A node type whose
 * checks write to `inner` must therefore list `values` in its table, which is what gets it a copy
 * of its own.
 */
const noNames = new Set<string>();

type Check = (value: unknown, place: Place) => void;

/** The checks of all fields of a record, in the order in which they are made. */
type Checks<Node> = Node extends unknown
  ? { readonly [Key in Exclude<keyof Node, "type" | "when" | "style">]-?: Check }
  : never;

const expression: Check = (value, { content, names }) =>
  validateTemplateExpression(value, names, content);

/**
 * For fields that may use the node's own index and values; `expression` sees only what is visible
 * outside the node.
 */
const innerExpression: Check = (value, { content, inner }) =>
  validateTemplateExpression(value, inner, content);

/**
 * Only undefined counts as absent; null goes on to the check.
 */
const optional =
  (check: Check): Check =>
  (value, place) => {
    if (value !== undefined) check(value, place);
  };

const pointOf =
  (coordinate: Check): Check =>
  (value, place) => {
    for (const part of checkArray(value, 2, 2)) coordinate(part, place);
  };

const point = pointOf(expression);

const listOf =
  (min: number, max: number, check: Check): Check =>
  (value, place) => {
    for (const entry of checkArray(value, min, max)) check(entry, place);
  };

const text =
  (max: number): Check =>
  (value) =>
    checkString(value, max);

const labelKey =
  (reason: string): Check =>
  (value, { content }) => {
    if (!content.labelKeys.has(checkString(value))) refuse(reason);
  };

const anchor: Check = (value) => {
  if (value !== "start" && value !== "middle" && value !== "end") refuse("invalid anchor");
};

/**
 * Registers the index as well as checking it, so it has to run before the checks that may use the
 * index. A nested repeat can't take the index of an outer one, while two side by side can share
 * it, as each has its own copy.
 */
const indexOf =
  (owner: "repeat" | "sample"): Check =>
  (value, { inner }) => {
    const name = checkName(value);
    if (inner.has(name)) refuse(`${owner} index must have its own name`);
    inner.add(name);
  };

const values: Check = (value, { content, inner }) => validateNamedValues(value, inner, content);

/**
 * The node's inner scope becomes the outer scope of its children, one level deeper.
 */
const nodes: Check = (value, { content, depth, inner }) =>
  validateTemplateNodes(value, inner, content, depth + 1);

const cubic: Check = (value, place) => {
  const { cp, cp2, from, to } = checkObject(value, ["from", "cp", "cp2", "to"]);
  for (const part of [from, cp, cp2, to]) point(part, place);
};

const fontScale: Check = (value) => {
  const scale = checkNumber(value);
  if (scale < 0.5 || scale > 2) refuse("invalid annotation font scale");
};

/**
 * A literal whole number is required: the text "9" fails Number.isInteger, and an expression would
 * leave the count unknown here.
 */
const samples: Check = (value) => {
  const isInRange = Number.isInteger(value) && Number(value) >= 2 && Number(value) <= 100;
  if (!isInRange) refuse("sample count must be from 2 to 100");
};

/**
 * A literal number too, so its sign is known without evaluating anything.
 */
const repeatStep: Check = (value) => {
  if (checkNumber(value) <= 0) refuse("repeat step must be positive");
};

/**
 * The order of the fields is the order of the checks, and it matters: `index` comes before
 * `values`, and both before the `point` or `nodes` that use them. The mapped type demands a check
 * for every field, optional ones included, so a field added to a node type can't be forgotten
 * here.
 */
const nodeFields: {
  readonly [Type in TemplateNode["type"]]: Checks<Extract<TemplateNode, { type: Type }>>;
} = {
  polyline: { points: listOf(2, 256, point), auxiliary: checkBoolean },
  snap: { points: listOf(1, 256, point) },
  circle: { center: point, radius: expression },
  arc: { center: point, radius: expression, from: expression, to: expression },
  arrow: { from: point, to: point, both: checkBoolean },
  spring: { from: point, to: point, radius: optional(expression), turns: optional(expression) },
  sample: {
    from: expression,
    to: expression,
    samples,
    index: indexOf("sample"),
    values,
    point: pointOf(innerExpression),
    baseline: optional(expression),
  },
  group: {
    at: point,
    rotation: optional(expression),
    scale: optional(expression),
    values,
    nodes,
  },
  cubic: { segments: listOf(1, 128, cubic) },
  label: {
    at: point,
    offset: optional(point),
    anchor: optional(anchor),
    key: labelKey("undeclared label"),
    inside: checkBoolean,
    suffix: optional(expression),
    prefix: optional(text(48)),
    instance: optional(expression),
  },
  text: {
    at: point,
    offset: optional(point),
    anchor: optional(anchor),
    value: expression,
    append: optional(text(48)),
    fontScale: optional(fontScale),
  },
  "math-row": { at: point, offset: optional(point), parts: listOf(1, 64, validateMathPart) },
  repeat: {
    from: expression,
    to: expression,
    step: optional(repeatStep),
    index: indexOf("repeat"),
    values,
    nodes,
  },
};

const partFields: {
  readonly [Type in MathPart["type"]]: Checks<Extract<MathPart, { type: Type }>>;
} = {
  value: { value: expression, append: optional(text(48)) },
  literal: { text: text(48) },
  label: { key: labelKey("undeclared math label") },
  fraction: { numerator: expression, denominator: expression },
};

const pathNodes: ReadonlySet<string> = new Set<TemplateNode["type"]>([
  "polyline",
  "circle",
  "arc",
  "arrow",
  "cubic",
  "sample",
  "spring",
]);

/**
 * Depth counts lists: the recipe's own list is at 0, and a list at depth 9 is refused even when
 * empty. One list holds at most 512 nodes, and the budget limits all lists together.
 */
export function validateTemplateNodes(
  list: unknown,
  names: VisibleNames,
  content: TemplateContent,
  depth = 0,
): void {
  if (depth > maxNodeDepth) refuse("node nesting limit exceeded");
  for (const node of checkArray(list, 0, 512)) {
    spend(content, "node limit exceeded");
    // The type has to be known first, because it decides which fields checkObject lets through.
    const checks = getChecks(nodeFields, node) ?? refuse("unsupported node");
    // A fresh copy for each node keeps its index and values from its siblings.
    const inner = "values" in checks ? new Set(names) : noNames;
    const place = { content, depth, names, inner };
    const fields = checkObject(node, ["type", "when", "style", ...Object.keys(checks)]);
    // Checked against the outer names, so a condition can't depend on the node's own index or
    // values.
    optional(expression)(fields.when, place);
    if (fields.style !== undefined) {
      if (!pathNodes.has(String(fields.type))) refuse("style requires a path node");
      validateStyle(fields.style, place);
    }
    checkFields(fields, checks, place);
  }
}

/**
 * A part pays for itself and for its expressions: a fraction of two plain numbers costs 3.
 */
function validateMathPart(part: unknown, place: Place): void {
  spend(place.content, "math content limit exceeded");
  const checks = getChecks(partFields, part) ?? refuse("unsupported math content");
  const fields = checkObject(part, ["type", "when", ...Object.keys(checks)]);
  optional(expression)(fields.when, place);
  checkFields(fields, checks, place);
}

function validateStyle(style: unknown, place: Place): void {
  const fields = checkObject(style, ["brightness", "dashed", "fill", "fillOpacity", "stroke"]);
  const { brightness, dashed, fill, fillOpacity, stroke } = fields;
  for (const flag of [fill, dashed, stroke]) checkBoolean(flag);
  // Compared without conversion, so true and "1" are refused.
  if (![undefined, 0, 1].includes(brightness as number)) refuse("invalid brightness");
  optional(expression)(fillOpacity, place);
  // Only a literal can be held to the range from 0 to 1 here; the value of a computed opacity
  // isn't known until it is evaluated.
  if (typeof fillOpacity === "number" && (fillOpacity < 0 || fillOpacity > 1)) {
    refuse("invalid fill opacity");
  }
}

function getChecks(
  table: { readonly [type: string]: { readonly [field: string]: Check } },
  record: unknown,
): { readonly [field: string]: Check } | undefined {
  const type = (record as Fields | null | undefined)?.type;
  // Looks at own keys only, so a type such as "constructor" finds no checks instead of something
  // inherited.
  return typeof type === "string" && Object.hasOwn(table, type) ? table[type] : undefined;
}

function checkFields(
  fields: Fields,
  checks: { readonly [field: string]: Check },
  place: Place,
): void {
  // Goes through the table, not the record: a field that is missing reaches its check as
  // undefined, and the order in which the recipe writes its fields has no effect.
  for (const [name, check] of Object.entries(checks)) check(fields[name], place);
}
