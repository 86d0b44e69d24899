/*
 * Writes a long division as MathML tables, one arrangement for each layout name. The generator
 * turns the elements and the digits of each working line into nodes, writeLine adds room and
 * rules, and the chosen layout function nests the results in table cells. The rules of a layout
 * are made from column lines, row lines, enclosures, or accents over and under the quotient,
 * because a table cell has no border of its own here.
 */
import type { EditorModel } from "../../model/records/types.ts";
import type { MathmlGenerator, MathmlNode, MathmlTable } from "../../symbols/types.ts";
import { getWorkingLines, type WrittenLine } from "./longDivisionLines.ts";
import { getLayoutName, type LayoutName, type LongDivisionBlock } from "./longDivisionNames.ts";

type Attributes = Omit<MathmlTable, "type" | "rows">;

/** What the layouts put together. */
interface Parts {
  readonly quotient: MathmlNode;
  readonly divisor: MathmlNode;
  readonly dividend: MathmlNode;
  /** All working lines below each other. */
  readonly lines: MathmlNode;
  /**
   * Only the "medium" and "short" layouts read this and otherLines, to keep the first line beside
   * the quotient.
   */
  readonly firstLine: MathmlNode;
  readonly otherLines: MathmlNode;
}

export function longDivisionToMathml(
  block: LongDivisionBlock,
  generator: MathmlGenerator,
): MathmlNode {
  const write = (editor: EditorModel | undefined) => generator.generateEditor(editor);
  const { divident, divisor, quotient } = block.elements;
  const lines = getWorkingLines(block).map((line) => writeLine(line, write(line.digits)));
  return layouts[getLayoutName(block)]({
    quotient: write(quotient),
    divisor: write(divisor),
    dividend: write(divident),
    lines: stack(lines),
    firstLine: lines[0] ?? underline(empty),
    otherLines: stack(lines.slice(1)),
  });
}

/**
 * The order of wrapping matters: inner room lies over the rule, outer room in front of it. One
 * blank shared with the number above gives an mspace of 0.26em followed by the underlined digits.
 */
function writeLine(line: WrittenLine, digits: MathmlNode): MathmlNode {
  const content = withSpace(line.innerSpace, digits);
  return line.isUnderlined ? withSpace(line.outerSpace, underline(content)) : content;
}

/**
 * Fills a cell that has to exist so that the next one lands in the second column.
 */
const empty: MathmlNode = { type: "empty" };
const row = (...elements: MathmlNode[]): MathmlNode => ({ type: "mrow", elements });
const text = (value: string): MathmlNode => ({ type: "mtext", value });
const sign = (value: string): MathmlNode => ({ type: "mo", value });

/**
 * Room of 0 adds no mspace and no mrow, so an unindented line stays the bare node.
 */
const withSpace = (em: number, content: MathmlNode): MathmlNode =>
  em ? row({ type: "mspace", width: `${em}em` }, content) : content;

const underline = (base: MathmlNode): MathmlNode => ({
  type: "munder",
  base,
  underscript: sign("_"),
  accentunder: true,
});
/**
 * Over the quotient this serves as the rule between it and the divisor above.
 */
const overline = (base: MathmlNode): MathmlNode => ({
  type: "mover",
  base,
  overscript: sign("¯"),
  accent: true,
});
const enclose = (notation: string, element: MathmlNode): MathmlNode => ({
  type: "menclose",
  notation,
  element,
});

/**
 * Each inner list is one row, and each node in it one cell. The attributes are spread into the
 * table node beside its type and rows.
 */
function table(attributes: Attributes, ...rows: readonly MathmlNode[][]): MathmlNode {
  const written = rows.map((cells) => ({ cells: cells.map((element) => ({ element })) }));
  return { type: "mtable", ...attributes, rows: written };
}

/**
 * Gaps and frame are zero so that digits line up by their mspace alone. Without lines the result
 * is a table without rows.
 */
const stack = (lines: readonly MathmlNode[]): MathmlNode =>
  table(
    { columnalign: "left", columnspacing: "0em", framespacing: "0em 0em" },
    ...lines.map((line) => [line]),
  );

const grid: Attributes = { rowalign: "top", columnalign: "left left" };
const closeGrid: Attributes = { ...grid, columnspacing: "0em" };
/**
 * The first value draws the line between columns one and two, along the full height of the table
 * that has it.
 */
const barBetween = { columnlines: "solid none" };

/**
 * How far the bar reaches follows from the nesting. In "stacked-right-right" all lines are in the
 * barred table. In "medium-stacked-right-right" an inner table holds just the first line, so the
 * bar ends there, and in "short-stacked-right-right" the bar is an enclosure of the divisor alone.
 */
const layouts: Readonly<Record<LayoutName, (parts: Parts) => MathmlNode>> = {
  "left-top": ({ dividend, divisor, lines, quotient }) =>
    table(
      { ...grid, columnspacing: "0em 0em" },
      [empty, underline(quotient)],
      [row(divisor, text(")")), dividend],
      [empty, lines],
    ),
  "stacked-right-right": ({ dividend, divisor, lines, quotient }) =>
    table({ ...grid, ...barBetween }, [dividend, divisor], [lines, overline(quotient)]),
  "medium-stacked-right-right": ({ dividend, divisor, firstLine, otherLines, quotient }) =>
    table(
      grid,
      [table({ ...grid, ...barBetween }, [dividend, divisor], [firstLine, overline(quotient)])],
      [otherLines],
    ),
  "short-stacked-right-right": ({ dividend, divisor, firstLine, otherLines, quotient }) =>
    table(
      grid,
      [table(grid, [dividend, enclose("left", divisor)], [firstLine, overline(quotient)])],
      [otherLines],
    ),
  "right-top": ({ dividend, divisor, lines, quotient }) =>
    table(
      grid,
      [
        table(
          { ...grid, rowlines: "solid none", framespacing: "0em 0em" },
          [quotient],
          [dividend, enclose("left bottom", divisor)],
        ),
      ],
      [lines],
    ),
  "left-slash-right": sideLayout("/", "\\"),
  "left-bracket-right": sideLayout(")", "("),
  "right-right": ({ dividend, divisor, lines, quotient }) =>
    table(closeGrid, [row(dividend, sign(":"), divisor, sign("="), quotient)], [lines]),
  "stacked-left-left": ({ dividend, divisor, lines, quotient }) =>
    table({ ...closeGrid, ...barBetween }, [divisor, dividend], [overline(quotient), lines]),
};

/**
 * The signs are plain characters here, unlike in the LaTeX writer, which needs \backslash for the
 * right one.
 */
function sideLayout(left: string, right: string) {
  return ({ dividend, divisor, lines, quotient }: Parts): MathmlNode =>
    table(
      closeGrid,
      [row(divisor, text(left)), row(dividend, text(right), quotient)],
      [empty, lines],
    );
}
