// What a text says that the items of its numbered lists have before them: in the options of a list,
// or for all lists of a level.
import { listBullets } from "../../model/styles/listBullets.ts";

/** LaTeX by the names of its commands for it: "labelenumi", "theenumi" and those of deeper levels. */
export type ListLabels = ReadonlyMap<string, string>;

/** A numbered list that is being read. */
export interface NumberedList {
  readonly outer: NumberedList | undefined;
  /** In the brackets behind its beginning. */
  readonly options: string;
  /** What its first number is, from 0. */
  readonly start: number;
  /** The number of its current item. */
  count: number;
}

const levels = ["enumi", "enumii", "enumiii", "enumiv"];
/** As LaTeX has them. */
const standards: ListLabels = new Map([
  ["theenumi", "\\arabic{enumi}"],
  ["theenumii", "\\alph{enumii}"],
  ["theenumiii", "\\roman{enumiii}"],
  ["theenumiv", "\\Alph{enumiv}"],
]);
const kinds: Readonly<Record<string, string>> = {
  ...{ arabic: "1", alph: "a", Alph: "A", roman: "i", Roman: "I" },
};

const group = /\{(?:[^{}]|\{(?:[^{}]|\{[^{}]{0,200}\}){0,200}\}){0,500}\}/.source;
const definition = new RegExp(
  `\\\\(?:(?:renewcommand\\*?\\s*\\{?|def)\\s*\\\\((?:label|the)enum(?:i{1,3}|iv))\\s*\\}?|setlist\\s*\\[\\s*enumerate\\s*(?:,\\s*([1-4])\\s*)?\\])\\s*(${group})`,
  "g",
);
const givenLabel = new RegExp(`(?:^|,)\\s*label\\s*=((?:[^,{}]|${group}){0,500})`);
/** One sign outside of braces says how to count, as in "(i)" and "H1." */
const shortLabel =
  /^((?:[^aAiI1{},=\\]|\\[a-zA-Z]+(?![a-zA-Z])|\{[^{}]*\})*)([aAiI1])((?:[^\p{L}\p{N}{},=\\]|\{[^{}]*\})*)(?:,|$)/u;
const printedLabel = /\\(theenum(?:i{1,3}|iv))(?![a-zA-Z])/g;
const counter = /\\(arabic|[aA]lph|[rR]oman)\s*(?:\*|\{\s*(enum(?:i{1,3}|iv))\s*\})/g;

/**
 * @param last the list before it, with which it may go on
 * @param counted how many items its counter says that it has already
 */
export function startList(
  outer: NumberedList | undefined,
  options: string,
  last: NumberedList | undefined,
  counted = 0,
): NumberedList {
  const given = /(?:^|,)\s*start\s*=\s*(\d{1,4})/.exec(options)?.[1];
  const goesOn = /(?:^|,)\s*resume\s*(?:,|$)/.test(options);
  const start = given ? Math.max(0, Number(given) - 1) : goesOn ? (last?.count ?? 0) : counted;
  return { outer, options, start, count: start };
}

/** Those that hold behind the definitions in the text. */
export function findListLabels(text: string, known = standards): ListLabels {
  const found = Array.from(text.matchAll(definition), ([, name, level, given = ""]) => {
    const meaning = given.slice(1, -1);
    if (name) return [[name, meaning] as const];
    const label = readOptions(meaning);
    const names = level ? [levels[Number(level) - 1]] : levels;
    return label === undefined ? [] : names.map((one) => [`label${one}`, label] as const);
  }).flat();
  return found.length > 0 ? new Map([...known, ...found]) : known;
}

/** What stands before the current item, as LaTeX; nothing where the text leaves it as it is. */
export function writeMark(list: NumberedList, labels: ListLabels): string | undefined {
  const lists = [list];
  for (let { outer } = list; outer; { outer } = outer) lists.unshift(outer);
  const level = lists.length - 1;
  const own = levels[level] ?? "";
  const standard = level === 1 ? `(\\the${own})` : `\\the${own}.`;
  const label =
    readOptions(list.options) ??
    labels.get(`label${own}`) ??
    (labels.get(`the${own}`) === standards.get(`the${own}`) ? undefined : standard);
  return label
    ?.replace(printedLabel, (_, name: string) => labels.get(name) ?? "")
    .replace(counter, (_, format: string, name?: string) => {
      const { count } = (name && lists[levels.indexOf(name)]) || list;
      return listBullets.getBuletText([kinds[format] ?? ""], 0, [count - 1]);
    });
}

function readOptions(options: string): string | undefined {
  const given = givenLabel.exec(options)?.[1]?.trim();
  if (given !== undefined) return given;
  const [, before = "", kind, behind = ""] = shortLabel.exec(options.trim()) ?? [];
  const format = Object.keys(kinds).find((name) => kinds[name] === kind);
  return format && `${before}\\${format}*${behind}`;
}
