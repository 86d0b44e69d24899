// What the labels of a text name. References stand before them as well, so they are found first.
import { idGenerator } from "../../model/records/idGenerator.ts";
import { equationGroup } from "./equationGroup.ts";
import { isPlainFrame, mathEnvironments } from "./latexEnvironments.ts";
import { figures, isBoxedFigure, isBoxedTable, isPlainFigure } from "./plainFigure.ts";

export interface LabelTarget {
  /** Whatever is "other" stays LaTeX, with its references. */
  readonly kind:
    | "drawing"
    | "equation"
    | "exercise"
    | "figure"
    | "section"
    | "table"
    | "theorem"
    | "other";
  /** Of the heading's line, the block, or the equation's tag. */
  readonly id: string;
  /** The letter of one of several pictures. */
  readonly part?: string | undefined;
  /** The rows of its environment are counted one by one. */
  readonly hasRows?: boolean;
  /** All equations that share the number of this one. */
  readonly isGroup?: boolean;
}

const tables = /^(?:(?:sideways)?table\*?|longtable)$/;
const grid = /^(?:tabular[*x]?|longtable)$/;
const signs =
  /\\(?:(?:chapter|(?:sub){0,2}section)(?![a-zA-Z])|(begin|end)\s*\{([^{}]*)\}|label(?:\[(\w+)\])?\s*\{([^{}]*)\}|(\\|substack\s*\{[^{}]*\})|(nonumber|notag)(?![a-zA-Z]))/g;

const reference = /ref\s*\{([^{}]*)\}/g;

/** A label belongs to the environment that it stands in, or to the heading before it. */
export function findLabels(
  text: string,
  isTheorem: (environment: string) => boolean,
): ReadonlyMap<string, LabelTarget> {
  const references = new Set(Array.from(text.matchAll(reference), ([, label]) => label));
  const labels = new Map<string, LabelTarget>();
  const open: (LabelTarget | undefined)[] = [];
  /** Whether each open frame is a figure or a table of its own, too. */
  const boxed: boolean[] = [];
  const filled = new Set<LabelTarget | undefined>();
  let table: LabelTarget | undefined;
  let heading: LabelTarget | undefined;
  /** Its label finds the number by the next equation, which may have one itself. */
  let group: LabelTarget | undefined;
  /** The open row when it has no number. */
  let uncounted: LabelTarget | undefined;
  for (const found of text.matchAll(signs)) {
    const { 0: sign, 1: side, 2: environment = "", 3: part, 4: label, 5: rowEnd, index } = found;
    const target = open.length > 0 ? open.at(-1) : heading;
    if (label !== undefined) {
      const name = label.trim();
      // Of several with one name LaTeX knows only one, and no id may stand twice in a document.
      if (labels.has(name)) continue;
      if (target) labels.set(name, part ? { ...target, part } : target);
      else if (references.has(label)) labels.set(name, { kind: "other", id: "" });
    } else if (found[6]) uncounted = target;
    else if (rowEnd) {
      if (rowEnd !== "\\" || !target?.hasRows) continue;
      // The label of a row without a number is that of the next one
      if (target !== uncounted) open[open.length - 1] = { ...target, id: idGenerator.nextTagId() };
      uncounted = undefined;
    } else if (!side) heading = { kind: "section", id: idGenerator.nextId() };
    else if (side === "end") {
      if (isPlainFrame(environment) && !boxed.pop()) continue;
      if (open.pop() === table) table = undefined;
    } else {
      // An alignment inside a figure is part of it
      const isPart = open.at(-1) !== undefined && isPlainFrame(environment);
      const kind = isPart ? undefined : findFloat(text, index + sign.length, environment);
      let opened: LabelTarget | undefined = kind
        ? { kind, id: idGenerator.nextId() }
        : toTarget(environment, isTheorem);
      if (environment === equationGroup) group = opened;
      else if (group && opened?.kind === "equation") {
        opened = { ...opened, id: group.id };
        group = undefined;
      }
      if (isPlainFrame(environment)) {
        boxed.push(kind !== undefined);
        if (!kind) continue;
      }
      if (opened?.kind === "table") table = opened;
      if (grid.test(environment)) filled.add(table);
      open.push(opened);
    }
  }
  // A picture or a list can stand in the place of the table
  for (const [name, target] of labels) {
    if (target.kind !== "table" || filled.has(target)) continue;
    if (references.has(name)) labels.set(name, { kind: "other", id: "" });
    else labels.delete(name);
  }
  return labels;
}

/** Inside a box, captions stand in an environment that only aligns. Without one nothing is numbered. */
function findFloat(text: string, start: number, environment: string) {
  const isAlign = /^(?:center|flush)/.test(environment);
  if (isAlign && isBoxedTable(text, start)) return "table";
  const isFigure = isAlign ? isBoxedFigure(text, start) : figures.test(environment);
  return isFigure && isPlainFigure(text, start, environment) ? "figure" : undefined;
}

function toTarget(
  environment: string,
  isTheorem: (environment: string) => boolean,
): LabelTarget | undefined {
  const family = mathEnvironments.get(environment.replace("*", ""))?.family;
  const isGroup = environment === equationGroup;
  if (family || isGroup)
    return {
      kind: "equation",
      id: idGenerator.nextTagId(),
      hasRows: family === "alignment",
      isGroup,
    };
  if (tables.test(environment)) return { kind: "table", id: idGenerator.nextId() };
  return isTheorem(environment) ? { kind: "theorem", id: idGenerator.nextId() } : undefined;
}
