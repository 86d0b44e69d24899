/*
 * Turns line models into LaTeX. `writeLines` walks the lines: the blocks of a line become one
 * string, which is then placed as a section, list item, line of mathematics or line of text, while
 * a `LatexWriteState` remembers what is still open. Composites write themselves through the symbol
 * registry and come back through `toLatexFromEditor`, so the walk is recursive: nested lines get a
 * state of their own but share the collector and headers of the conversion. `toLatex` puts the
 * collected definitions in front once the body is complete.
 */
import { blockStyles } from "../model/blockStyles.ts";
import { blockUtils } from "../model/blockUtils.ts";
import { modelQueries } from "../model/modelQueries.ts";
import { tagInfoVisibility } from "../model/tagInfoVisibility.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  LineAlign,
  LineModel,
  ListType,
  SingleBlock,
} from "../model/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type {
  BlockWrap,
  ConvertOptions,
  LatexOutput,
  LatexWriter,
  StylePair,
  WrapInfo,
} from "../symbols/types.ts";
import { ConvertedInfoCollector } from "./ConvertedInfoCollector.ts";
import { findStretchedDelimiters } from "./delimiterPairs.ts";
import { addNewLineStrAtEnd, surroundByLine } from "./latexLines.ts";
import { escapeMath, escapeText } from "./latexText.ts";
import { styleRangePartitioner } from "./styleRangePartitioner.ts";

/** What one walk over lines has written, and what it has to close. */
export interface LatexWriteState {
  /** The environments of the open lists, or what a subclass keeps in their place. */
  indents: string[];
  /**
   * Everything written so far. While it is empty, a line gets no separator in front.
   */
  currentStr: string;
  /**
   * The alignment whose environment is open; undefined when there is none.
   */
  align: LineAlign | undefined;
}

interface LineOptions {
  readonly normalLinePrefix?: string;
  /**
   * Leaves several lines of mathematics without the array that would otherwise enclose them.
   */
  readonly ignoreWrapMultiline?: boolean;
}

/**
 * Indexed by the indent of a section line, from 0 to 2.
 */
const sectionCommands = ["\\section", "\\subsection", "\\subsubsection"];

/**
 * Writes lines as LaTeX: their lists, sections, alignment and styled runs. Composites write
 * themselves and call back for their elements. Other formats are subclasses that replace single
 * steps, inside composites too.
 */
export class LatexConverter implements LatexWriter {
  getTextType(): NonNullable<ConvertOptions["textType"]> {
    return "plain";
  }

  /** A whole conversion, with the definitions that its parts need in front. */
  toLatex(lines: readonly LineModel[], given: ConvertOptions): string {
    const convertedInfo = new ConvertedInfoCollector();
    // A given map is used as it is, not copied: its entries are written too, and its owner sees
    // those that are added.
    const headers = given.headers ?? new Map<string, string>();
    const options: ConvertOptions = {
      ...given,
      convertedInfo,
      headers,
      mathType: "mathjax",
      textType: this.getTextType(),
    };
    // Has to come before the two reads below, as composites report what they need only while they
    // are written.
    const body = this.writeLines(lines, options);
    const theorems = convertedInfo.getTheoremDefinition();
    const definitions = [...headers.values()].join("\n");
    // An empty part leaves no blank lines behind: without theorems, a definition D and a body B
    // give D, a line break and B.
    return (theorems && `${theorems}\n\n`) + (definitions && `${definitions}\n`) + body;
  }

  /** An element of a composite, as part of a conversion that runs. */
  toLatexFromEditor(
    editor: EditorModel | undefined,
    options: ConvertOptions,
    lineOptions?: LineOptions,
  ): string {
    // A missing element counts as one without lines and gives no text.
    return this.writeLines(editor?.lines ?? [], options, lineOptions);
  }

  private writeLines(
    lines: readonly LineModel[],
    options: ConvertOptions,
    { normalLinePrefix = "", ignoreWrapMultiline }: LineOptions = {},
  ): string {
    const state: LatexWriteState = { indents: [], currentStr: "", align: undefined };
    // The flag is for the lines of this level only. Their tags are written with `options`, their
    // blocks with `inner`; otherwise lines nested in a composite would get "\notag" too.
    const inner = options.noTagOnLineFirstLevel
      ? { ...options, noTagOnLineFirstLevel: false }
      : options;
    for (const [index, line] of lines.entries()) {
      const text = normalLinePrefix + this.writeBlocks(line, inner) + writeTag(line, options);
      const listType = blockStyles.getLineStyle(line, "listType");
      // Lists and sections must not start inside an alignment environment. A line with the list
      // type "none" closes it as well, and `toLatexTextLine` then opens the one it needs.
      if (listType && state.align) this.handleLineAlign(state, undefined);
      if (listType === "section") this.processSection(line, text, state);
      else if (listType && listType !== "none") this.processListItem(line, text, listType, state);
      else if (options.inMathExpression) this.toLatexMathLine(text, state);
      else this.toLatexTextLine(line, text, state, lines[index - 1], options);
    }
    // What is still open at the end has to be closed here, or the environments would not balance.
    if (state.align) this.handleLineAlign(state, undefined);
    state.currentStr += this.popAllIndents(state);
    // A single line of mathematics can stand as it is; from two on, the "\\" between them needs an
    // array around it.
    if (!options.inMathExpression || lines.length < 2 || ignoreWrapMultiline) {
      return state.currentStr;
    }
    // An array sets its cells in the smaller text style, so a displayed formula has to ask for
    // display style in its column.
    const columns = options.displayMode ? "{>{\\displaystyle}l}" : "l";
    return surroundByLine(state.currentStr, ` \\begin{array}{${columns}}`, "\\end{array}");
  }

  // Lines

  protected toLatexTextLine(
    line: LineModel,
    text: string,
    state: LatexWriteState,
    previous: LineModel | undefined,
    options: ConvertOptions,
  ): void {
    // Chosen before lists are closed but written after them, so it stands between the end of a
    // list and the new text.
    let separator = state.currentStr && this.getNewLine(options);
    state.currentStr += this.popAllIndents(state);
    const align = getAlign(line);
    if (align !== state.align) {
      // The commands of an environment end with a line break of their own.
      separator = "";
      this.handleLineAlign(state, align);
    }
    const isAlone = modelQueries.isSingeLineBlockInLine;
    // Next to a line that holds nothing but a line block, one line break is enough. This comes
    // last because it also replaces the empty separator of a change in alignment.
    if (isAlone(line) || (previous && isAlone(previous))) separator = "\n";
    // A blank line takes no argument, so the text needs protection only behind "\\".
    const protectedText = separator.startsWith("\\") ? protectLineStart(text) : text;
    state.currentStr += separator + protectedText;
  }

  /** LaTeX has no aligned lines inside mathematics. */
  private toLatexMathLine(text: string, state: LatexWriteState): void {
    // The line break does not help against a "[" that follows, since "\\" looks past it. The lines
    // a and [b] become a\\ and {}[b].
    state.currentStr += state.currentStr ? `\\\\\n${protectLineStart(text)}` : text;
  }

  /**
   * A blank line begins a new paragraph; "\\" only breaks the line within one.
   */
  protected getNewLine({ newLineUsingBackSlash }: ConvertOptions): string {
    return newLineUsingBackSlash ? "\\\\" : "\n\n";
  }

  /**
   * Closes the old environment, then opens the new one; undefined only closes. `state.align` is
   * set last because the closing command is still made from the old value.
   */
  protected handleLineAlign(state: LatexWriteState, align: LineAlign | undefined): void {
    if (state.align === align) return;
    const append = (text: string) => {
      state.currentStr = `${addNewLineStrAtEnd(state.currentStr, text)}\n`;
    };
    if (state.align) append(`\\end{${blockStyles.lineStyleToLatex("align", state.align)}}`);
    if (align) append(`\\begin{${blockStyles.lineStyleToLatex("align", align)}}`);
    state.align = align;
  }

  protected processListItem(
    line: LineModel,
    text: string,
    listType: ListType,
    state: LatexWriteState,
  ): void {
    const name = blockStyles.lineStyleToLatex("listType", listType);
    // Counts from 0 like the indent, and is -1 while no list is open. A first item with indent 0
    // therefore opens a list.
    const depth = state.indents.length - 1;
    const indent = blockStyles.getLineTempOrStoreIndent(line, 0);
    if (depth < indent) {
      state.currentStr += `\n\\begin{${name}}`;
      state.indents.push(name);
    } else {
      // With three open lists, depth is 2; an item with indent 0 closes two of them and goes on in
      // the outermost.
      if (depth > indent) state.currentStr += this.popAllIndents(state, depth - indent);
      const current = state.indents.at(-1);
      // Another kind of list at the same depth: one ends and the other begins. The name is
      // replaced and not pushed, so the depth stays right.
      if (current !== name) {
        state.currentStr += `\n\\end{${current}}\n\\begin{${name}}`;
        state.indents[state.indents.length - 1] = name;
      }
    }
    // A line that skips its mark becomes a further paragraph of the item before it.
    if (blockStyles.getLineStyle(line, "listTypeSkip")) state.currentStr += `\n\n${text}`;
    else state.currentStr += `\n\\item ${protectLineStart(text)}`;
  }

  /** Closes so many of the open lists, innermost first; all without a number. */
  protected popAllIndents(state: LatexWriteState, count = state.indents.length): string {
    // `splice` also takes the names out of the state, so text and state can't disagree. With a, b
    // and c open, a count of 2 closes c, then b, and leaves a; a count of 0 closes nothing.
    return state.indents
      .splice(state.indents.length - count)
      .reverse()
      .map((name) => `\n\\end{${name}}`)
      .join("");
  }

  protected processSection(line: LineModel, text: string, state: LatexWriteState): void {
    // Deeper levels are written as the lowest one: an indent of 5 gives "\subsubsection".
    const level = Math.min(blockStyles.getLineTempOrStoreIndent(line, 0), 2);
    state.currentStr += `${this.popAllIndents(state)}\n${sectionCommands[level]}{${text}}`;
  }

  // The blocks of a line

  private writeBlocks({ blocks }: LineModel, options: ConvertOptions): string {
    const isMath = Boolean(options.inMathExpression);
    // Only mathematics has delimiters that grow with their content. The partitioner gets the pairs
    // as well, and the set tells for a single block whether it belongs to one.
    const delimiters = isMath ? findStretchedDelimiters(blocks) : [];
    const stretched = new Set(delimiters.flat());
    const wrapBlocks = styleRangePartitioner.wrap(blocks, delimiters);
    // A list and not one string, because later steps look at the last piece to see what they would
    // follow.
    let pieces: string[] = [];
    const add = (piece: string) => {
      // Empty pieces are left out, so the last one is really the text in front.
      if (piece) pieces.push(piece);
    };
    for (const [blockIndex, wrap] of wrapBlocks.entries()) {
      const { block } = wrap;
      add(isMath ? this.openMathStyles(wrap) : this.openTextStyles(wrap, options));
      if (block.type === "composite" || block.type === "single") {
        // LaTeX refuses a second superscript behind a prime sign
        if (blockUtils.isPowerIndex(block) && endsWithPrime.test(pieces.at(-1) ?? "")) add("{}");
        // A composite sees what stands before it and may answer with `arrStr`, which replaces the
        // whole list; that is how it can change earlier pieces. An answer without text adds
        // nothing.
        const position = { latexArray: pieces, blockIndex, wrapBlocks };
        const output = this.writeNonText(block, options, position, stretched.has(blockIndex));
        // Together, the signs of two formulas would begin a displayed one
        if (typeof output === "string" && output.startsWith("$") && pieces.at(-1)?.endsWith("$")) {
          add("{}");
        }
        if (typeof output === "string") add(output);
        else if (output?.arrStr) pieces = [...output.arrStr];
      } else if (block.type === "unknown-command") add(block.text.replace(/[a-z]$/i, "$& "));
      else if (isMath) add(this.processTextForMathMode(pieces, block.text, options));
      else add(this.processTextForTextMode(pieces, block.text));
      // `closeBraceTotal` says how many braces end behind this block. In mathematics these are
      // plain braces in subclasses too; for text, a subclass can replace the closing.
      add(isMath ? "}".repeat(wrap.closeBraceTotal) : this.closeTextStyles(wrap));
    }
    const text = pieces.join("");
    // A node's text that begins with one hyphen would be read as an option
    return !isMath && options.tikzNode && /^\s*-(?!-)/.test(text)
      ? text.replace("-", "\\mbox{-}")
      : text;
  }

  private openMathStyles({ styles }: BlockWrap): string {
    return styles.map(openStyle).join("");
  }

  /**
   * Belongs together with `closeTextStyles`: a subclass that opens something other than one brace
   * for each style has to replace both.
   */
  protected openTextStyles({ styles }: BlockWrap, _options: ConvertOptions): string {
    return styles.map(openStyle).join("");
  }

  protected closeTextStyles({ closeBraceTotal }: BlockWrap): string {
    return "}".repeat(closeBraceTotal);
  }

  private writeNonText(
    block: CompositeBlock | SingleBlock,
    options: ConvertOptions,
    position: WrapInfo,
    isStretched: boolean,
  ): LatexOutput {
    const definition = symbolRegistry.getCustomSymbolComponent(block.text);
    // Stops the whole conversion, so that no text comes out from which a symbol is silently
    // missing.
    if (!definition) throw new Error("could not found composite block info");
    // LaTeX accepts "\middle" only between "\left" and "\right". Outside a pair the definition
    // gets a marked copy of the block, and the model itself stays unchanged.
    if (block.text === "\\middle|" && !isStretched) {
      const middle: Block = { ...block, ___normal: true } as Block;
      return definition.toLatex?.(middle as CompositeBlock, options, this, position);
    }
    // Hands over `this`, so elements of the composite are written by the subclass that runs the
    // conversion.
    const output = definition.toLatex?.(block, options, this, position);
    // A "\left" without its "\right" is an error in LaTeX, so a bracket without a partner loses
    // the command. If its output is not a string, nothing is written.
    if (!definition.isBracket || isStretched) return output;
    return typeof output === "string" ? toNaturalSize(output) : undefined;
  }

  protected processTextForTextMode(pieces: readonly string[], text: string): string {
    return escapeText(text, pieces.at(-1));
  }

  private processTextForMathMode(
    pieces: readonly string[],
    text: string,
    options: ConvertOptions,
  ): string {
    // A letter behind a command would become part of its name
    const last = pieces.at(-1);
    // Behind \alpha the letter x becomes " x". Behind a blank, a line break or an opening brace
    // nothing can join, so no space is added; elsewhere one does no harm, as mathematics ignores
    // it.
    const isJoining = last !== undefined && !/[ \n{]$/.test(last);
    return (isJoining ? " " : "") + escapeMath(text, options);
  }
}

/**
 * Matches one or more primes in a superscript with a blank behind it, such as ^{\prime\prime} and
 * a space, at the very end of a piece.
 */
const endsWithPrime = /\^\{(\\(back)?prime)+\} $/;

/** Text that is set from edge to edge needs no environment. */
function getAlign(line: LineModel): LineAlign | undefined {
  const align = blockStyles.getLineStyle(line, "align");
  return align === "left" || align === "justify" ? undefined : align;
}

function writeTag(line: LineModel, options: ConvertOptions): string {
  // Comes first, so a line whose tag is not to be shown gets "\notag" even if it has a custom tag.
  if (options.noTagOnLineFirstLevel && !tagInfoVisibility.shouldShowTagInfo(line)) {
    return " \\notag";
  }
  const { tagName, type } = line.tagInfo ?? {};
  // A custom tag A1 gives \tag{A1}. For other types nothing is written here.
  return type === "custom" ? ` \\tag{${escapeText(String(tagName ?? ""))}}` : "";
}

/** Behind "\\" and "\item" LaTeX reads "[" and "*" as an argument. */
function protectLineStart(text: string): string {
  // The empty group prints nothing but ends the search for an argument: [a] becomes {}[a].
  return /^\s*[[*]/.test(text) ? `{}${text}` : text;
}

function openStyle({ key, value }: StylePair): string {
  const command = blockStyles.styleToLatex(key, value);
  // This key's command is a switch that holds until its group ends, whereas the others take the
  // text as an argument. Both forms open exactly one brace, which the closing side counts on.
  return key === "mathModeType" ? `{${command} ` : `${command}{`;
}

/** Alone, "<" and ">" would be signs of a relation. */
const angles: Readonly<Record<string, string>> = { "<": "\\langle ", ">": "\\rangle " };

/**
 * Gives the bare sign: \left( becomes (, and \left< becomes \langle. The dot stands for an
 * invisible delimiter and would be printed without its command, so it gives nothing. The lookahead
 * spares longer names such as \leftarrow.
 */
function toNaturalSize(delimiter: string): string {
  const sign = delimiter.replace(/^\\(left|right)(?![a-z])/, "");
  if (sign.trim() === ".") return "";
  return angles[sign.trim()] ?? sign;
}
