// Numbers that a text counts by itself, such as those of its exercises. Each stands in the text as the
// number that it has there.
import { romanNumerals } from "../../../model/styles/romanNumerals.ts";
import type { NamedMacro } from "../latexMacros.ts";
import { splitReferences } from "./classMacros.ts";
import { commands, toMacros } from "./macroEntries.ts";

const declaration = /\\newcounter\s*\{([^{}]*)\}(?:\s*\[([^\]]*)\])?/g;
const levels = ["chapter", "section", "subsection"];
const beginning = /\\setcounter\s*\{([^{}]*)\}\s*\{(\d+)\}/g;
const symbols = ["*", "†", "‡", "§", "¶"];
const letters = "abcdefghijklmnopqrstuvwxyz";

/** A text may say any number. */
const toRoman = (value: number): string =>
  value < 10_000 ? romanNumerals.toRomanLower(value) : String(value);

const formats: Readonly<Record<string, (value: number) => string>> = {
  Alph: (value) => letters.charAt(value - 1).toUpperCase(),
  Roman: (value) => toRoman(value).toUpperCase(),
  alph: (value) => letters.charAt(value - 1),
  arabic: String,
  fnsymbol: (value) => symbols[value - 1] ?? "*",
  roman: toRoman,
  value: String,
};

/**
 * @param text without comments
 * @param labels takes in what the label of each such number says, and knows those of an earlier reading
 * @param expand puts in what the text's own commands stand for
 */
export function findCounters(
  text: string,
  labels: Map<string, string>,
  expand: (text: string) => string,
): readonly NamedMacro[] {
  /** Those that begin anew with another one, or with nothing. */
  const parents = new Map(
    Array.from(text.matchAll(declaration), ([, name = "", parent]) => [name, parent]),
  );
  if (parents.size === 0) return [];
  const known = new Map(labels);
  const hasChapters = /\\chapter(?![a-zA-Z])/.test(text);
  // Definitions before the document only name them, and one may set their beginning
  const preamble = text.slice(0, Math.max(text.indexOf("\\begin{document}"), 0));
  const values = new Map(
    Array.from(preamble.matchAll(beginning), ([, name = "", value]) => [name, Number(value)]),
  );
  /** What a label says that stands here. */
  let current: string | undefined;

  const get = (name: string): number => values.get(name) ?? 0;
  /** Prints nothing. */
  const set = (name: string, value: number): string => {
    values.set(name, value);
    const below = levels.indexOf(name) + 1;
    const inner = below > 0 ? levels.slice(below, below + 1) : [];
    for (const [counter, parent] of parents) if (parent === name) inner.push(counter);
    for (const counter of inner) if (get(counter) > 0) set(counter, 0);
    return "";
  };
  /** As LaTeX does it where the text says nothing else. */
  const write = (name: string): string => {
    const level = levels.indexOf(name);
    const parent = level > 1 || (level > 0 && hasChapters) ? levels[level - 1] : undefined;
    return `${parent ? `${write(parent)}.` : ""}${get(name)}`;
  };
  const counters = [...parents.keys(), ...levels];
  const ofCounter =
    (change: (counter: string, amount: string) => string) =>
    (name = "", amount = ""): string | undefined =>
      counters.includes(name.trim()) ? change(name.trim(), amount) : undefined;
  const step = (counter: string): string => set(counter, get(counter) + 1);
  const readAmount = (amount: string): number => Number.parseInt(expand(amount), 10) || 0;
  const refer = (label = ""): string | undefined => known.get(label.trim());
  /** These number something else, which a label behind them means. */
  const begin = (): undefined => {
    current = undefined;
  };
  return toMacros({
    ...Object.fromEntries(counters.map((counter) => [`the${counter}`, ["", () => write(counter)]])),
    ...Object.fromEntries(
      Object.entries(formats).map(([name, format]) => [
        name,
        ["m", ofCounter((counter) => format(get(counter)))],
      ]),
    ),
    stepcounter: ["m", ofCounter(step)],
    refstepcounter: [
      "m",
      ofCounter((counter) => {
        step(counter);
        current = expand(`\\the${counter}`);
        return "";
      }),
    ],
    setcounter: ["mm", ofCounter((counter, amount) => set(counter, readAmount(amount)))],
    addtocounter: [
      "mm",
      ofCounter((counter, amount) => set(counter, get(counter) + readAmount(amount))),
    ],
    // Of any environment
    ...commands("begin{} item caption part subsubsection", ["", begin]),
    ...Object.fromEntries(
      levels.map((level) => [
        level,
        [
          "s",
          (star: string) => {
            if (!star) step(level);
            return begin();
          },
        ],
      ]),
    ),
    label: [
      "m",
      (label = "") => {
        if (current === undefined) return undefined;
        labels.set(label.trim(), current);
        return "";
      },
    ],
    ...commands("ref autoref", ["m", refer]),
    ...commands("cref Cref", ["sm", (_, given) => refer(given) ?? splitReferences(given)]),
  });
}
