/*
 * Turns unknown data into a drawing recipe that can be relied on to keep its rules, or throws. The
 * checks run in the order in which names come into being: parameters, then labels, then named
 * values, then nodes, each step filling the sets that the next ones look names up in. Values and
 * nodes also draw on one shared budget. Only a recipe that passes is copied through JSON and
 * frozen, so the caller's object stays as it was.
 */
import type { DrawingTemplate } from "../types.ts";
import {
  checkArray,
  checkName,
  checkNumber,
  checkObject,
  checkString,
  type Fields,
  refuse,
} from "./templateChecks.ts";
import {
  type TemplateContent,
  type VisibleNames,
  validateNamedValues,
  validateTemplateNodes,
} from "./validateTemplateNodes.ts";

/** Given by the evaluator; recipes read them and never declare them. */
const reservedNames = ["scale", "fontSize", "textFontSize", "textScale", "captionScale"];

/** Together with the limits of every list this bounds what evaluating a recipe costs. */
const contentBudget = 4000;
/**
 * Compared with the length of the JSON text, so it counts UTF-16 code units: 131072 of them still
 * pass.
 */
const maxLength = 128 * 1024;

/**
 * `satisfies` catches a misspelled field but not a forgotten one: a field added to DrawingTemplate
 * and not here is refused as unknown.
 */
const fields = [
  "schemaVersion",
  "key",
  "version",
  "name",
  "field",
  "keywords",
  "description",
  "viewport",
  "parameters",
  "labels",
  "values",
  "nodes",
] as const satisfies readonly (keyof DrawingTemplate)[];

/** A deeply frozen copy of a recipe that keeps every rule; throws on the first one broken. */
export function validateDrawingTemplate(value: unknown): DrawingTemplate {
  const recipe = checkObject(value, fields);
  validateHead(recipe);
  const parameters = new Set<string>();
  for (const parameter of checkArray(recipe.parameters, 0, 32)) {
    validateParameter(parameter, parameters);
  }
  const labelKeys = new Set<string>();
  for (const label of checkArray(recipe.labels, 0, 64)) {
    validateLabel(label, labelKeys, parameters);
  }
  // validateNamedValues adds the recipe's own values to this set, so it must run before the nodes
  // are checked.
  const names = new Set([...reservedNames, ...parameters]);
  const content: TemplateContent = { labelKeys, budget: contentBudget };
  validateNamedValues(recipe.values, names, content);
  validateTemplateNodes(recipe.nodes, names, content);
  // The round trip detaches the result from the input at every level and drops fields that are
  // undefined. It comes after the checks, which have limited depth and lists by then.
  const json = JSON.stringify(recipe);
  if (json.length > maxLength) refuse("recipe exceeds 128 KiB");
  return freezeDeeply(JSON.parse(json) as DrawingTemplate);
}

function validateHead(recipe: Fields<keyof DrawingTemplate>): void {
  if (recipe.schemaVersion !== 1) refuse("unsupported schema version");
  checkName(recipe.key);
  const version = checkNumber(recipe.version);
  if (!Number.isInteger(version) || version < 1) refuse("invalid version");
  // All four texts are checked, though only two are used below. The arrow function matters: passed
  // directly, checkString would get map's index as its maximum length.
  const [name, field] = [recipe.name, recipe.field, recipe.keywords, recipe.description].map(
    (text) => checkString(text),
  );
  if (!name?.trim() || !field?.trim()) refuse("name and field are required");
  const { height, width } = checkObject(recipe.viewport, ["width", "height"]);
  for (const side of [width, height]) {
    const length = checkNumber(side);
    if (length <= 0 || length > 10000) refuse("invalid viewport");
  }
}

function validateParameter(value: unknown, earlier: Set<string>): void {
  const parameter = checkObject(value, [
    "key",
    "label",
    "min",
    "max",
    "value",
    "step",
    "choices",
    "group",
    "showWhen",
  ]);
  const key = checkName(parameter.key);
  // Parameters and reserved names end up in one set of visible names, where a clash would go
  // unnoticed.
  if (earlier.has(key) || reservedNames.includes(key)) refuse("duplicate or reserved parameter");
  checkString(parameter.label);
  const [min, max, initial] = [parameter.min, parameter.max, parameter.value].map(checkNumber) as [
    number,
    number,
    number,
  ];
  if (min > max || initial < min || initial > max) refuse("invalid parameter bounds");
  const { choices, group, step } = parameter;
  if (step !== undefined && checkNumber(step) <= 0) refuse("invalid parameter step");
  // Only a step of exactly 1 demands whole numbers: 52.5 fails with step 1 but passes with step
  // 0.5 or none.
  const isWhole = (number: number) => step !== 1 || Number.isInteger(number);
  if (![min, max, initial].every(isWhole)) {
    refuse("integer parameter requires integer bounds/default");
  }
  if (group !== undefined) checkString(group, 80);
  // Added before its rule is checked, so a parameter may depend on itself or on earlier ones, not
  // on later ones.
  earlier.add(key);
  validateShowWhen(parameter.showWhen, earlier);
  if (choices === undefined) return;

  const chosen = new Set<number>();
  for (const entry of checkArray(choices, 2, 32)) {
    const choice = checkObject(entry, ["value", "label"]);
    const number = checkNumber(choice.value);
    // Choices obey the same bounds and whole-number rule as the default, and no number may be
    // offered twice.
    if (number < min || number > max || chosen.has(number) || !isWhole(number)) {
      refuse("invalid choice");
    }
    checkString(choice.label, 80);
    chosen.add(number);
  }
  if (!chosen.has(initial)) refuse("default must be a declared choice");
}

/**
 * Labels have a key set of their own, so a label may share its key with a parameter. Its rule may
 * name any parameter, since all are known by now.
 */
function validateLabel(value: unknown, earlier: Set<string>, parameters: VisibleNames): void {
  const label = checkObject(value, ["key", "name", "value", "mode", "showWhen"]);
  const key = checkName(label.key);
  if (earlier.has(key)) refuse("duplicate label");
  earlier.add(key);
  checkString(label.name);
  checkString(label.value, 48);
  const { mode } = label;
  if (mode !== undefined && mode !== "text" && mode !== "math") refuse("invalid label mode");
  validateShowWhen(label.showWhen, parameters);
}

function validateShowWhen(value: unknown, parameters: VisibleNames): void {
  if (value === undefined) return;
  const rule = checkObject(value, ["parameter", "equals", "atLeast", "oneOf"]);
  if (!parameters.has(checkString(rule.parameter))) refuse("unknown control parameter");
  const { atLeast, equals, oneOf } = rule;
  if (equals === undefined && atLeast === undefined && oneOf === undefined) {
    refuse("control condition requires a comparison");
  }
  if (equals !== undefined) checkNumber(equals);
  if (atLeast !== undefined) checkNumber(atLeast);
  if (oneOf !== undefined) checkArray(oneOf, 1, 32).forEach(checkNumber);
}

/**
 * Children are frozen before their parent. The recursion has no guard against cycles and needs
 * none for a tree that comes from JSON.parse.
 */
function freezeDeeply<Value>(value: Value): Value {
  if (typeof value !== "object" || value === null) return value;
  Object.values(value).forEach(freezeDeeply);
  return Object.freeze(value);
}
