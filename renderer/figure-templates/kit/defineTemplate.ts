import type {
  DrawingTemplate,
  LabelMode,
  NamedValues,
  TemplateLabel,
  TemplateNode,
  TemplateParameter,
} from "../../figures/types.ts";

/** A figure 320 wide and 220 high; its values and nodes may hold formulas. */
export const defineTemplate = (
  key: string,
  name: string,
  field: string,
  description: string,
  parameters: readonly TemplateParameter[],
  labels: readonly TemplateLabel[],
  values: NamedValues,
  nodes: readonly TemplateNode[],
  keywords = "",
): DrawingTemplate => ({
  schemaVersion: 1,
  version: 1,
  key,
  name,
  field,
  description,
  keywords: `${name} ${keywords}`,
  viewport: { width: 320, height: 220 },
  parameters,
  labels,
  values,
  nodes,
});

/** For figures that need another size. */
export const defineSizedTemplate = (
  width: number,
  height: number,
  ...definition: Parameters<typeof defineTemplate>
): DrawingTemplate => ({ ...defineTemplate(...definition), viewport: { width, height } });

/** A step of 1 makes it a whole number. */
export const numberParameter = (
  key: string,
  label: string,
  min: number,
  max: number,
  value: number,
  step?: number,
): TemplateParameter => ({ key, label, min, max, value, ...(step && { step }) });

/** For choices that aren't numbered from 0. */
export const withChoices = (
  parameter: TemplateParameter,
  ...choices: readonly (readonly [value: number, label: string])[]
): TemplateParameter => ({
  ...parameter,
  choices: choices.map(([value, label]) => ({ value, label })),
});

/** Its value is the index of the choice. */
export const choiceParameter = (
  key: string,
  label: string,
  choices: readonly string[],
  value = 0,
): TemplateParameter => ({
  key,
  label,
  min: 0,
  max: choices.length - 1,
  value,
  step: 1,
  choices: choices.map((choice, index) => ({ value: index, label: choice })),
});

export const labelDefinition = (
  key: string,
  value: string,
  name = key,
  mode: LabelMode = "math",
): TemplateLabel => ({ key, value, name, mode });

export const textLabelDefinition = (key: string, value: string, name = value): TemplateLabel =>
  labelDefinition(key, value, name, "text");

/** Labels that only some choices draw are offered only with those. */
export const labelsShownForKinds = (
  labels: readonly TemplateLabel[],
  kinds: { readonly [label: string]: readonly number[] },
  parameter = "kind",
): readonly TemplateLabel[] =>
  labels.map((label) => {
    const oneOf = kinds[label.key];
    return oneOf ? { ...label, showWhen: { parameter, oneOf } } : label;
  });

/** Parameters or labels that only some choices of a parameter need are offered only with those. */
export const shownFor = <Item extends TemplateParameter | TemplateLabel>(
  parameter: string,
  oneOf: readonly number[],
  ...items: readonly Item[]
): readonly Item[] => items.map((item) => ({ ...item, showWhen: { parameter, oneOf } }));
