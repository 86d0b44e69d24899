/*
 * Writes a long division as a LaTeX array, and derives from the same templates the patterns by
 * which such an array can be found again. The converter first turns every element and working line
 * into a string, the line's blanks are then added as kerns, and the layout picked by name places
 * the finished strings in its rows. The patterns are built while the module loads, so the
 * constants they use must be initialised above them.
 */
import type { EditorModel } from "../../model/records/types.ts";
import type { ConvertOptions, LatexWriter } from "../../symbols/types.ts";
import { getWorkingLines, type WrittenLine } from "./longDivisionLines.ts";
import {
  getLayoutName,
  type LayoutName,
  type LongDivisionBlock,
  layoutNames,
} from "./longDivisionNames.ts";

/** What the layouts put together, as LaTeX. */
interface Parts {
  readonly quotient: string;
  readonly divisor: string;
  readonly dividend: string;
  /** All working lines below each other. */
  readonly lines: string;
  /**
   * Read together with otherLines by the two layouts that put the quotient beside the first
   * working line. The others read lines.
   */
  readonly firstLine: string;
  readonly otherLines: string;
}

/** An `array` whose rules and signs are those of the layout. */
export function longDivisionToLatex(
  block: LongDivisionBlock,
  options: ConvertOptions,
  converter: LatexWriter,
): string {
  const write = (editor: EditorModel | undefined) => converter.toLatexFromEditor(editor, options);
  const { divident, divisor, quotient } = block.elements;
  const lines = getWorkingLines(block).map((line) => writeLine(line, write(line.digits)));
  // A block without working lines still gets an empty rule as firstLine, so that the cell beside
  // the quotient is not blank.
  return writeArray(getLayoutName(block), {
    quotient: write(quotient),
    divisor: write(divisor),
    dividend: write(divident),
    lines: stack(lines),
    firstLine: lines[0] ?? "\\underline{}",
    otherLines: stack(lines.slice(1)),
  });
}

function writeArray(layout: LayoutName, parts: Parts): string {
  const { columns, rows } = layouts[layout];
  return [`\\begin{array}{${columns}}`, ...rows(parts), "\\end{array}"].join("\n");
}

function writeLine({ innerSpace, isUnderlined, outerSpace }: WrittenLine, digits: string): string {
  const content = innerSpace ? `${kern(innerSpace)} ${digits}` : digits;
  if (!isUnderlined) return content;
  return `${outerSpace ? kern(outerSpace) : ""}\\underline{${content}}`;
}

const kern = (em: number): string => `\\kern+${em}em`;

/**
 * The option [t] aligns the inner array by its first line, which keeps that line level with the
 * cell next to it.
 */
const stack = (lines: readonly string[]): string =>
  `\\begin{array}[t]{l}\n${lines.join("\\\\\n")}\n\\end{array}`;

interface Layout {
  readonly columns: string;
  readonly rows: (parts: Parts) => readonly string[];
}

const layouts: Readonly<Record<LayoutName, Layout>> = {
  "left-top": {
    columns: "ll",
    rows: ({ dividend, divisor, lines, quotient }) => [
      `&${quotient}\\\\`,
      "\\cline{2-2}",
      `${divisor} )\\kern-0.7em&${dividend}\\\\`,
      `&\\kern-0.4em${lines}`,
    ],
  },
  "stacked-right-right": {
    columns: "l|l",
    rows: ({ dividend, divisor, lines, quotient }) => [
      `${dividend}&${divisor}\\\\`,
      "\\cline{2-2}",
      `\\kern-0.4em ${lines} \\kern-0.4em&${quotient}`,
    ],
  },
  "medium-stacked-right-right": stackedLayout((firstLine) => firstLine),
  // The bar between the columns ends with the divisor.
  "short-stacked-right-right": stackedLayout((firstLine) => `\\multicolumn{1}{l}{${firstLine}}`),
  "right-top": {
    columns: "ll",
    // The columns have no bar of their own here. The divisor's cell brings one with {|l}, so it is
    // as high as that single row.
    rows: ({ dividend, divisor, lines, quotient }) => [
      `\\multicolumn{2}{l}{${quotient}}\\\\`,
      "\\hline",
      `${dividend}&\\multicolumn{1}{|l}{${divisor}}\\\\`,
      "\\cline{2-2}",
      `\\kern-0.4em ${lines} \\kern-0.4em`,
    ],
  },
  "left-slash-right": sideLayout("/", "\\backslash"),
  "left-bracket-right": sideLayout(")", "("),
  "right-right": {
    columns: "ll",
    rows: ({ dividend, divisor, lines, quotient }) => [
      `${dividend} : ${divisor} = ${quotient}\\\\`,
      `\\kern-0.4em ${lines}`,
    ],
  },
  "stacked-left-left": {
    columns: "r|l",
    rows: ({ dividend, divisor, lines, quotient }) => [
      `${divisor}&${dividend}\\\\`,
      "\\cline{1-1}",
      `${quotient}&\\kern-0.4em ${lines}`,
    ],
  },
};

/**
 * The later lines span both columns in a cell of type l, which has no bar, so the bar of l|l ends
 * above them.
 */
function stackedLayout(wrapFirstLine: (line: string) => string): Layout {
  return {
    columns: "l|l",
    rows: ({ dividend, divisor, firstLine, otherLines, quotient }) => [
      `${dividend}&${divisor}\\\\`,
      "\\cline{2-2}",
      `${wrapFirstLine(firstLine)}&${quotient}\\\\`,
      `\\multicolumn{2}{l}{\\kern-0.4em${otherLines}}`,
    ],
  };
}

function sideLayout(left: string, right: string): Layout {
  return {
    columns: "ll",
    rows: ({ dividend, divisor, lines, quotient }) => [
      `${divisor} \\thinspace ${left} \\kern-0.7em&${dividend} \\thinspace ${right} \\thinspace ${quotient}\\\\`,
      `&\\kern-0.4em ${lines}`,
    ],
  };
}

/** What is written of each layout, in turns with the names of its parts, to find it again. */
export const longDivisionPatterns = layoutNames.map((layout) => {
  // The dividend is marked as <divident>, the key of its element in the block.
  const place = (name: string) => `<${name}>`;
  const text = writeArray(layout, {
    quotient: place("quotient"),
    divisor: place("divisor"),
    dividend: place("divident"),
    lines: stack([place("lines")]),
    firstLine: place("firstLine"),
    otherLines: stack([place("lines")]),
  });
  // The group in the expression makes split keep the names: fixed text has even indexes and names
  // have odd ones. For "right-right" the pieces begin with the array's opening, "divident", " : "
  // and "divisor".
  return { layout, pieces: text.split(/<(\w+)>/) };
});
