/*
 * Turns LaTeX text into the lines and blocks of the editor's model. One loop, readUntil, looks at
 * what comes next in the shared LatexSource and hands it to the reader for formulas, blanks,
 * groups, commands or plain words. Blocks gather until endLine makes a line of them with the
 * current line style. Arguments, cells and captions are read with this state swapped out by
 * readApart, and the math reader calls back for the words inside formulas. What can't be read is
 * undone by readOrKeep and stays raw LaTeX, so the state must be restorable at the start of a
 * formula, command or environment.
 */
import { codeLanguages } from "../doc-composites/codeLanguages.ts";
import { sectionRefTemplate } from "../doc-composites/sectionRefDisplay.ts";
import { blockKinds } from "../model/blockKinds.ts";
import { blockStyles } from "../model/blockStyles.ts";
import { blockUtils } from "../model/blockUtils.ts";
import { fontSizeCommands } from "../model/fontSizeResolver.ts";
import { modelFactory } from "../model/modelFactory.ts";
import { modelQueries } from "../model/modelQueries.ts";
import type {
  Block,
  BlockStyle,
  LineModel,
  LineStyle,
  Mutable,
  TheoremDefinition,
} from "../model/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { takeAccentedLetter } from "./composedSymbols.ts";
import { createRawLatex, createUnknown } from "./keptLatex.ts";
import type { LatexSource } from "./LatexSource.ts";
import type { Surroundings } from "./latexGrammar.ts";
import type { LabelTarget } from "./latexLabels.ts";
import { glue, toBlanks } from "./latexLengths.ts";
import {
  hasKeys,
  isForText,
  mathEnvironments,
  readColor,
  textStyles,
  zEnvironments,
} from "./latexNames.ts";
import {
  aligns,
  argumentsInText,
  codes,
  declarations,
  drawings,
  frames,
  layoutCommands,
  lists,
  quotes,
  sections,
  signs,
  textCommands,
  toPrinted,
  verbatim,
} from "./latexTextCommands.ts";
import { MathReader } from "./MathReader.ts";
import { addCaption, readTabular, tabularEnvironments } from "./tabularReader.ts";

const mathOpenings: Readonly<Record<string, { readonly end: RegExp; readonly isInline: boolean }>> =
  {
    $$: { end: /\$\$/y, isInline: false },
    "\\[": { end: /\\\]/y, isInline: false },
    $: { end: /\$/y, isInline: true },
    "\\(": { end: /\\\)/y, isInline: true },
  };
/**
 * The double dollar comes first, or `$$` would be taken as a single dollar. What this can match is
 * exactly the four keys of mathOpenings, and the cast in readFormula relies on that: a new opening
 * needs an entry there too.
 */
const mathOpening = /\$\$|\$|\\[[(]/y;
/** What begins a line of its own. */
const ownLine =
  /\$\$|\\\[|\\(?:begin|end|item|bibitem|chapter|section|subsection|subsubsection)(?![a-zA-Z])/y;
/** Others than these are signs of their own, such as the one that keeps two words together. */
const blanks = /[ \t\n]+/y;
/**
 * The closing brace is left out on purpose of matching: `table*`, `tabularx` and `tabular*` begin
 * like this too.
 */
const tableStart = /\\begin\s*\{(?:table|tabular|longtable)/y;
const groupEnd = /\}/y;
/**
 * It matches the end of whichever environment comes next, without its name. expectEnvironmentEnd
 * compares the name afterwards.
 */
const environmentEnd = /\\end(?![a-zA-Z])/y;
/** Where empty lines may stand between two paragraphs: `text` joins to its neighbours. */
type Before = "start" | "text" | "own line";

/** What else the text says, and what the document has. */
interface TextContext {
  /** The document's kinds of theorem, by the environments that they have here. */
  readonly theorems: ReadonlyMap<string, TheoremDefinition>;
  /**
   * The keys have no blanks at their edges: readLabel trims what it looks up, and the pattern for
   * references leaves such blanks out.
   */
  readonly labels: ReadonlyMap<string, LabelTarget>;
  /**
   * It may be missing, or find nothing for the keys. Then the citation stays LaTeX by way of
   * addUnknown.
   */
  readonly findCitation: Surroundings["findCitation"];
  readonly hasChapters: boolean;
  /** Quotes make umlauts and other signs. */
  readonly isGerman: boolean;
}

/**
 * \caption puts it aside while a float is read, and readFloat joins it to the table when the whole
 * float is known.
 */
interface Caption {
  readonly lines: readonly LineModel[];
  /** It stands before the table. */
  readonly isAbove: boolean;
}

const centered = { align: "center" } as const;
const boldMath = "\\boldsymbol";

/** Reads paragraphs with their styles, lists and sections; mathematics goes to its own reader. */
export class TextReader {
  private readonly source: LatexSource;
  private readonly context: TextContext;
  readonly math: MathReader;
  /**
   * Finished lines. The line in progress is in `blocks`, and its style in `lineStyle`, which is
   * replaced and never changed in place because finished lines hold the same object.
   */
  private lines: LineModel[] = [];
  private blocks: Block[] = [];
  private lineStyle: LineStyle = {};
  private before: Before = "start";
  private listDepth = 0;
  private isInFloat = false;
  /** Of the theorem or the heading that is being read, when it has a label. */
  private targetId: string | undefined;
  /** Of the float that is being read. */
  private caption: Caption | undefined;
  /** Kept apart: asking a text that grows letter by letter for its end takes time. */
  private isBehindBlank = false;

  /**
   * Both readers move through the same source, so each goes on where the other stopped. The two
   * callbacks read apart from the current lines, so words inside a formula don't end up in the
   * paragraph around it.
   */
  constructor(source: LatexSource, context: TextContext) {
    this.source = source;
    this.context = context;
    this.math = new MathReader(source, {
      readArgument: (style) => this.readInlineArgument(style),
      readUntil: (end) => joinLines(this.readApart(() => this.readUntil(end, {}))),
    });
  }

  readDocument(): readonly LineModel[] {
    // This pattern matches nowhere, so the loop runs to the end of the source. A closing brace
    // without an opening one isn't covered by the pattern for plain words, so it can't pass as
    // text.
    this.readUntil(/(?!)/y, {});
    if (!this.source.isAtEnd()) this.source.fail();
    this.endLine();
    return this.lines;
  }

  // Lines

  private endLine(): void {
    // Without blocks nothing happens, so it may be called several times in a row. An empty line
    // has to be asked for with pushLine([]).
    if (this.blocks.length === 0) return;
    this.pushLine(this.blocks);
    this.blocks = [];
  }

  /**
   * One blank at the end of the last text is cut: "Hello " becomes "Hello", and a last block that
   * is just " " disappears. One is enough for ordinary text, because addText doesn't put two in a
   * row.
   */
  private pushLine(blocks: readonly Block[]): void {
    const last = blocks.at(-1);
    const text = last && !last.type ? last.text.replace(/ $/, "") : undefined;
    const trimmed =
      text === undefined ? blocks : [...blocks.slice(0, -1), ...(text ? [{ ...last, text }] : [])];
    const line = modelFactory.createLineFromBlocks(trimmed as readonly Block[]);
    const hasStyle = Object.keys(this.lineStyle).length > 0;
    this.lines.push(hasStyle ? { ...line, style: this.lineStyle } : line);
    this.before = modelQueries.isSingeLineBlockInLine(line) ? "own line" : "text";
    // What follows in an item without a mark of its own belongs to it.
    if (this.lineStyle.listType) this.lineStyle = { ...this.lineStyle, listTypeSkip: true };
  }

  /** A blank line ends a paragraph; more of them are empty lines of the document. */
  private readSpace(style: BlockStyle): void {
    const space = this.source.expect(blanks)[0];
    // Line ends are counted, not empty lines: one is a mere blank, and two are the blank line that
    // ends a paragraph.
    const breaks = space.split("\n").length - 1;
    const isBeforeOwnLine = this.source.isAtEnd() || this.source.sees(ownLine);
    // With words in progress, a single line end is a blank between them, unless something follows
    // that begins its own line. Then the line ends here, and the count below already sees the new
    // value of `before`.
    if (this.blocks.length > 0) {
      if (breaks < 2 && !isBeforeOwnLine) {
        this.addText(" ", style);
        return;
      }
      this.endLine();
    }
    if (this.before === "start" || this.lineStyle.listType || this.source.isAtEnd()) return;
    // The program itself writes a line end before a table.
    const textsAhead = this.source.sees(tableStart) ? 2 : Number(!isBeforeOwnLine);
    // A text on either side uses up one line end, and an empty line of the document stands for two
    // more. Between two paragraphs, 2 line ends give (2 - 2) / 2 = 0 empty lines and 4 give 1.
    // Between a formula on its own line and a paragraph, 3 give (3 - 1) / 2 = 1.
    const texts = (this.before === "text" ? 1 : 0) + textsAhead;
    for (let count = Math.floor((breaks - texts) / 2); count > 0; count -= 1) this.pushLine([]);
  }

  /** Of several blanks only the first counts, and none at the start of a line. */
  private addText(text: string, style: BlockStyle): void {
    if (text === " " && (this.isBehindBlank || this.blocks.length === 0)) return;
    this.addExactText(text, style);
  }

  /**
   * For blanks that count wherever they stand, as in code or after \hspace. addText is the way for
   * those that may be dropped.
   */
  private addExactText(text: string, style: BlockStyle): void {
    if (text === "") return;
    this.isBehindBlank = text === " ";
    const last = this.blocks.at(-1);
    const styled = Object.keys(style).length > 0 ? { style } : undefined;
    const block = modelFactory.createTextBlock(text, styled);
    // Text of the same format grows in the block that is there already, instead of making a new
    // one. This changes the block in place, which is why readOrKeep has to remember the last text.
    if (last && blockUtils.are2TextBlockSameFormat(last, block)) {
      (last as Mutable<Block>).text += text;
    } else this.blocks.push(block);
  }

  /**
   * A block that can't share its line ends the current one and gets a line to itself; others join
   * the line in progress.
   */
  private addBlocks(blocks: readonly Block[]): void {
    for (const block of blocks) {
      const line = modelFactory.createLineFromBlocks([block]);
      if (modelQueries.isSingeLineBlockInLine(line)) {
        this.endLine();
        this.pushLine([block]);
      } else this.blocks.push(block);
      this.isBehindBlank = false;
    }
  }

  // What stays LaTeX

  private keepWithGroups(command: string): string {
    return this.source.keep(command, () => this.source.skipGroups());
  }

  /** Reads what `beginning` begins. When that fails, it stays LaTeX, and nothing of it is text. */
  private readOrKeep(beginning: string, read: () => void, skip: () => void): void {
    const { before, blocks, caption, isBehindBlank, isInFloat, lineStyle, lines, listDepth } = this;
    // The arrays grow in place, so holding on to them isn't enough: their lengths are cut back,
    // and the last block gets its old text again, since addExactText may have lengthened it. A
    // field that a failing read may leave changed belongs in the state below.
    const [blockCount, lineCount] = [blocks.length, lines.length];
    const last = blocks.at(-1);
    const text = last?.text;
    const kept = this.source.readOrKeep(beginning, read, skip);
    if (typeof kept !== "string") return;
    blocks.length = blockCount;
    lines.length = lineCount;
    if (last) (last as Mutable<Block>).text = text as string;
    const state = {
      before,
      blocks,
      caption,
      isBehindBlank,
      isInFloat,
      lineStyle,
      lines,
      listDepth,
    };
    Object.assign(this, state);
    this.addRawLatex(kept);
  }

  /** Several lines of source stand alone. */
  private addRawLatex(source: string): void {
    // The line is ended before and after, so that words around a longer piece of source don't run
    // into it.
    const isAlone = source.includes("\n") || source.startsWith("\\begin");
    if (isAlone) this.endLine();
    this.addBlocks([createRawLatex(source)]);
    if (isAlone) this.endLine();
  }

  /** The command or the beginning of an environment keeps its name and the braces behind it. What
   * stands in them is text, unless it has signs that text can't have. */
  private addUnknown(beginning: string, style: BlockStyle): void {
    const { source } = this;
    // The groups of these commands are keys and not words, so they are kept whole, unless it is a
    // citation that the document can resolve.
    if (hasKeys.test(beginning)) {
      this.addBlocks([
        this.findCitation(beginning) ?? createUnknown(this.keepWithGroups(beginning)),
      ]);
      return;
    }
    source.report(beginning);
    let written =
      beginning + (source.take(/\{\}|(?:\[[^[\]]{0,500}\]|<[^<>{}]*>)+(?=\{)/y)?.[0] ?? "");
    // Groups that can't be text are added to what is written; others are opened. `\foo{a_b}{some
    // words}` gives the unknown `\foo{a_b}`, the unknown `{`, the words as text and the unknown
    // `}`. For a text group the attempt yields nothing, so that readGroup can read it from its
    // brace.
    while (source.sees(/\{/y)) {
      const group = source.attempt(() => {
        const found = source.takeGroup();
        return isText(found) ? undefined : found;
      });
      if (group === undefined) {
        this.addBlocks([createUnknown(written), createUnknown("{")]);
        this.readGroup(style);
      }
      written = group === undefined ? "}" : written + group;
    }
    this.addBlocks([createUnknown(written)]);
  }

  // Content

  private readUntil(end: RegExp, given: BlockStyle): void {
    const { source } = this;
    // A declaration such as a colour or a size changes this local style, so it lasts until the end
    // of this call and doesn't leak out of the group.
    let style = given;
    source.nested(() => {
      while (!source.isAtEnd() && !source.sees(end)) {
        // Formulas are tried before commands, because `\[` and `\(` begin with a backslash as
        // well. The end itself isn't taken: callers expect it afterwards, which also makes an
        // unclosed group fail at the end of the source.
        const opening = source.take(mathOpening)?.[0];
        if (opening) this.readFormula(opening, style);
        else if (source.sees(blanks)) this.readSpace(style);
        else if (source.sees(/\{/y)) this.readGroup(style);
        else if (source.sees(/\\/y)) style = this.readCommand(style);
        else {
          // What ends a cell or an option may stand in the middle of a word
          const run = source.expect(/[^\\{}$ \t\n\]&]+|[\]&]/uy)[0];
          this.addText(toPrinted(run, this.context.isGerman), style);
        }
      }
    });
  }

  private readGroup(style: BlockStyle): void {
    // An argument may also be one sign or a command alone
    if (!this.source.take(/\s*\{/y)) {
      // With the u flag, the sign is a whole code point. Before `}`, `$` or the end of the source
      // nothing is read and nothing fails, so a command without its argument simply adds no text.
      const sign = this.source.take(/\s*([^\\{}$\s])/uy)?.[1];
      if (sign) this.addText(sign, style);
      else if (this.source.sees(/\s*\\/y)) {
        this.source.take(/\s+/y);
        this.readCommand(style);
      }
      return;
    }
    this.readUntil(groupEnd, style);
    this.source.expect(groupEnd);
  }

  /** One argument without the lines around it, for mathematics and boxes. */
  private readInlineArgument(style: BlockStyle): readonly Block[] {
    const lines = this.readApart(() => {
      // In a formula, the blank before its words is theirs
      if (this.source.sees(/\s*\{\s/y)) this.addExactText(" ", style);
      this.readGroup(style);
    });
    return joinLines(lines);
  }

  private readApart(read: () => void): readonly LineModel[] {
    // The state of the paragraph around is set aside and put back after the reading. If the
    // reading fails, the second assignment is passed over, and readOrKeep restores these fields.
    // `targetId` and `caption` aren't swapped: a label inside a theorem reaches readTheorem that
    // way.
    const { before, blocks, lineStyle, lines, listDepth } = this;
    Object.assign(this, { before: "start", blocks: [], lineStyle: {}, lines: [], listDepth: 0 });
    read();
    // Blanks at the edges count here
    if (this.blocks.length > 0) this.lines.push(modelFactory.createLineFromBlocks(this.blocks));
    const found = this.lines;
    Object.assign(this, { before, blocks, lineStyle, lines, listDepth });
    return found;
  }

  private readFormula(opening: string, style: BlockStyle): void {
    const { source } = this;
    const { end, isInline } = mathOpenings[opening] as (typeof mathOpenings)[string];
    if (opening === "$" && !source.hasFormula(end)) {
      // A single dollar is the sign of money.
      source.report(opening);
      this.addText(opening, style);
      return;
    }
    this.readOrKeep(
      opening,
      () => this.readMath(end, isInline, style),
      () => source.skipFormula(end),
    );
  }

  private readMath(end: RegExp, isInline: boolean, textStyle: BlockStyle): void {
    // Formulas on their own line don't need it noted, so for them it is left to the math reader.
    // For one inside a line it becomes a style of the whole area.
    const isDisplayStyle = isInline && this.source.take(/\s*\\displaystyle(?![a-zA-Z])/y);
    const found = this.math.readLines(end);
    this.source.expect(end);
    // Of the style of the text around, the formula takes over the colour, for the area as a whole,
    // and the math type, for its single blocks.
    const { color, mathType } = textStyle;
    const lines = mathType ? found.map((line) => withMathType(line, mathType)) : found;
    this.addArea(lines, isInline, {
      ...(color && { color }),
      ...(isDisplayStyle && { mathModeType: "\\displaystyle" }),
    });
  }

  private addArea(lines: readonly LineModel[], isInline: boolean, style: BlockStyle): void {
    // An empty formula inside a line leaves nothing behind, while an empty one on its own line
    // still becomes an area.
    if (isInline && lines.every(({ blocks }) => blocks.length === 0)) return;
    const [drawing, ...others] = lines.flatMap(({ blocks }) => blocks);
    if (drawing && others.length === 0 && blockKinds.isDiagramBlock(drawing)) {
      // It needs no formula around it.
      if (isInline) this.addBlocks([drawing]);
      else this.addCentered(drawing);
      return;
    }
    const definition = symbolRegistry.getCustomSymbolComponent("\\math-container");
    // The definition may give one block, several or none. Wrapping and flattening makes these one
    // case, and without a first block nothing is added.
    const area = [definition?.toModel?.("\\math-container", null, lines) ?? []].flat()[0];
    if (!area) return;
    const styled = Object.keys(style).length > 0 ? { ...area, style } : area;
    this.addBlocks([isInline ? ({ ...styled, displayMode: false } as Block) : styled]);
  }

  /**
   * The block gets a line of its own in the middle. The style from before is put back, so the
   * alignment doesn't reach the text behind it.
   */
  private addCentered(block: Block): void {
    const { lineStyle } = this;
    this.endLine();
    this.lineStyle = { ...lineStyle, ...centered };
    this.pushLine([block]);
    this.lineStyle = lineStyle;
  }

  /** The style for what follows in the same group. */
  private readCommand(style: BlockStyle): BlockStyle {
    const { source } = this;
    // Letters with accents are tried first, as they are written as commands too. Definitions come
    // next, before their name could be read as a command that prints something.
    const accented = takeAccentedLetter(source);
    if (accented) {
      this.addText(accented, style);
      return style;
    }
    if (source.skipDefinitions()) return style;
    const command = source.readCommandName();
    // Blanks behind a name only end it
    if (/[a-z]$/i.test(command)) source.take(/[ \t]*(?:\n(?![ \t]*\n)[ \t]*)?/y);
    // The order of the cases decides what a name does to the style: the first kind applies it to
    // its own argument, while declarations and sizes return it for the rest of the group. Signs go
    // in exactly, so a blank among them isn't dropped.
    if (Object.hasOwn(textStyles, command)) this.readGroup({ ...style, ...textStyles[command] });
    else if (Object.hasOwn(signs, command)) this.addExactText(signs[command] as string, style);
    else if (Object.hasOwn(declarations, command)) return { ...style, ...declarations[command] };
    else if (fontSizeCommands.has(command)) return { ...style, fontSize: command };
    else if (command === "\\begin") this.readEnvironment(style);
    else {
      // The style comes back through this variable, since readOrKeep returns something else. When
      // the reading fails, it is still the old one.
      let changed = style;
      this.readOrKeep(
        command,
        () => {
          changed = this.readNamed(command, style);
        },
        () => source.skipGroups(),
      );
      return changed;
    }
    return style;
  }

  private readNamed(command: string, style: BlockStyle): BlockStyle {
    const { source } = this;
    const level = this.getLevel(command);
    switch (command) {
      // readUntil stops before the end it waits for, so this one comes at the wrong place, for
      // example inside a group that is still open. Failing here lets the construct around it stay
      // LaTeX.
      case "\\end":
        return source.fail();
      case "\\item":
        this.startItem(style);
        return style;
      case "\\par":
      case "\\newline":
      case "\\\\":
        // A star, a distance such as `[2pt]` and one line end belong to the break. Behind words it
        // ends their line; with no words in progress, `\\` and \newline make an empty line, but
        // \par doesn't.
        source.take(/\*?(?:\s*\[[^\]]{0,500}\])?[ \t]*\n?/y);
        if (this.blocks.length > 0) this.endLine();
        else if (command !== "\\par") this.pushLine([]);
        return style;
      case "\\fontfamily":
        return { ...style, fontName: source.expect(/\s*\{([^{}]*)\}/y)[1] };
      case "\\fontsize": {
        const size = source.expect(/\s*\{([\d.]+)\s*(em|pt)?\s*\}\s*\{[^{}]*\}/y);
        const value = Number(size[1]);
        const fontSize =
          size[2] === "em" ? { value } : { fType: "absolute" as const, value: value / 0.75 };
        return { ...style, fontSize };
      }
      case "\\color":
      case "\\textcolor": {
        const color = source.expect(/(?:\s*\[([^\]{}]*)\])?\s*\{([^{}]*)\}/y);
        const colored = { ...style, ...readColor(color[1], color[2] as string) };
        if (command === "\\color") return colored;
        this.readGroup(colored);
        return style;
      }
      case "\\href":
      case "\\url": {
        const link = source.expect(/\s*\{((?:\\[\s\S]|[^\\{}])*)\}/y)[1] as string;
        // Signs that LaTeX wants escaped get their plain form in the address: `a\_b\%20` becomes
        // `a_b%20`.
        const hyperLink = link.replace(/\\([\\^#$%&~_{}])/g, "$1");
        if (command === "\\url") this.addText(hyperLink, { ...style, hyperLink });
        else this.readGroup({ ...style, hyperLink });
        return style;
      }
      case "\\caption": {
        source.take(/\*?\s*(?:\[[^\]]{0,500}\])?/y);
        if (!this.isInFloat) {
          this.endLine();
          this.readGroup(style);
          this.endLine();
          return style;
        }
        // Asked when the caption comes, before any table of this float was read. A table that
        // stood first is either in the current blocks or already in a finished line, so both are
        // checked; other finished lines count as well.
        const isAbove = !this.blocks.some(blockKinds.isLatexTable) && this.lines.length === 0;
        this.caption = { isAbove, lines: this.readApart(() => this.readGroup({})) };
        return style;
      }
      case "\\xymatrix":
        this.addArea([modelFactory.createLineFromBlocks(this.math.readNamed(command))], true, {});
        return style;
      case "\\label":
        this.readLabel(source.expect(/\s*\{([^{}]*)\}/y)[1] as string);
        return style;
      case "\\mintinline":
        source.skipGroup();
        return this.readNamed("\\lstinline", style);
      case "\\texorpdfstring":
        // The second one is for the list of contents that viewers show
        this.readGroup(style);
        source.skipGroup();
        return style;
      case "\\verb":
      case "\\lstinline": {
        const [, braced, , code = ""] = source.expect(verbatim);
        this.addExactText(braced ?? code, { ...style, ...textStyles["\\texttt"] });
        return style;
      }
      case "\\boldmath":
        // The old way to a single bold letter
        if (source.take(/\s*\$(?!\$)/y)) this.readFormula("$", { ...style, mathType: boldMath });
        return style;
      case "\\tikz": {
        const drawing = /\s*(?:\[[^\]]{0,500}\]\s*)?(?:(?=\{)|[^;{}]*(?:\{[^{}]*\}[^;{}]*)*;)/y;
        // The drawing is either one group or everything up to a semicolon. In the first case the
        // pattern stops before the brace, and the group still has to be skipped.
        const skip = () => source.expect(drawing)[0].endsWith(";") || source.skipGroup();
        this.addRawLatex(source.keep(command, skip));
        return style;
      }
      case "\\enquote":
        this.addText("“", style);
        this.readGroup(style);
        this.addText("”", style);
        return style;
      case "\\ensuremath":
        this.addArea(this.math.readArgument() ?? [], true, {});
        return style;
      case "\\hspace":
        this.addExactText(toBlanks(source.expect(/\*?\s*\{([^{}]*)\}/y)[1] as string), style);
        return style;
      case "\\hskip":
      case "\\kern":
        this.addExactText(toBlanks(source.expect(glue)[1] as string), style);
        return style;
      case "\\vskip":
        source.take(glue);
        return style;
      case "\\raisebox":
        source.expect(/\s*\{[^{}]*\}(?:\s*\[[^\]]{0,500}\]){0,2}/y);
        this.readGroup(style);
        return style;
      case "\\paragraph":
      case "\\subparagraph":
        // The title runs into its paragraph: it begins a new line but doesn't end it. The blank
        // behind it has the outer style, so the bold type stops with the title.
        source.take(/\*/y);
        this.endLine();
        this.readGroup({ ...style, isBold: true });
        this.addText(" ", style);
        return style;
      case "\\ref":
      case "\\autoref":
      case "\\cref":
      case "\\Cref":
      case "\\eqref": {
        // The label is only looked at. Without a target, addUnknown still needs the braces in the
        // source; with one, they are skipped here.
        const label = source.look(/\s*\{\s*([^{}]*?)\s*\}/y)?.[1] ?? "";
        const target = this.context.labels.get(label);
        if (target) {
          source.skipGroup();
          this.addReference(target, label, command === "\\ref");
        } else this.addUnknown(command, style);
        return style;
      }
      default:
        if (layoutCommands.has(command)) source.skipArguments(layoutCommands.get(command) ?? 0);
        else if (level < 0) this.readSymbol(command, style);
        else this.readSection(level, style);
        return style;
    }
  }

  private readSymbol(found: string, style: BlockStyle): void {
    // One without a key is the program's own, which cites nothing yet.
    if (found === "\\cite" && !this.source.sees(/\s*\{\s*\}/y)) {
      this.addUnknown(found, style);
      return;
    }
    const command = textCommands.get(found) ?? found;
    if (command !== found) this.source.take(/\[[^[\]]{0,200}\]/y);
    const info = symbolRegistry.getByName(command);
    // A plain sign needs no formula around it and goes into the text as it is.
    if (info?.symbol && !info.type) {
      this.addText(info.symbol, style);
      return;
    }
    const definition = symbolRegistry.getCustomSymbolComponent(command);
    if (!info || !definition?.toModel) {
      // Other signs only space or join what stands around them.
      if (/^\\[)\]]$/.test(command)) this.source.fail();
      if (/[a-z]/i.test(command)) this.addUnknown(command, style);
      return;
    }
    const elements = Object.keys(definition.getModelMeta?.().elements ?? {});
    // The table of arguments has precedence over the number of elements in the definition. Without
    // a count the command isn't for text, and the math reader takes it further down.
    const count =
      argumentsInText.get(command) ?? (isForText(definition) ? elements.length : undefined);
    if (count !== undefined) {
      // Such as the page of a citation
      this.source.take(/\s*\[[^\]]{0,200}\](?=\s*\{)/y);
      const args = Array.from({ length: count })
        .filter(() => this.source.sees(/\s*\{/y))
        .map(() => this.readApart(() => this.readGroup({})));
      this.addBlocks(this.math.build(command, null, ...args));
      return;
    }
    // A formula whose signs were forgotten
    this.addArea([modelFactory.createLineFromBlocks(this.math.readNamed(command))], true, {});
  }

  // References

  /** A page or a word beside the keys has no place in a citation of the program. */
  private findCitation(command: string): Block | undefined {
    if (!/^\\cite[pt]?$/.test(command)) return undefined;
    return this.source.attempt(() => {
      // Several keys stand in one group: `{a, b}` gives "a" and "b". Without keys or a citation
      // the attempt yields nothing, and addUnknown keeps the command with its groups.
      const keys = this.source
        .take(/\s*\{([^{}]*)\}/y)?.[1]
        ?.split(",")
        .map((key) => key.trim());
      return keys && this.context.findCitation?.(keys);
    });
  }

  private readLabel(label: string): void {
    const target = this.context.labels.get(label.trim());
    // Inside a theorem or a heading the line doesn't exist yet, so the id waits in `targetId`. A
    // label behind its heading, as in `\section{A}\label{a}`, finds the line already there.
    if (target?.kind === "theorem" || this.lineStyle.listType === "section") {
      this.targetId = target?.id;
    } else if (target) this.nameHeading(target.id);
  }

  /** The last one: what refers to it knows its line. */
  private nameHeading(id: string): void {
    // The search covers the current lines alone, so within readApart it doesn't see headings
    // outside. Without a heading the index is -1, and nothing changes.
    const index = this.lines.findLastIndex(({ style }) => style?.listType === "section");
    const heading = this.lines[index];
    if (heading) this.lines[index] = { ...heading, id };
  }

  /** @param isNumber the text has the word before it */
  private addReference({ id, kind }: LabelTarget, label: string, isNumber: boolean): void {
    if (kind === "equation") {
      if (isNumber) this.dropParenthesis();
      const refTagId = this.source.getTagId(label);
      this.addBlocks([{ ...modelFactory.createComposite("\\tag-ref"), refTagId }]);
    } else if (kind === "theorem") {
      this.dropTheoremName();
      this.addBlocks([{ ...modelFactory.createComposite("\\theorem-ref"), refTagId: id }]);
    } else {
      const display = isNumber ? { display: sectionRefTemplate.prefix } : undefined;
      const refSettings = { sectionLineId: id, ...display };
      this.addBlocks([{ ...modelFactory.createComposite("\\section-ref"), refSettings } as Block]);
    }
  }

  /** References to equations have their own. */
  private dropParenthesis(): void {
    const last = this.blocks.at(-1);
    // Both signs go or neither: in "see (\ref{a})" the text "see (" becomes "see " and the closing
    // one is taken from the source. The text is tested first, because taking moves the source.
    if (!last?.type && last?.text.endsWith("(") && this.source.take(/\)/y)) this.cutText(1);
  }

  /** References to theorems show it themselves. */
  private dropTheoremName(): void {
    const last = this.blocks.at(-1);
    if (last?.type || !/[ \u00a0]$/.test(last?.text ?? "")) return;
    const names = Array.from(this.context.theorems.values(), ({ name }) => name);
    // The blank at the end is left out of the comparison and cut with the name. From "by Theorem "
    // 7 + 1 = 8 signs go, and "by " remains.
    const name = names.find((known) => last?.text.slice(0, -1).endsWith(known));
    if (name) this.cutText(name.length + 1);
  }

  private cutText(length: number): void {
    const last = this.blocks.pop() as Block;
    if (last.text.length > length) this.blocks.push({ ...last, text: last.text.slice(0, -length) });
  }

  // Structure

  /** Below 0 for other commands. Chapters push the sections down. */
  private getLevel(command: string): number {
    if (command === "\\chapter") return 0;
    const level = sections.indexOf(command.slice(1));
    // With chapters, index 0 becomes 1 and index 1 becomes 2, while index 2 stays at 2, the
    // deepest level. An unknown command keeps its -1, which readNamed takes as "no section".
    return level >= 0 && this.context.hasChapters ? Math.min(level + 1, 2) : level;
  }

  private readSection(level: number, style: BlockStyle): void {
    this.source.take(/\*?(?:\s*\[[^\]]{0,500}\])?/y);
    this.endLine();
    const { lineStyle } = this;
    this.targetId = undefined;
    // This style must be set while the title is read: it tells readLabel that a label belongs to
    // the heading.
    this.lineStyle = { listType: "section", ...(level > 0 && { indentIndex: level }) };
    this.readGroup(style);
    if (this.blocks.length > 0) this.endLine();
    else this.pushLine([]);
    this.lineStyle = lineStyle;
    // Now the heading is among the lines, even when its title was empty, and can take the id of a
    // label that stood inside its braces.
    if (this.targetId) this.nameHeading(this.targetId);
  }

  private startItem(style: BlockStyle): void {
    // A list that nobody knows needs it; plain TeX has the mark in braces behind it.
    if (!this.lineStyle.listType && !this.source.sees(/\s*\{/y)) {
      this.addUnknown("\\item", style);
      return;
    }
    // The former item ends with its own style before that changes. Without `listTypeSkip` the next
    // line shows a mark again; pushLine sets it once more for the lines that follow in the item.
    this.endLine();
    const { listTypeSkip: _skip, ...item } = this.lineStyle;
    this.lineStyle = item;
    this.source.take(/\s+/y);
    if (!this.source.take(/\[/y)) return;
    this.readUntil(/\]/y, { ...style, isBold: true });
    this.source.expect(/\]/y);
    this.addText(" ", style);
  }

  private readEnvironment(style: BlockStyle): void {
    const { source } = this;
    const { name, star } = source.readEnvironmentName();
    this.readOrKeep(
      `\\begin{${name}${star}}`,
      () => this.readNamedEnvironment(name, star, style),
      () => source.skipEnvironment(name + star),
    );
  }

  private readNamedEnvironment(name: string, star: string, style: BlockStyle): void {
    const { source } = this;
    if (mathEnvironments.has(name)) {
      this.addBlocks(this.math.environments.read(name, star, true));
      return;
    }
    if (zEnvironments.has(name)) {
      this.addBlocks(this.math.environments.readZ(name));
      return;
    }
    if (drawings.has(name)) {
      const skip = () => source.skipEnvironment(name + star);
      this.addRawLatex(source.keep(`\\begin{${name}${star}}`, skip));
      return;
    }
    if (tabularEnvironments.has(name)) {
      const readLines = (end: RegExp) => this.readApart(() => this.readUntil(end, {}));
      const table = source.nested(() => readTabular(source, name, star !== "", readLines));
      this.expectEnvironmentEnd(name);
      if (name === "longtable") this.addCentered(table);
      else this.addBlocks([table]);
      return;
    }
    if (name === "table") {
      this.readFloat(style);
      return;
    }
    if (codes.has(name)) {
      this.readCode(name, star);
      return;
    }
    // The document's theorems come after the environments handled above, so they can't replace
    // those, but before "proof", which a document may define as a theorem of its own.
    const theorem = this.context.theorems.get(name);
    if (theorem) {
      this.readTheorem(name, theorem.key);
      return;
    }
    if (name === "proof") {
      this.readProof(style);
      return;
    }
    // These are put back at the very end, after the last line has been ended, or that line would
    // lose the style of the list or quote it stands in.
    const outer = { lineStyle: this.lineStyle, listDepth: this.listDepth };
    const isAlign = Object.hasOwn(aligns, name);
    const isList = Object.hasOwn(lists, name);
    const isQuote = quotes.has(name);
    const isKnown = isAlign || isList || isQuote || frames.has(name);
    if (frames.has(name)) source.take(/\s*\[[^\]]{0,500}\]/y);
    if (name === "minipage") source.skipArguments(1);
    if (isKnown) this.endLine();
    else this.addUnknown(`\\begin{${name}${star}}`, style);
    if (isAlign) this.lineStyle = { align: aligns[name as keyof typeof aligns] };
    if (isQuote) this.lineStyle = { indentIndex: 1 };
    if (isList) {
      source.take(/\s*\[[^\]]{0,500}\]/y);
      const indentIndex = this.listDepth;
      const listType = lists[name as keyof typeof lists];
      // The outermost list has depth 0 and no indent; a list inside it gets 1, the next one 2.
      this.lineStyle = { listType, ...(indentIndex > 0 && { indentIndex }) };
      this.listDepth += 1;
    }
    if (isAlign) this.before = "own line";
    this.readUntil(environmentEnd, style);
    this.expectEnvironmentEnd(name);
    if (isKnown) this.endLine();
    else this.blocks.push(createUnknown(`\\end{${name}${star}}`));
    Object.assign(this, outer);
    if (isAlign) this.before = "own line";
  }

  /** As it stands. The language is the first word of the options that the program knows, too. */
  private readCode(name: string, star: string): void {
    const options =
      this.source.take(/(?:\s*\[[^\]]{0,500}\])?(?:[ \t]*\{[a-z+#]+\})?[ \t]*\n?/iy)?.[0] ?? "";
    // The line end before `\end`, with the blanks that indent it, isn't part of the code. Other
    // blanks and empty lines stay.
    const code = this.source.takeUntil(`\\end{${name}${star}}`).replace(/\n[ \t]*$/, "");
    const lines = code.split("\n").map((line) => modelFactory.createPureTextLine(line));
    const language = codeLanguages.findNamedLanguage(options);
    const block = modelFactory.createComposite("\\code-section");
    const elements = { rawCode: modelFactory.createEditorWith(lines) };
    this.addBlocks([{ ...block, elements, ...(language && { language }) } as Block]);
  }

  private readTheorem(environment: string, theoremKey: string): void {
    // Cleared first, so an id left from an earlier theorem or heading isn't given to this one. A
    // label in the body sets it before the block is built.
    this.targetId = undefined;
    const lines = this.readApart(() => {
      const name = this.source.take(/\s*\[/y);
      if (name) {
        this.addText("(", {});
        this.readUntil(/\]/y, {});
        this.source.expect(/\]/y);
        this.addText(")", {});
        this.addText(" ", {});
      }
      this.readUntil(environmentEnd, {});
    });
    this.expectEnvironmentEnd(environment);
    const theorem = modelFactory.createEditorWith(lines);
    const block = { ...modelFactory.createComposite("\\theorem"), elements: { theorem } };
    this.addBlocks([{ ...block, ...(this.targetId ? { id: this.targetId } : {}), theoremKey }]);
  }

  private readProof(style: BlockStyle): void {
    this.endLine();
    const name = { ...style, isItalic: true };
    if (this.source.take(/\s*\[/y)) {
      this.readUntil(/\]/y, name);
      this.source.expect(/\]/y);
    } else this.addText("Proof", name);
    // A proof has no block of its own: its opening word or given name, such as "Proof. ", stands
    // in italics before the first words, and its lines join those of the document.
    this.addText(". ", name);
    this.source.take(/\s+/y);
    this.readUntil(environmentEnd, style);
    this.expectEnvironmentEnd("proof");
    this.continueText();
    this.addBlocks([modelFactory.createComposite("\\qed")]);
    this.endLine();
  }

  /** The sign at its end stands behind the last words. */
  private continueText(): void {
    const last = this.lines.at(-1);
    // A line end before `\end{proof}` has already ended the last paragraph, so its line is opened
    // again to take the closing sign. Lines with a style, such as list items, and blocks that
    // stand alone stay closed.
    if (this.blocks.length > 0 || this.before !== "text" || !last || last.style) return;
    this.lines.pop();
    this.blocks = [...last.blocks];
  }

  private expectEnvironmentEnd(name: string): void {
    this.source.expect(environmentEnd);
    if (this.source.readEnvironmentName().name !== name) this.source.fail();
  }

  private readFloat(style: BlockStyle): void {
    this.source.take(/\s*\[[^\]]{0,500}\]/y);
    this.endLine();
    // While this is set, \caption puts its lines aside instead of writing them where it stands. If
    // the float can't be read, readOrKeep resets it.
    this.isInFloat = true;
    const lines = this.readApart(() => this.readUntil(environmentEnd, style));
    this.isInFloat = false;
    this.expectEnvironmentEnd("table");
    // The lines go in directly and not through pushLine, so they keep their own styles, and
    // `before` has to be set by hand.
    this.lines.push(...joinCaption(lines, this.caption));
    this.caption = undefined;
    this.before = "own line";
  }
}

/** The table with its caption, in the middle of a line. */
function joinCaption(lines: readonly LineModel[], caption: Caption | undefined): LineModel[] {
  // Without a caption there is nothing left to join. With one, the first table takes it and later
  // tables in the same float stay as they are, though their lines are centered too.
  let isJoined = caption === undefined;
  const joined = lines.map((line) => {
    if (!line.blocks.some(blockKinds.isLatexTable)) return line;
    const blocks = line.blocks.map((block) => {
      if (isJoined || !caption || !blockKinds.isLatexTable(block)) return block;
      isJoined = true;
      return addCaption(block, caption.lines, caption.isAbove);
    });
    return { ...line, blocks, style: centered };
  });
  // When the float has no table that could take the caption, its lines follow at the end, so its
  // words aren't lost.
  return isJoined || !caption ? joined : [...joined, ...caption.lines];
}

const withMathType = (line: LineModel, mathType: string): LineModel => ({
  ...line,
  blocks: line.blocks.map((block) => blockStyles.addStyle(block, "mathType", mathType)),
});

/**
 * Line breaks and line styles are lost here, which suits places that hold a single row of blocks,
 * such as an argument in a formula.
 */
const joinLines = (lines: readonly LineModel[]): readonly Block[] =>
  lines.flatMap(({ blocks }) => blocks);

/** Keys, widths and formulas have signs that text can't have. */
const isText = (group: string): boolean =>
  !/\\[a-z]+(?:width|height)\}$/.test(group) &&
  !/[_^&#]/.test(group.replace(/\\[\s\S]|\$[^$]*\$/g, ""));
