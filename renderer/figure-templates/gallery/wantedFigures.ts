import type { TemplateHead } from "../../figures/templates/drawingTemplateRegistry.ts";

export interface WantedFigure {
  readonly template: TemplateHead;
  readonly parameters: { readonly [key: string]: number };
  readonly scale: number;
}

/**
 * "free-body" is the figure as it begins and with each of its kinds, "free-body:count=4,body=1" one
 * state of it, "free-body@0.5" half as large; figures are parted by spaces. Nothing stands for all
 * templates, as they begin.
 */
export function getWantedFigures(
  wanted: string,
  templates: readonly TemplateHead[],
): readonly WantedFigure[] {
  const names = wanted.split(/\s+/).filter(Boolean);
  if (names.length === 0) {
    return templates.map((template) => ({ template, parameters: {}, scale: 1 }));
  }
  return names.flatMap((name) => {
    const [, key, size = "1", state] = /^([\w-]+)(?:@([\d.]+))?(?::(.+))?$/.exec(name) ?? [];
    const template = templates.find((candidate) => candidate.key === key);
    if (!template) throw new Error(`No such figure: ${name}`);
    const scale = Number(size);
    const states = state === undefined ? getKinds(template) : [readState(state)];
    return states.map((parameters) => ({ template, parameters, scale }));
  });
}

const readState = (state: string) =>
  Object.fromEntries(
    state.split(",").map((setting) => {
      const [key, value] = setting.split("=");
      return [key, Number(value)];
    }),
  );

/** Its kind is a parameter of that name, else the first with choices. */
function getKinds({ parameters }: TemplateHead): readonly WantedFigure["parameters"][] {
  const kind =
    parameters.find(({ key }) => key === "kind") ?? parameters.find(({ choices }) => choices);
  return kind?.choices?.map(({ value }) => ({ [kind.key]: value })) ?? [{}];
}
