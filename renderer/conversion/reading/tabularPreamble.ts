// The columns of a table, which stand in braces behind its name.
import { toPoints } from "./latexLengths.ts";
import { readShare } from "./pageTable.ts";

export type Align = "left" | "center" | "right";

export interface Column {
  readonly align: Align;
  /** In centimetres. */
  readonly width?: number | undefined;
  /** Of the line. */
  readonly share?: number | undefined;
  /** Its cells are formulas without their signs. */
  readonly isFormula?: boolean;
}

export interface Preamble {
  readonly columns: readonly Column[];
  /** How many rules stand before each column, and behind the last one. */
  readonly rules: readonly number[];
}

/** Those that a text defines, by their letters, with the columns that they stand for. */
export type ColumnTypes = ReadonlyMap<string, string>;

export const columnAligns: Readonly<Record<string, Align>> = {
  c: "center",
  C: "center",
  K: "center",
  r: "right",
  R: "right",
  T: "right",
  // Numbers, set by their decimal signs
  S: "right",
};
const pointsPerCentimetre = 28.45;

/** What stands in braces, with others in it. */
const content = String.raw`(?:[^{}]|\{(?:[^{}]|\{[^{}]*\})*\}){0,500}`;
const between = new RegExp(String.raw`[@!<]\s*\{${content}\}|\[[^\]]{0,500}\]`, "g");
const repeated = new RegExp(String.raw`\*\s*(?:\{\s*(\d{1,2})\s*\}|(\d))\s*\{(${content})\}`, "g");
/** A rule, or a column with what begins each of its cells. */
const part = new RegExp(
  String.raw`\||((?:>\s*\{${content}\}\s*)*)([a-z])(?:\s*\{([^{}]*)\})?(?:\s*\{[^{}]*\})*`,
  "gi",
);
const definition = new RegExp(
  String.raw`\\newcolumntype\s*\{\s*([a-zA-Z])\s*\}\s*(?:\[\d\]\s*)?\{(${content})\}`,
  "g",
);
/** A whole formula may stand there as well. */
const formulaStart = /^[^$]*\$[^$]*$|\\\(|\\begin\s*\{math\}/;

export function findColumnTypes(text: string): ColumnTypes {
  const types = new Map<string, string>();
  // One may stand for others before it
  for (const [, letter = "", columns = ""] of text.matchAll(definition)) {
    types.set(letter, expandColumns(columns, types));
  }
  return types;
}

/** Each column as often as it is meant, without what stands between them. */
const expandColumns = (preamble: string, types: ColumnTypes): string =>
  preamble
    .replace(between, "")
    .replace(repeated, (_, count, digit, columns) => columns.repeat(Number(count ?? digit)))
    .replace(part, (found, before = "", letter = "", size = "") => {
      const columns = types.get(letter);
      return columns === undefined ? found : before + columns.replaceAll("#1", () => size);
    });

export function parsePreamble(text: string, types: ColumnTypes): Preamble {
  const columns: Column[] = [];
  const rules = [0];
  for (const [found, before = "", letter = "", size = ""] of expandColumns(text, types).matchAll(
    part,
  )) {
    if (found === "|") {
      rules[columns.length] = (rules[columns.length] ?? 0) + 1;
      continue;
    }
    const width = (toPoints(size) ?? 0) / pointsPerCentimetre;
    columns.push({
      align: findAlign(before, letter),
      width: width > 0 ? Math.round(width * 100) / 100 : undefined,
      share: readShare(size),
      isFormula: formulaStart.test(before),
    });
    rules.push(0);
  }
  return { columns, rules };
}

function findAlign(before: string, letter: string): Align {
  if (/\\centering(?![a-zA-Z])/.test(before)) return "center";
  return /\\raggedleft(?![a-zA-Z])/.test(before) ? "right" : (columnAligns[letter] ?? "left");
}
