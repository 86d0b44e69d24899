/*
 * Turns the environments of mathematics, and grids that plain TeX writes in braces, into blocks of
 * the model. `read` looks an environment up and hands it to `readKnown`, which chooses between an
 * equation, a grid with a tag for each row, and a plain grid. Rows are gathered first, then built
 * into one block by the MathReader, and tags are moved to their final place last. The readers for
 * mathematics and text are called in turn with direct reads from the source, so the order of calls
 * has to follow the order of the LaTeX. A failure on the way throws, and `read` then keeps the
 * whole environment as raw LaTeX.
 */
import { modelFactory } from "../../model/records/modelFactory.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import type {
  Block,
  BlockStyle,
  EditorModel,
  LineModel,
  TagInfo,
} from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import type { LatexRow } from "../../symbols/types.ts";
import { createRawLatex } from "./keptLatex.ts";
import type { LatexSource } from "./LatexSource.ts";
import { type Environment, mathEnvironments } from "./latexEnvironments.ts";
import { readLongDivision } from "./longDivisionReader.ts";
import type { MathReader } from "./MathReader.ts";
import { parsePreamble } from "./tabularPreamble.ts";

type Blocks = readonly Block[];
type Lines = readonly LineModel[];

/** Reads text that stands in mathematics, and mathematics in it. */
export interface InnerTextReader {
  findReference(command: string): Block | undefined;
  /** The tag of an equation, by the label that it may have. */
  getTagId(label?: string): string;
  readArgument(style: BlockStyle): Blocks;
  /**
   * Has to stop in front of the end: `readRows` itself takes the "&" or the line break that
   * follows.
   */
  readUntil(end: RegExp): Blocks;
}

const { setTagInfo } = tagInfoVisibility;

/**
 * The brackets are taken only when they look like a length, as in "\\[2pt]". In "\\ [x]" they
 * stay, as the beginning of the next row.
 */
export const lineBreak =
  /\\\\(?:\s*\*)?(?:\s*\[\s*[-+.\d]*\s*(?:[a-z]{2}|\\[a-zA-Z]+)\s*\])?|\\(?:newline|cr)(?![a-zA-Z])/y;
/**
 * Matches the command alone. The name behind it is read and compared separately.
 */
const environmentEnd = /\\end(?![a-zA-Z])/y;
const groupEnd = /\}/y;
/**
 * What a cell stops at without taking it. The brace closes a grid of plain TeX.
 */
const cellEnd = /[&}]|\\\\|\\(?:cr|end|hline)(?![a-zA-Z])|\\(?:short)?intertext(?![a-zA-Z])/y;
const rule = /\s*\\(?:hline|toprule|midrule|bottomrule)(?![a-zA-Z])/y;
const wordsBetween = /\s*\\(?:short)?intertext(?![a-zA-Z])/y;

/**
 * Only looked at, never taken, so the reader of the cell still meets the whole command.
 */
const multiColumn = /\s*\\multicolumn\s*\{\s*(\d+)\s*\}/y;
const mostSpanned = 100;

/** Short rows are filled up, so a small text could ask for any number of cells. */
const mostCells = 10_000;

/** Reads the environments of mathematics: equations, grids, and the boxes of Z notation. */
export class MathEnvironmentReader {
  private readonly source: LatexSource;
  private readonly math: MathReader;
  private readonly text: InnerTextReader;

  /**
   * All three have to share one source, as each goes on where another has stopped.
   */
  constructor(source: LatexSource, math: MathReader, text: InnerTextReader) {
    this.source = source;
    this.math = math;
    this.text = text;
  }

  /**
   * Behind "\begin". One that can't be read stays LaTeX.
   *
   * @param isDisplayed it stands in text, on lines of its own
   */
  read(name: string, star: string, isDisplayed: boolean): Blocks {
    const { source } = this;
    const beginning = `\\begin{${name}${star}}`;
    const skip = () => source.skipEnvironment(name + star);
    // The name with its star is tried first, so a starred form may have an entry of its own;
    // otherwise it shares that of the plain name.
    const environment = mathEnvironments.get(name + star) ?? mathEnvironments.get(name);
    const readKnown = () =>
      environment && this.readKnown(name, environment, isDisplayed, star !== "");
    const read = () => (isDisplayed ? this.math.readDisplayed(true, readKnown) : readKnown());
    // There are two ways to stay LaTeX: `readOrKeep` goes back and gives a string when reading
    // fails, while an environment that isn't in the table gives undefined and is kept by the
    // second call.
    const found = source.readOrKeep(beginning, read, skip) ?? source.keep(beginning, skip);
    return typeof found === "string" ? [createRawLatex(found)] : found;
  }

  /** Behind a command of plain TeX that has a whole grid in braces. */
  readPlainGrid(grid: string, hasWords: boolean): Blocks {
    this.source.expect(/\s*\{/y);
    // Stops in front of the closing brace, with blanks before it already taken.
    const rows = this.readRows(groupEnd, false, hasWords);
    this.source.expect(groupEnd);
    return this.buildGrid(grid, rows, false);
  }

  /** Behind "\begin" and the name. Its predicates stand behind "\where". */
  readZ(begin: string): Blocks {
    const { math, source } = this;
    // Only "schema" has its name as an argument and only "gendef" as an option; for the others
    // this is false.
    const name = begin === "schema" ? math.readArgument() : begin === "gendef" && math.readOption();
    const types = begin === "zed" && math.readOption();
    // Read even when `types` will stand in their place, because the source has to reach "\where"
    // or "\end".
    const declarations = math.readLines(/\\(?:where|end)(?![a-zA-Z])/y);
    const hasPredicates = source.take(/\\where(?![a-zA-Z])/y);
    const predicates = hasPredicates && math.readLines(environmentEnd);
    source.expect(environmentEnd);
    if (source.readEnvironmentName().name !== begin) source.fail();
    // Parts that are absent become false, so that each section keeps its position among the
    // arguments.
    const sections = [name, types || declarations, predicates].map((lines) => lines || false);
    return math.build("\\z-schema", null, begin, ...sections);
  }

  private readKnown(
    name: string,
    environment: Environment,
    isDisplayed: boolean,
    hasStar: boolean,
  ): Blocks {
    const { command, displayed, family, hasArgument } = environment;
    this.source.take(/\s*\[[tbclr]\]/y);
    // Tried before the preamble is read. When it succeeds, nothing here looks for the "\end" any
    // more, so that reader has to go behind it.
    const division = family === "array" && readLongDivision(this.source, this.math);
    if (division) return [division];
    const preamble = hasArgument ? this.readPreamble() : "";
    // Without a command there is no grid, only lines of a formula.
    if (!command) {
      const isCounted = !hasStar && (name === "equation" || displayed !== undefined);
      return this.readEquation(environment, isDisplayed, isCounted);
    }
    // Has to come before `readRows` below, since this way reads the rows itself, up to each
    // "\intertext".
    if (isDisplayed && displayed) return this.readDisplayedGrid(displayed, environment, !hasStar);
    const rows = this.readRows(environmentEnd, false, environment.hasWords);
    this.expectEnd(family);
    const third = family === "array" ? preamble : Boolean(environment.isEqnArray);
    const blocks = this.buildGrid(command, rows, third);
    // A grid that has no form for display becomes the one line of a container when it stands in
    // text.
    return isDisplayed
      ? this.math.build("\\math-container", null, [modelFactory.createLineFromBlocks(blocks)])
      : blocks;
  }

  private readEquation(
    { displayed, family }: Environment,
    isDisplayed: boolean,
    isCounted: boolean,
  ): Blocks {
    const lines = this.math.readLines(environmentEnd);
    this.expectEnd(family);
    // Inside a formula the lines just join it, and no number is given.
    if (!isDisplayed) return this.math.toRun(lines);
    const tagInfo = this.findTag(joinTags(lines), isCounted);
    // The tag is taken from all lines before it is set once, on the built block or on the last
    // line. Otherwise the equation could show it twice.
    const untagged = lines.map((line) => setTagInfo(line, undefined));
    if (displayed) {
      return this.math
        .build(displayed, untagged)
        .map((block) => (block.type === "composite" ? setTagInfo(block, tagInfo) : block));
    }
    const tagged = untagged.map((line, index) =>
      index === lines.length - 1 ? setTagInfo(line, tagInfo) : line,
    );
    return this.math.build("\\math-container", null, tagged);
  }

  /** Words between the rows part it into several. */
  private readDisplayedGrid(
    command: string,
    { family, isEqnArray }: Environment,
    isCounted: boolean,
  ): Blocks {
    const { source } = this;
    const blocks: Block[] = [];
    let hasMore = true;
    while (hasMore) {
      const rows = this.readRows(environmentEnd, true);
      hasMore = source.take(wordsBetween) !== null;
      // Words at the very start or end get no empty grid beside them, but an environment with
      // nothing in it still gives one grid.
      if (rows.length > 0 || (blocks.length === 0 && !hasMore)) {
        const grid = this.buildGrid(command, rows, Boolean(isEqnArray));
        blocks.push(...grid.map((block) => this.tagRows(block, rows, isCounted)));
      }
      if (hasMore) blocks.push(...this.text.readArgument({}));
    }
    this.expectEnd(family);
    return blocks;
  }

  private buildGrid(
    command: string,
    rows: readonly LatexRow[],
    preambleOrKind: string | boolean,
  ): Blocks {
    // Failing here lets `read` keep the environment as it was written.
    return this.math.tryBuild(command, rows, preambleOrKind) ?? this.source.fail();
  }

  private expectEnd(family: string): void {
    this.source.expect(environmentEnd);
    const { name, star } = this.source.readEnvironmentName();
    // Compares families, not names, so an environment may be closed by the name of a relative.
    const environment = mathEnvironments.get(name + star) ?? mathEnvironments.get(name);
    if (environment?.family !== family) this.source.fail();
  }

  /** The columns as letters and "|"; what else LaTeX allows there isn't kept. */
  private readPreamble(): string {
    const { source } = this;
    source.take(/\s*\[[a-z]\]/y);
    // A single column may stand without braces, as LaTeX takes one sign for an argument.
    const given = source.take(/\s*([^\s{}\\])/y)?.[1] ?? source.takeArgument();
    const { columns, rules } = parsePreamble(given, source.columnTypes);
    // Each count of rules stands before its column, and one more may follow the last: 1, 0, 2 with
    // a left and a centred column give "|lc||".
    return rules
      .map((count, index) => "|".repeat(count) + (columns[index]?.align[0] ?? ""))
      .join("");
  }

  /**
   * Up to the end, or to words between the rows where they part a grid.
   *
   * @param hasWords the second column is text
   */
  private readRows(end: RegExp, isParted: boolean, hasWords = false): readonly LatexRow[] {
    const { source } = this;
    const rows: LatexRow[] = [];
    let columns = 0;
    for (;;) {
      let firstHLine = false;
      // Several rules in a row count as one.
      while (source.take(rule)) firstHLine = true;
      source.take(/\s+/y);
      if (source.isAtEnd()) source.fail();
      // Checked before any cell is read, so a line break behind the last row doesn't add an empty
      // one. Rules taken just before belong under the last row, and are dropped when there is
      // none.
      if (source.sees(end) || (isParted && source.sees(wordsBetween))) {
        const last = rows.pop();
        if (last) rows.push(firstHLine ? { ...last, lastHLine: true } : last);
        return rows;
      }
      // Where words don't part the grid, they become a row with a single cell.
      if (source.take(wordsBetween)) {
        rows.push({ cells: [this.toWords(this.text.readArgument({}))] });
        continue;
      }
      const cells: Lines[] = [];
      do {
        const span = Math.min(Number(source.look(multiColumn)?.[1] ?? 1), mostSpanned);
        // Counts the cells so far, so it is true only for the second column.
        const isWords = hasWords && cells.length === 1;
        cells.push(
          isWords ? this.toWords(this.text.readUntil(cellEnd)) : this.math.readLines(cellEnd),
          ...Array.from({ length: span - 1 }, () => []),
        );
      } while (source.take(/&/y));
      rows.push(firstHLine ? { cells, firstHLine } : { cells });
      columns = Math.max(columns, cells.length);
      // Counts as if every row were as long as the longest: with one row of 100 cells, the 101st
      // row makes 10,100 and fails.
      if (rows.length * columns > mostCells) source.fail();
      const isWhole =
        source.take(lineBreak) ?? [end, rule, wordsBetween].some((next) => source.sees(next));
      // A cell also stops at signs that end no row here, such as a stray "}" in an environment.
      // Going on would read at the same place again and again.
      if (!isWhole) source.fail();
    }
  }

  private toWords(blocks: Blocks): Lines {
    return [modelFactory.createLineFromBlocks(this.math.toTextBlocks(blocks))];
  }

  /** The number of an equation or a row: what it says itself, or the next one where LaTeX counts. */
  private findTag(own: Partial<TagInfo>, isCounted: boolean): TagInfo | undefined {
    // What the equation says itself is spread last, so its own type and label win over the
    // automatic ones.
    const tagInfo = { ...(isCounted && { type: "auto" }), tagId: this.text.getTagId(), ...own };
    return tagInfoVisibility.shouldShowTagInfoBy(tagInfo) ? tagInfo : undefined;
  }

  /** In a displayed grid the tag of a row belongs to its last cell. The label of a row without a number
   * is that of the next one. */
  private tagRows(block: Block, rows: readonly LatexRow[], isCounted: boolean): Block {
    if (block.type !== "composite") return block;
    const { column = 0, row = 0 } = block;
    const elements = { ...block.elements };
    let label: Partial<TagInfo> = {};
    for (let rowIndex = 0; rowIndex < row; rowIndex += 1) {
      const keys = Array.from({ length: column }, (_, index) =>
        tabularKeys.getKeyFromRowCol(rowIndex, index),
      );
      // A label handed down from the row above gives way to one that this row has.
      const own = { ...label, ...joinTags(rows[rowIndex]?.cells.flat() ?? []) };
      const tagInfo = this.findTag(own, isCounted);
      // In "a \label{x} \nonumber \\ b" the first row shows no number, so "x" goes to the second.
      // It is handed on until a row has a number.
      label = !tagInfo && own.tagId ? { tagId: own.tagId } : {};
      for (const [index, key] of keys.entries()) {
        const cell = elements[key] as EditorModel;
        const lines = cell.lines.map((line) => setTagInfo(line, undefined));
        // Every other cell loses its tag, so that a row has only one.
        elements[key] = setTagInfo({ ...cell, lines }, index === column - 1 ? tagInfo : undefined);
      }
    }
    return { ...block, elements };
  }
}

/** What several lines or cells say of the one number that they have. */
function joinTags(lines: Lines): Partial<TagInfo> {
  const said = lines.flatMap(({ tagInfo }): readonly TagInfo[] => (tagInfo ? [tagInfo] : []));
  // The last entry with a type decides, and the first without one is laid over it, so a separate
  // label replaces the id that came with the type.
  return { ...said.findLast(({ type }) => type), ...said.find(({ type }) => !type) };
}
