/*
 * Runs two tests on each template of the catalogue. `read` has already turned formulas into nested
 * expressions, and `getUses` relies on that to find single names in them. The first test registers
 * the template and lists the parameters and labels that nothing in its drawing refers to. The
 * second builds sets of values with `getStates` and `getRandomCorners`, draws each at two scales
 * through `findProblem`, and reports an error or non-finite point together with the values that
 * led to it.
 */
import { describe, expect, it } from "vitest";
import { drawingTemplateRegistry } from "../figures/templates/drawingTemplateRegistry.ts";
import { interpretTemplate } from "../figures/templates/interpretTemplate.ts";
import type { DrawingTemplate, TemplateParameter } from "../figures/types.ts";
import { figureCatalogue } from "./figureTemplates.ts";

type Values = { readonly [key: string]: number };

// Every template of the catalogue, also the next one.
const { heads, read } = figureCatalogue;
// The list is built while tests are collected, so a malformed formula in one template throws here,
// before a test of this file runs.
describe.each(heads.map(({ key }) => ({ key, template: read(key) as DrawingTemplate })))(
  "$key",
  ({ template }) => {
    it("keeps the rules, and uses all its parameters and labels", () => {
      drawingTemplateRegistry.register(template);
      const { labels, names } = getUses(template);
      expect(template.parameters.map(({ key }) => key).filter((key) => !names.has(key))).toEqual(
        [],
      );
      expect(template.labels.map(({ key }) => key).filter((key) => !labels.has(key))).toEqual([]);
    });

    it("can be drawn with every choice and with all numbers at their bounds", () => {
      const { parameters } = template;
      // One parameter with 2 choices and three plain numbers give (1 + 2) * (1 + 6) = 21 states;
      // with the 60 corners that is 81, each drawn at both scales.
      const states = [...getStates(parameters), ...getRandomCorners(parameters)];
      for (const values of states) {
        for (const scale of [1, 0.3]) {
          const problem = findProblem(template, values, scale);
          expect(problem && { problem, values, scale }).toBeUndefined();
        }
      }
    });
  },
);

/** Each choice, and with each choice every number in turn at both its bounds. */
function getStates(parameters: readonly TemplateParameter[]): readonly Values[] {
  const defaults = Object.fromEntries(parameters.map(({ key, value }) => [key, value]));
  const choices = parameters.flatMap(({ choices = [], key }) =>
    choices.map(({ value }) => ({ [key]: value })),
  );
  const bounds = parameters.flatMap(({ choices, key, max, min }) =>
    choices ? [] : [{ [key]: min }, { [key]: max }],
  );
  return [{}, ...choices].flatMap((choice) =>
    [{}, ...bounds].map((bound) => ({ ...defaults, ...choice, ...bound })),
  );
}

/** All numbers at some bound together: what each can bear alone may fail with the others. */
function getRandomCorners(parameters: readonly TemplateParameter[]): readonly Values[] {
  // The fixed seed gives the same corners on every run, so a failure can be repeated. Products
  // stay below 2^53, so the remainder is exact, and as the modulus is prime the seed can't become
  // 0. The result lies strictly between 0 and 1, which keeps the index into the choices in range.
  let seed = 1;
  const random = () => {
    seed = (seed * 48271) % 2147483647;
    return seed / 2147483647;
  };
  const pick = ({ choices, max, min }: TemplateParameter): number => {
    if (choices) return choices[Math.floor(random() * choices.length)]?.value ?? min;
    return random() < 0.5 ? min : max;
  };
  return Array.from({ length: 60 }, () =>
    Object.fromEntries(parameters.map((parameter) => [parameter.key, pick(parameter)])),
  );
}

function findProblem(template: DrawingTemplate, parameters: Values, scale: number) {
  try {
    const { labels, paths, points } = interpretTemplate(template, {
      parameters,
      scale,
      fontSize: 17,
      textFontSize: 15,
      showLabels: true,
      label: (key) => template.labels.find((label) => label.key === key)?.value ?? "",
    });
    const ends = paths.flatMap(({ lines }) => lines.flatMap(({ p1, p2 }) => [p1, p2]));
    const places = [...ends, ...points, ...labels.flatMap(({ offset, p }) => [offset, p])];
    // The sum is enough to test both coordinates: NaN or an infinity in either one makes it
    // non-finite.
    return places.find(({ x, y }) => !Number.isFinite(x + y));
  } catch (error) {
    // A thrown error becomes the problem itself, so the test can show it beside the values and
    // scale.
    return error;
  }
}

/** What the values and nodes refer to: labels by their keys, all else by names in expressions. */
function getUses({ nodes, values }: DrawingTemplate) {
  const labels = new Set<unknown>();
  const names = new Set<unknown>();
  const visit = (part: unknown, field = ""): void => {
    if (Array.isArray(part)) {
      // In ["text-length", "caption"] the operand is a label's key and not the name of a value, so
      // it must not count as a used name.
      if (part[0] === "text-length") labels.add(part[1]);
      else for (const item of part) visit(item);
    } else if (typeof part === "object" && part !== null) {
      for (const [name, value] of Object.entries(part)) visit(value, name);
    } else if (field === "key") {
      labels.add(part);
    } else {
      // Numbers, operators and node types land here too; the test only asks whether parameter keys
      // are among them.
      names.add(part);
    }
  };
  visit(nodes);
  // Values are visited one by one without their names, or a value called "key" would be taken for
  // a label reference.
  for (const value of Object.values(values ?? {})) visit(value);
  return { labels, names };
}
