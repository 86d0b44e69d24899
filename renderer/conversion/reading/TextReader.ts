import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type {
  Block,
  BlockStyle,
  LineModel,
  TheoremDefinition,
  TheoremInfo,
} from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { argumentsInText, hasKeys, isForText, keyCounts } from "./commandArguments.ts";
import { typewriter } from "./commandEntries.ts";
import { takeAccentedLetter } from "./composedSymbols.ts";
import type { ItemMarks } from "./itemMarks.ts";
import { citationCommands, createRawLatex, createUnknown } from "./keptLatex.ts";
import type { LatexSource } from "./LatexSource.ts";
import { LineBuilder } from "./LineBuilder.ts";
import { latexCommands } from "./latexCommands.ts";
import type { Surroundings } from "./latexGrammar.ts";
import type { LabelTarget } from "./latexLabels.ts";
import type { PrintedWords } from "./latexLanguage.ts";
import { MathReader } from "./MathReader.ts";
import { toPrinted } from "./printedSigns.ts";
import { ReferenceReader } from "./ReferenceReader.ts";
import { TextEnvironmentReader } from "./TextEnvironmentReader.ts";

// LaTeX lets either sign end what the other has begun.
const inlineEnd = /\$|\\\)/y;
const displayEnd = /\$\$|\\\]/y;
const mathOpenings: Readonly<Record<string, { readonly end: RegExp; readonly isInline: boolean }>> =
  {
    $$: { end: displayEnd, isInline: false },
    "\\[": { end: displayEnd, isInline: false },
    $: { end: inlineEnd, isInline: true },
    "\\(": { end: inlineEnd, isInline: true },
  };
const mathOpening = /\$\$|\$|\\[[(]/y;
/** What begins a line of its own. */
const ownLine =
  /\$\$|\\\[|\\(?:begin|end|item|bibitem|chapter|section|subsection|subsubsection|tableofcontents|newpage|clearpage|bibliography)(?![a-zA-Z])/y;
/** Others than these are signs of their own, such as the one that keeps two words together. */
const blanks = /[ \t\n]+/y;
/** As the program writes the one inside a paragraph. */
const lineBreak = /~\\newline(?![a-zA-Z])[ \t]*/y;
/** The program writes empty lines around them, as around text. */
const floatStart = /\\begin\s*\{(?:table|tabular|longtable|figure)/y;
const groupEnd = /\}/y;
/** Its keys, behind what LaTeX says around it. */
const citation = /(?:\s*\[[^[\]]{0,500}\]){0,2}\s*\{([^{}]*)\}/y;

/** The classes of manuals have commands between bars as code. */
const namedCode = /\|(\\[a-zA-Z@]+)\|/y;
const paragraphEnd = /[ \t]*\n[ \t]*\n/y;
/** Each may have been read up to the end of the text. Behind so many, all the rest stays LaTeX. */
const mostBroken = 20;

/** What else the text says, and what the document has. */
export interface TextContext {
  /** The document's kinds of theorem, by the environments that they have here. */
  readonly theorems: ReadonlyMap<string, TheoremDefinition>;
  readonly labels: ReadonlyMap<string, LabelTarget>;
  readonly findCitation: Surroundings["findCitation"];
  readonly findLabel: Surroundings["findLabel"];
  readonly keepsDirection: boolean;
  readonly isItalic: boolean;
  readonly isNumbered: boolean;
  readonly theoremInfo: TheoremInfo | undefined;
  readonly hasChapters: boolean;
  /** Those without a number are no headings then, which all have one. */
  readonly hasNumberedHeadings: boolean;
  readonly isGerman: boolean;
  /** With all that is around its text, and no part of one. */
  readonly isDocument: boolean;
  /** The program has written all of it. */
  readonly isOwnDocument: boolean;
  readonly words: PrintedWords;
  readonly startItemMarks: () => ItemMarks;
  /** Text in one line; nothing when a part of it would stay LaTeX. */
  readonly read: (latex: string) => readonly Block[] | undefined;
  /** Said in front of the document for the list that stands in it. */
  readonly sourceFiles: string;
  /** The sources that the text lists itself; or those of a file, which may be missing. */
  readonly createBibliography: (file?: string) => readonly Block[] | undefined;
}

/** Text as long as this stays text, whatever stands beside it. */
const longText = 300;

/** Reads paragraphs with their styles, lists and sections; mathematics goes to its own reader. */
export class TextReader {
  readonly source: LatexSource;
  readonly context: TextContext;
  readonly math: MathReader;
  readonly output: LineBuilder;
  readonly references: ReferenceReader;
  readonly environments: TextEnvironmentReader;
  readonly itemMarks: ItemMarks;
  /** The words around are set so, as those of a theorem. */
  isItalic: boolean;
  private isInQuote = false;

  constructor(source: LatexSource, context: TextContext) {
    this.source = source;
    this.context = context;
    this.output = new LineBuilder(context.keepsDirection);
    this.itemMarks = context.startItemMarks();
    this.isItalic = context.isItalic;
    this.references = new ReferenceReader(source, this.output, context);
    this.environments = new TextEnvironmentReader(source, this);
    this.math = new MathReader(source, {
      findReference: (command) => this.references.find(command),
      getTagId: (label) => this.references.getTagId(label),
      readArgument: (style) => this.readInlineArgument(style),
      readUntil: (end) => joinLines(this.output.collect(() => this.readUntil(end, {}))),
    });
  }

  /** @param isWholeText nobody is typing it, so a paragraph whose braces don't match keeps no other out */
  readDocument(isWholeText: boolean): readonly LineModel[] {
    const { source } = this;
    let [broken, style] = [0, {}];
    while (!source.isAtEnd()) {
      const read = () => {
        style = this.readUntil(isWholeText ? paragraphEnd : /(?!)/y, style);
        if (source.sees(/\S/y)) source.fail();
        if (!source.isAtEnd()) this.readSpace(style);
      };
      if (isWholeText) {
        this.readOrKeep("", read, () => {
          broken += 1;
          if (broken < mostBroken) source.skipParagraph();
          else source.skipAll();
        });
      } else read();
    }
    this.output.endLine();
    return this.output.lines;
  }

  /** A blank line ends a paragraph; more of them are empty lines of the document. */
  private readSpace(style: BlockStyle): void {
    const { output, source } = this;
    const breaks = source.expect(blanks)[0].split("\n").length - 1;
    const isBeforeOwnLine = source.isAtEnd() || source.sees(ownLine);
    if (output.blocks.length > 0) {
      if (breaks < 2 && !isBeforeOwnLine) {
        output.addText(" ", style);
        return;
      }
      output.endLine();
    }
    // To documents of others, several blank lines are one
    if (this.context.isDocument && !this.context.isOwnDocument) return;
    // Other people leave a blank line between two blocks as well, where it means nothing
    if (breaks < 3 && !this.context.isOwnDocument) return;
    if (output.before === "start" || output.lineStyle.listType || source.isAtEnd()) return;
    const isBehindText = output.before === "text" || output.before === "float";
    const isBeforeText = !isBeforeOwnLine || source.sees(floatStart);
    const texts = Number(isBehindText) + Number(isBeforeText);
    for (let left = Math.floor((breaks - texts) / 2); left > 0; left -= 1) output.pushLine([]);
  }

  // What stays LaTeX

  private keepWithGroups(command: string): string {
    return this.source.keep(command, () => this.source.skipGroups());
  }

  /** Reads what `beginning` begins. When that fails, it stays LaTeX, and nothing of it is text. */
  readOrKeep(beginning: string, read: () => void, skip: () => void): void {
    let kept: string | undefined;
    this.output.keepIf(() => {
      kept = this.source.readOrKeep(beginning, read, skip) ?? undefined;
      return kept === undefined;
    });
    if (kept !== undefined) this.addRawLatex(kept);
  }

  /** Several lines of source stand alone. */
  addRawLatex(source: string): void {
    const isAlone = source.includes("\n") || source.startsWith("\\begin");
    if (isAlone) this.output.endLine();
    this.output.addBlocks([createRawLatex(source)]);
    if (isAlone) this.output.endLine();
  }

  /** The command or the beginning of an environment keeps its name and the braces behind it. What
   * stands in them is text, unless it has signs that text can't have. */
  addUnknown(beginning: string, style: BlockStyle): void {
    const { source } = this;
    // Plain TeX has the name of a file without braces
    const file = beginning === "\\input" && source.take(/\s*([^\s{}\\]+)/y)?.[1];
    if (file) {
      source.report(beginning);
      this.output.addBlocks([createUnknown(`\\input{${file}}`)]);
      return;
    }
    if (hasKeys.test(beginning)) {
      if (this.readCitation(beginning, style)) return;
      const reference = this.references.find(beginning);
      if (reference) {
        this.addStyled([reference], style);
        this.output.addText(this.references.part, style);
        return;
      }
      const kept = this.keepWithGroups(beginning).replace(/\s*\n\s*/g, " ");
      this.output.addBlocks([createUnknown(kept)]);
      return;
    }
    source.report(beginning);
    const option = source.take(/((?:\[[^[\]]{0,500}\]|<[^<>{}]*>)+)\s*(?=\{)/y)?.[1];
    let written =
      beginning +
      (option ?? source.take(/\{\}/y)?.[0] ?? "") +
      this.takeKeys(keyCounts.get(beginning) ?? 0);
    // A command alone is rather a width or a box of the environment than its text
    const isEnvironment = beginning.startsWith("\\begin");
    while (source.sees(/\{/y)) {
      const group = source.attempt(() => {
        const found = source.takeGroup();
        return isText(found) && !(isEnvironment && isCommand.test(found)) ? undefined : found;
      });
      if (group === undefined) {
        this.output.addBlocks([createUnknown(written), createUnknown("{")]);
        this.readGroup(style);
      }
      written = group === undefined ? "}" : written + group;
    }
    // On the page, too, a word behind it is no part of the name
    const isBeforeWord = /[a-z]$/i.test(written) && source.sees(/[a-z]/iy);
    this.output.addBlocks([createUnknown(isBeforeWord ? `${written} ` : written)]);
  }

  /** References, notes and raised text are set as the words beside them. */
  addStyled(blocks: readonly Block[], style: BlockStyle): void {
    const isPlain = Object.keys(style).length === 0;
    this.output.addBlocks(
      blocks.map((block) =>
        isPlain || !blockKinds.isRootCompositeBlockAsTextBlockProperty(block)
          ? block
          : { ...block, style: { ...style, ...block.style } },
      ),
    );
  }

  /**
   * Behind the command. "See" and a page have no place in a citation of the program, and stand as
   * text around it. False when the document lacks one of the works.
   */
  private readCitation(command: string, style: BlockStyle): boolean {
    const { output, source } = this;
    const keys = citationCommands.test(command) && source.look(citation)?.[1]?.split(",");
    const found = keys && this.context.findCitation?.(keys.map((key) => key.trim()));
    if (!found) return false;
    const notes: (readonly Block[])[] = [];
    while (source.take(/\s*\[/y)) {
      const lines = output.collect(() => this.readUntil(/\]/y, style));
      source.expect(/\]/y);
      notes.push(lines.flatMap(({ blocks }) => blocks));
    }
    source.skipGroup();
    const [before, behind] = [notes.at(-2) ?? [], notes.at(-1) ?? []];
    const write = (text: string) => modelFactory.createTextBlock(text, { style });
    this.addMixed(
      [
        ...(before.length > 0 ? [...before, write("\u00a0")] : []),
        found,
        ...(behind.length > 0 ? [write("\u00a0("), ...behind, write(")")] : []),
      ],
      style,
    );
    return true;
  }

  /** Text that has its style, and blocks that get it. */
  private addMixed(blocks: readonly Block[], style: BlockStyle): void {
    for (const block of blocks) {
      if (block.type) this.addStyled([block], style);
      else this.output.addExactText(block.text, block.style ?? {});
    }
  }

  /** The groups up to the last one that no text is made of. Long text between them stays text. */
  private takeKeys(least: number): string {
    const { source } = this;
    const groups: string[] = [];
    source.attempt(() => {
      while (source.sees(/\{/y)) groups.push(source.takeGroup());
      return undefined;
    });
    const last = groups.findLastIndex((group) => !isText(group));
    const keys = groups.slice(0, Math.max(last + 1, least)).join("");
    return keys.length < longText && source.takeText(keys) ? keys : "";
  }

  // Content

  /** Gives the style that holds there. */
  readUntil(end: RegExp, given: BlockStyle): BlockStyle {
    const { source } = this;
    let style = given;
    source.nested(() => {
      while (!source.isAtEnd() && !source.sees(end)) {
        const opening = source.take(mathOpening)?.[0];
        if (opening) this.readFormula(opening, style);
        else if (source.sees(blanks)) this.readSpace(style);
        else if (source.sees(/\{/y)) this.readGroup(style);
        else if (source.sees(/\\/y)) style = this.readCommand(style);
        else if (source.take(lineBreak)) {
          this.output.addBlocks([modelFactory.createComposite("\\line-break")]);
        } else {
          const code = source.take(namedCode)?.[1];
          if (code) {
            this.output.addExactText(code, { ...style, ...typewriter });
            continue;
          }
          // What ends a cell or an option may stand in the middle of a word
          const run = source.expect(/\|?(?:(?!~\\newline|\|\\)[^\\{}$ \t\n\]&])+|[|\]&]/uy)[0];
          this.output.addText(toPrinted(run, this.context.isGerman), style);
        }
      }
    });
    return style;
  }

  readGroup(style: BlockStyle): void {
    // An argument may also be one sign or a command alone
    if (!this.source.take(/\s*\{/y)) {
      const sign = this.source.take(/\s*([^\\{}$\s])/uy)?.[1];
      if (sign) this.output.addText(sign, style);
      else if (this.source.sees(/\s*\\/y)) {
        this.source.take(/\s+/y);
        this.readCommand(style);
      }
      return;
    }
    const { align } = this.output.lineStyle;
    this.itemMarks.within(() => {
      this.readUntil(groupEnd, style);
      this.source.expect(groupEnd);
    });
    const { align: changed, ...lineStyle } = this.output.lineStyle;
    if (changed !== align)
      this.output.set({ lineStyle: align ? { ...lineStyle, align } : lineStyle });
  }

  amongItalics(isItalic: boolean, read: () => void): void {
    const outer = this.isItalic;
    this.isItalic = isItalic;
    try {
      read();
    } finally {
      this.isItalic = outer;
    }
  }

  /** Behind "\enquote". Those within others have signs of their own. */
  readQuote(style: BlockStyle): void {
    const { isInQuote } = this;
    const isInner = this.source.take(/\*/y) !== null || isInQuote;
    const [open, close] = this.context.words.quotes[isInner ? 1 : 0];
    this.output.addText(open, style);
    this.isInQuote = !isInner;
    try {
      this.readGroup(style);
    } finally {
      this.isInQuote = isInQuote;
    }
    this.output.addText(close, style);
  }

  /** One argument without the lines around it, for mathematics and boxes. */
  private readInlineArgument(style: BlockStyle): readonly Block[] {
    const lines = this.output.collect(() => {
      // In a formula, the blank before its words is theirs
      if (this.source.sees(/\s*\{\s/y)) this.output.addExactText(" ", style);
      this.readGroup(style);
    }, "inline-only");
    return joinLines(lines);
  }

  readFormula(opening: string, style: BlockStyle): void {
    const { source } = this;
    const { end, isInline } = mathOpenings[opening] as (typeof mathOpenings)[string];
    if (opening === "$" && !source.hasFormula(end)) {
      // A single dollar is the sign of money.
      source.report(opening);
      this.output.addText(opening, style);
      return;
    }
    this.readOrKeep(
      opening,
      () => this.readMath(end, isInline, style),
      () => source.skipFormula(end),
    );
  }

  private readMath(end: RegExp, isInline: boolean, textStyle: BlockStyle): void {
    const isDisplayStyle = isInline && this.source.take(/\s*\\displaystyle(?![a-zA-Z])/y) !== null;
    const found = this.math.readDisplayed(!isInline || isDisplayStyle, () =>
      this.math.readLines(end),
    );
    this.source.expect(end);
    const { color, fontSize, mathType } = textStyle;
    const lines = mathType ? found.map((line) => withMathType(line, mathType)) : found;
    this.addArea(lines, isInline, {
      ...(color && { color }),
      ...(fontSize && { fontSize }),
      ...(isDisplayStyle && { mathModeType: "\\displaystyle" }),
    });
  }

  /** One whose signs stand elsewhere: in a table, its column has them. */
  readPlainFormula(end: RegExp): void {
    this.addArea(this.math.readLines(end), true, {});
  }

  addArea(lines: readonly LineModel[], isInline: boolean, style: BlockStyle): void {
    if (isInline && lines.every(({ blocks }) => blocks.length === 0)) return;
    const [drawing, ...others] = lines.flatMap(({ blocks }) => blocks);
    if (drawing && others.length === 0 && blockKinds.isDiagramBlock(drawing)) {
      // It needs no formula around it.
      if (isInline) this.output.addBlocks([drawing]);
      else this.output.pushCentered(drawing);
      return;
    }
    const definition = symbolRegistry.getCustomSymbolComponent("\\math-container");
    const area = [definition?.toModel?.("\\math-container", null, lines) ?? []].flat()[0];
    if (!area) return;
    const styled = Object.keys(style).length > 0 ? { ...area, style } : area;
    this.output.addBlocks([isInline ? ({ ...styled, displayMode: false } as Block) : styled]);
  }

  /** The style for what follows in the same group. */
  private readCommand(style: BlockStyle): BlockStyle {
    const { source } = this;
    const accented = takeAccentedLetter(source);
    if (accented) {
      this.output.addText(accented, style);
      return style;
    }
    const definitions = source.takeDefinitions();
    if (definitions) {
      this.itemMarks.define(definitions);
      return style;
    }
    const command = source.readCommandName();
    // Blanks behind a name only end it
    if (/[a-z]$/i.test(command)) source.take(/[ \t]*(?:\n(?![ \t]*\n)[ \t]*)?/y);
    if (command === "\\begin") {
      this.environments.read(style);
      return style;
    }
    let next = style;
    this.readOrKeep(
      command,
      () => {
        next = this.readNamed(command, style);
      },
      () => source.skipGroups(),
    );
    return next;
  }

  private readNamed(command: string, style: BlockStyle): BlockStyle {
    const read = latexCommands.get(command)?.text;
    if (read) return read(this, style, command) ?? style;
    this.readSymbol(command, style);
    return style;
  }

  /** A command that the registry has, or nobody. */
  readSymbol(command: string, style: BlockStyle): void {
    // One without a key is the program's own, which cites nothing yet.
    if (command === "\\cite" && !this.source.sees(/\s*\{\s*\}/y)) {
      this.addUnknown(command, style);
      return;
    }
    const info = symbolRegistry.getByName(command);
    if (info?.symbol && !info.type) {
      this.output.addText(info.symbol, style);
      return;
    }
    const definition = symbolRegistry.getCustomSymbolComponent(command);
    if (!info || !definition?.toModel) {
      // Other signs only space or join what stands around them.
      if (/[a-z]/i.test(command)) this.addUnknown(command, style);
      return;
    }
    const elements = Object.keys(definition.getModelMeta?.().elements ?? {});
    const count =
      argumentsInText.get(command) ?? (isForText(definition) ? elements.length : undefined);
    if (count !== undefined) {
      // Such as the page of a citation
      this.source.take(/\s*\[[^\]]{0,200}\](?=\s*\{)/y);
      const empty = modelFactory.createComposite(command);
      const args = Array.from({ length: count }, (_, index) => elements[index])
        .filter(() => this.source.sees(/\s*\{/y))
        .map((key) => {
          const place = key === undefined ? "text" : placeRules.kindInside(empty, key);
          return this.output.collect(() => this.readGroup({}), place);
        });
      this.addStyled(this.math.build(command, null, ...args), style);
      return;
    }
    this.readUnsigned(command);
  }

  /** Of a formula whose signs were forgotten, or needn't be there. */
  readUnsigned(command: string): void {
    this.addArea([modelFactory.createLineFromBlocks(this.math.readNamed(command))], true, {});
  }

  // Structure

  breakLine(command: string, style: BlockStyle): void {
    const { output, source } = this;
    source.take(/\*?(?:\s*\[[^\]]{0,500}\])?[ \t]*\n?/y);
    // A heading is one line, or each of them would have a number
    if (output.lineStyle.listType === "section") output.addText(" ", style);
    else if (output.blocks.length > 0) output.endLine();
    else if (command !== "\\par") output.pushLine([]);
  }

  /** It has a page of its own in a document, whose first one is there already. */
  readChapter(style: BlockStyle): void {
    const { output } = this;
    output.endLine();
    const last = output.lines.at(-1);
    if (this.context.isDocument && last && last.blocks[0]?.text !== "\\page-break") {
      output.addBlocks([modelFactory.createComposite("\\page-break")]);
    }
    this.readSection(-1, style);
  }

  /** @param depth from 0 for sections. Chapters push them down */
  readSection(depth: number, style: BlockStyle): void {
    const level = Math.max(0, this.context.hasChapters ? Math.min(depth + 1, 2) : depth);
    if (this.context.hasNumberedHeadings && this.source.take(/\s*\*/y)) {
      this.output.endLine();
      // As large as those beside it, and with their room
      const pSpacing = { before: 0.6, after: 0.6 };
      this.output.set({ lineStyle: { ...this.output.lineStyle, pSpacing } });
      this.readGroup({ ...style, isBold: true, ...(level === 0 && { fontSize: "\\large" }) });
      this.output.endLine();
      const { pSpacing: _room, ...lineStyle } = this.output.lineStyle;
      this.output.set({ lineStyle });
      return;
    }
    this.source.skipShortTitle();
    this.output.endLine();
    const { output, references } = this;
    const { lineStyle } = output;
    references.targetId = undefined;
    output.set({ lineStyle: { listType: "section", ...(level > 0 && { indentIndex: level }) } });
    this.readGroup(style);
    if (this.output.blocks.length > 0) this.output.endLine();
    else this.output.pushLine([]);
    output.set({ lineStyle });
    if (references.targetId) output.nameHeading(references.targetId);
  }

  startItem(style: BlockStyle): void {
    const isInList = this.output.lineStyle.listType !== undefined;
    if (!isInList && this.environments.isInKept) {
      this.addUnknown("\\item", style);
      return;
    }
    this.output.endItem();
    const { listTypeSkip: _skip, ...lineStyle } = this.output.lineStyle;
    // One with a mark of its own has no other
    const hasOwnMark = isInList && this.source.sees(/\s*\[/y);
    const isNumbered = lineStyle.listType === "order";
    this.source.take(/\s*\[\s*\]/y);
    const latex = isNumbered && !hasOwnMark ? this.itemMarks.next() : undefined;
    const mark = latex === undefined ? undefined : this.context.read(latex);
    const isMarked = hasOwnMark || mark;
    this.output.set({ lineStyle: isMarked ? { ...lineStyle, listTypeSkip: true } : lineStyle });
    this.source.take(/\s+/y);
    if (mark) {
      this.addMixed(mark, style);
      this.output.addText(" ", mark.at(-1)?.style ?? {});
      return;
    }
    if (!this.source.take(/\[/y)) {
      // Plain TeX has the mark in braces behind it
      if (!isInList && !this.source.sees(/\{/y)) this.output.addText("• ", style);
      return;
    }
    const isPlain = isInList ? isNumbered : this.context.isNumbered;
    this.readUntil(/\]/y, isPlain ? style : { ...style, isBold: true });
    this.source.expect(/\]/y);
    this.output.addText(" ", style);
  }
}

const withMathType = (line: LineModel, mathType: string): LineModel => ({
  ...line,
  blocks: line.blocks.map((block) => blockStyles.addStyle(block, "mathType", mathType)),
});

const joinLines = (lines: readonly LineModel[]): readonly Block[] =>
  lines.flatMap(({ blocks }) => blocks);

const isCommand = /^\{\s*\\[a-zA-Z]+\s*\}$/;

/** Keys, widths and formulas have signs that text can't have. */
const isText = (group: string): boolean =>
  !/\\[a-z]+(?:width|height)\}$/.test(group) &&
  !/[_^&#]/.test(group.replace(/\\[\s\S]|\$[^$]*\$/g, ""));
