import { writeLatexOption } from "../../math-composites/latexArguments.ts";
import { logService } from "../../model/environment/logService.ts";
import { getShownLine } from "../../model/numbering/getShownLine.ts";
import { LineNumberingTracker } from "../../model/numbering/LineNumberingTracker.ts";
import { getWrittenNumbers } from "../../model/numbering/writtenNumbers.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  LineAlign,
  LineModel,
  ListType,
  SingleBlock,
} from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { listBullets } from "../../model/styles/listBullets.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type {
  BlockWrap,
  ConvertOptions,
  LatexOutput,
  LatexWriter,
  StylePair,
  TextType,
  WrapInfo,
} from "../../symbols/types.ts";
import { keptSource } from "../keptSource.ts";
import { ConvertedInfoCollector } from "./ConvertedInfoCollector.ts";
import { findStretchedDelimiters } from "./delimiterPairs.ts";
import { canBeSet } from "./keptDefinitions.ts";
import { isNote } from "./latexFloats.ts";
import { addNewLineStrAtEnd, surroundByLine } from "./latexLines.ts";
import { latexReferences } from "./latexReferences.ts";
import { findDefinitions } from "./latexSignDefinitions.ts";
import { escapeMath, escapeText, findRareSigns } from "./latexText.ts";
import { styleRangePartitioner } from "./styleRangePartitioner.ts";
import { findLooseBraces, tornLatex } from "./tornLatex.ts";

/** What one walk over lines has written, and what it has to close. */
export interface LatexWriteState {
  /** The environments of the open lists, or what a subclass keeps in their place. */
  indents: string[];
  /** By level, how many items of the open list LaTeX has numbered. */
  numbered: number[];
  currentStr: string;
  /** Of the lines that stand in one environment. */
  align: LineAlign | "quote" | undefined;
}

interface LineOptions {
  readonly normalLinePrefix?: string;
  readonly ignoreWrapMultiline?: boolean;
}

/** What the reader makes of "\pmod". */
const modulus = /\\ \\ (?:\\left)?\(\\bmod \\, ([^()]*?)(?:\\right)?\)/g;

const sectionCommands = ["\\section", "\\subsection", "\\subsubsection"];

/**
 * Writes lines as LaTeX: their lists, sections, alignment and styled runs. Composites write
 * themselves and call back for their elements. Other formats are subclasses that replace single
 * steps, inside composites too.
 */
export class LatexConverter implements LatexWriter {
  getTextType(): TextType {
    return "plain";
  }

  /** A whole conversion, with the definitions that its parts need in front. */
  toLatex(lines: readonly LineModel[], given: ConvertOptions): string {
    const convertedInfo = new ConvertedInfoCollector();
    const headers = given.headers ?? new Map<string, string>();
    const options: ConvertOptions = {
      ...given,
      convertedInfo,
      headers,
      mathType: "mathjax",
      textType: this.getTextType(),
    };
    const body = tornLatex.mend(this.writeLines(lines, options));
    if (options.textType === "latex-latex") {
      for (const [command, definition] of findDefinitions(body)) headers.set(command, definition);
      for (const definition of convertedInfo.kept.write(body)) options.definitions?.add(definition);
      if (/\\(?:sub)*section[[{]/.test(body) && latexReferences.hasPlainSections(options)) {
        headers.set("secnumdepth", "\\setcounter{secnumdepth}{0}");
      }
      const level = /\d/.exec(options.pageSettings?.mathTags?.autoNumberingType ?? "")?.[0];
      if (level && /\\begin\{(?:equation|align|gather|multline)\}/.test(body)) {
        const heading = `${"sub".repeat(Number(level) - 1)}section`;
        headers.set("numberwithin", `\\numberwithin{equation}{${heading}}`);
      }
      const lost = findLostPages(body);
      if (lost.length > 0) {
        options.omissions?.add(`No \\label stands for ${lost.join(", ")}: LaTeX prints "??".`);
      }
      const unknown = [...findRareSigns(body)].flatMap(([sign, text]) => (text ? [] : sign));
      if (unknown.length > 0) {
        options.omissions?.add(`pdfLaTeX has no signs for ${unknown.join(" ")}.`);
      }
    }
    const theorems = convertedInfo.getTheoremDefinition();
    const definitions = [...headers.values()].join("\n");
    return (theorems && `${theorems}\n\n`) + (definitions && `${definitions}\n`) + body;
  }

  /** An element of a composite, as part of a conversion that runs. */
  toLatexFromEditor(
    editor: EditorModel | undefined,
    options: ConvertOptions,
    lineOptions?: LineOptions,
  ): string {
    return this.writeLines(editor?.lines ?? [], options, lineOptions);
  }

  private writeLines(
    lines: readonly LineModel[],
    options: ConvertOptions,
    { normalLinePrefix = "", ignoreWrapMultiline }: LineOptions = {},
  ): string {
    const state: LatexWriteState = { indents: [], numbered: [], currentStr: "", align: undefined };
    const inner = options.noTagOnLineFirstLevel
      ? { ...options, noTagOnLineFirstLevel: false }
      : options;
    const numbering = new LineNumberingTracker();
    for (const index of lines.keys()) {
      const line = withShownLevel(lines, index, options);
      const number = getNumber(line, numbering);
      const text = normalLinePrefix + this.writeBlocks(line, inner) + writeTag(line, options);
      const listType = blockStyles.getLineStyle(line, "listType");
      if (options.newLineUsingBackSlash && !options.inMathExpression) {
        const item = writeMark(line, number) + text;
        this.toLatexTextLine({ ...line, style: undefined }, item, state, undefined, options);
        continue;
      }
      if (listType && state.align) {
        this.handleLineAlign(state, undefined);
        // Lists and sections begin with a line end themselves; two would be an empty line
        state.currentStr = state.currentStr.trimEnd();
      }
      if (listType === "section") this.processSection(line, text, state, options);
      else if (listType && listType !== "none") {
        this.processListItem(line, text, listType, state, number);
      } else if (options.inMathExpression) this.toLatexMathLine(text, state);
      else this.toLatexTextLine(line, text, state, lines[index - 1], options);
    }
    if (state.align) this.handleLineAlign(state, undefined);
    state.currentStr += this.popAllIndents(state);
    if (!options.inMathExpression || lines.length < 2 || ignoreWrapMultiline) {
      return state.currentStr;
    }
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
    let separator = state.currentStr && this.getNewLine(options);
    state.currentStr += this.popAllIndents(state);
    const align = getAlign(line);
    if (align !== state.align) {
      // An empty line behind an environment is one more than its own end
      separator = text || align ? "" : "\n";
      // Nor is the line end before one an empty line
      const isBehindEmpty = previous?.blocks.length === 0 && !state.align && state.currentStr;
      if (align && isBehindEmpty) state.currentStr += "\n";
      this.handleLineAlign(state, align);
    }
    const isBroken = separator.startsWith("\\");
    if (!isBroken && (isAlone(line) || (previous && isAlone(previous)))) separator = "\n";
    const content = align ? beginText(text) : text;
    state.currentStr += separator + (isBroken ? protectLineStart(content) : content);
  }

  /** LaTeX has no aligned lines inside mathematics. */
  private toLatexMathLine(text: string, state: LatexWriteState): void {
    state.currentStr += state.currentStr ? `\\\\\n${protectLineStart(text)}` : text;
  }

  protected getNewLine({ newLineUsingBackSlash }: ConvertOptions): string {
    return newLineUsingBackSlash ? "\\\\" : "\n\n";
  }

  protected handleLineAlign(state: LatexWriteState, align: LatexWriteState["align"]): void {
    if (state.align === align) return;
    const append = (text: string) => {
      state.currentStr = `${addNewLineStrAtEnd(state.currentStr, text)}\n`;
    };
    const toName = (value: typeof align) =>
      value === "quote" ? value : blockStyles.lineStyleToLatex("align", value);
    if (state.align) append(`\\end{${toName(state.align)}}`);
    if (align) append(`\\begin{${toName(align)}}`);
    state.align = align;
  }

  protected processListItem(
    line: LineModel,
    text: string,
    listType: ListType,
    state: LatexWriteState,
    number?: string,
  ): void {
    const depth = state.indents.length - 1;
    const indent = blockStyles.getLineStyle(line, "indentIndex", 0);
    const kind = listBullets.isOrderListType(listType, indent) ? "order" : "unorder";
    const name = blockStyles.lineStyleToLatex("listType", kind);
    const { length } = state.currentStr;
    if (depth < indent) {
      state.currentStr += `\n\\begin{${name}}`;
      state.indents.push(name);
      state.numbered[indent] = 0;
    } else {
      if (depth > indent) state.currentStr += this.popAllIndents(state, depth - indent);
      const current = state.indents.at(-1);
      // One that counts anew is another list
      if (current !== name || line.style?.listItemResetIndex === 0) {
        state.currentStr += `\n\\end{${current}}\n\\begin{${name}}`;
        state.indents[state.indents.length - 1] = name;
        state.numbered[indent] = 0;
      }
    }
    const isSkipped = blockStyles.getLineStyle(line, "listTypeSkip");
    // A list begins with an item, at least with one that has no mark
    if (isSkipped && /\\begin\{\w+\}$/.test(state.currentStr.slice(length))) {
      state.currentStr += `\n\\item[] ${text}`;
    } else if (isSkipped) state.currentStr += `\n\n${text}`;
    else {
      const item = text.replace(/^\n(?=\\begin)/, "");
      const count = state.numbered[indent] ?? 0;
      // LaTeX would give it another number
      const isOther = number && number !== listBullets.getOrderNumber(indent, count);
      if (!isOther) state.numbered[indent] = count + 1;
      const mark = isOther ? writeLatexOption(escapeText(number)) : "";
      state.currentStr += `\n\\item${mark} ${beginText(protectLineStart(item))}`;
    }
  }

  /** Closes so many of the open lists, innermost first; all without a number. */
  protected popAllIndents(state: LatexWriteState, count = state.indents.length): string {
    return state.indents
      .splice(state.indents.length - count)
      .reverse()
      .map((name) => `\n\\end{${name}}`)
      .join("");
  }

  protected processSection(
    line: LineModel,
    text: string,
    state: LatexWriteState,
    options: ConvertOptions,
  ): void {
    const level = Math.min(blockStyles.getLineStyle(line, "indentIndex", 0), 2);
    const label = latexReferences.writeLabel("sections", line.id, options);
    // The table of contents takes the heading without its notes
    const blocks = line.blocks.filter((block) => !isNote(block));
    const hasNotes = blocks.length < line.blocks.length;
    const short = hasNotes ? writeLatexOption(this.writeBlocks({ ...line, blocks }, options)) : "";
    const command = `${sectionCommands[level]}${short}{${text}}${label}`;
    state.currentStr += `${this.popAllIndents(state)}\n${command}`;
  }

  // The blocks of a line

  private writeBlocks({ blocks }: LineModel, options: ConvertOptions): string {
    const isMath = Boolean(options.inMathExpression);
    const delimiters = isMath ? findStretchedDelimiters(blocks) : [];
    const stretched = new Set(delimiters.flat());
    const styled = isMath ? blocks : blocks.map(withoutOwnStyle);
    const wrapBlocks = styleRangePartitioner.wrap(styled, delimiters);
    const looseBraces = findLooseBraces(styled);
    let pieces: string[] = [];
    let lastClosing: number | undefined;
    const add = (piece: string) => {
      if (piece) pieces.push(piece);
    };
    for (const [blockIndex, wrap] of wrapBlocks.entries()) {
      const { block } = wrap;
      const opening = isMath ? this.openMathStyles(wrap) : this.openTextStyles(wrap, options);
      const before = wrapBlocks[blockIndex - 1]?.block;
      add(endArguments(before, opening));
      if (block.type === "composite" || block.type === "single") {
        // LaTeX refuses a second superscript behind a prime sign
        if (blockUtils.isPowerIndex(block) && endsWithPrime.test(pieces.at(-1) ?? "")) add("{}");
        const position = { latexArray: pieces, blockIndex, wrapBlocks };
        const output = this.writeOrName(block, options, position, stretched.has(blockIndex));
        // Together, the signs of two formulas would begin a displayed one
        if (typeof output === "string" && output.startsWith("$") && pieces.at(-1)?.endsWith("$")) {
          add("{}");
        }
        if (typeof output === "string") add(isMath ? output : guardContent(block, output, options));
        else if (output?.arrStr) pieces = [...output.arrStr];
      } else if (looseBraces.has(block)) add(block.text.replace(/[{}]/g, "\\$&"));
      else if (block.type === "unknown-command") {
        const isBeforeBrace = wrapBlocks[blockIndex + 1]?.block.text === "{";
        const isPlain =
          options.textType !== "latex-latex" || canBeSet(block.text, isMath, isBeforeBrace);
        const source = isPlain
          ? block.text.replace(/[a-z]$/i, "$& ")
          : writeKept(block.text.trim());
        add(options.convertedInfo ? tornLatex.markHalf(source) : source);
        options.convertedInfo?.addKept(block.text, false);
      } else if (isMath) add(this.processTextForMathMode(pieces, block, options));
      else {
        const text = this.processTextForTextMode(pieces, block.text);
        // One that nothing closes would be an option of the command before it, up to the end
        if (before?.type === "unknown-command" && /^\s*\[/.test(text)) {
          lastClosing ??= wrapBlocks.findLastIndex((one) => one.block.text.includes("]"));
          if (lastClosing < blockIndex) add("\\relax ");
        }
        add(text);
      }
      add(isMath ? "}".repeat(wrap.closeBraceTotal) : this.closeTextStyles(wrap));
    }
    const text = pieces.join("");
    if (isMath) return text.replace(modulus, "\\pmod{$1}");
    // A node's text that begins with one hyphen would be read as an option
    return options.tikzNode && /^\s*-(?!-)/.test(text) ? text.replace("-", "\\mbox{-}") : text;
  }

  private openMathStyles({ styles }: BlockWrap): string {
    return styles.map(openStyle).join("");
  }

  protected openTextStyles({ styles }: BlockWrap, _options: ConvertOptions): string {
    return styles.map(openStyle).join("");
  }

  protected closeTextStyles({ closeBraceTotal }: BlockWrap): string {
    return "}".repeat(closeBraceTotal);
  }

  /** One block that can't be written keeps no document in. */
  private writeOrName(...args: Parameters<LatexConverter["writeNonText"]>): LatexOutput {
    const [block, { omissions }, { wrapBlocks }] = args;
    if (!omissions) return this.writeNonText(...args);
    try {
      return this.writeNonText(...args);
    } catch (error) {
      logService.error(error);
      const words = wrapBlocks.map((wrap) => (wrap.block.type ? " " : wrap.block.text)).join("");
      const place = words.trim() && ` in the line "${words.trim().slice(0, 60)}"`;
      omissions.add(`A block of the type "${block.text}"${place} could not be converted.`);
      return "(?)";
    }
  }

  private writeNonText(
    block: CompositeBlock | SingleBlock,
    options: ConvertOptions,
    position: WrapInfo,
    isStretched: boolean,
  ): LatexOutput {
    const definition = symbolRegistry.getCustomSymbolComponent(block.text);
    if (!definition) throw new Error(`could not found composite block info: ${block.text}`);
    if (block.text === "\\middle|" && !isStretched) {
      const middle: Block = { ...block, ___normal: true } as Block;
      return definition.toLatex?.(middle as CompositeBlock, options, this, position);
    }
    const output = definition.toLatex?.(block, options, this, position);
    if (block.text === "\\raw-latex" && typeof output === "string") {
      const { inMathExpression, textType } = options;
      if (textType === "latex-latex" && !canBeSet(output, Boolean(inMathExpression), false)) {
        return keptSource.write(output);
      }
      options.convertedInfo?.addKept(output, true);
      if (options.convertedInfo) return tornLatex.markSource(output);
    }
    if (!definition.isBracket || isStretched) return output;
    return typeof output === "string" ? toNaturalSize(output) : undefined;
  }

  protected processTextForTextMode(pieces: readonly string[], text: string): string {
    return escapeText(text, pieces.at(-1));
  }

  private processTextForMathMode(
    pieces: readonly string[],
    { style, text }: Block,
    options: ConvertOptions,
  ): string {
    // A letter behind a command would become part of its name
    const last = pieces.at(-1);
    const isJoining = last !== undefined && !/[ \n{()[\]]$/.test(last);
    return (isJoining ? " " : "") + escapeMath(text, options, style?.mathType);
  }
}

/** Notes and ends of lines stand outside styles: underlined, LaTeX doesn't take them. */
const withoutOwnStyle = (block: Block): Block =>
  isNote(block) || (block.type && block.text === "\\line-break")
    ? { ...block, style: undefined }
    : block;

/** The command that underlines reads word by word, also the options of a picture. It and those for
 * styles take the cells of a matrix for those of a table around it. */
const guardContent = ({ style }: Block, output: string, { textType }: ConvertOptions): string => {
  if (textType !== "latex-latex" || !style) return output;
  const isInline = style.textDecoration || /^(?:\$|\\\()/.test(output);
  const isSplit = /(?<!\\)&/.test(output) || (style.textDecoration && isPicture.test(output));
  return isInline && isSplit ? `{${output}}` : output;
};
/** Kept references to pages, whose labels have become blocks with names of their own. */
function findLostPages(body: string): readonly string[] {
  const labels = new Set(Array.from(body.matchAll(/\\label\{([^{}]*)\}/g), ([, name]) => name));
  const references = [...body.matchAll(/\\(?:v?page|name)ref\*?\{([^{}]*)\}/g)];
  const lost = references.filter(([, name]) => !labels.has(name));
  return [...new Set(lost.map(([reference]) => reference))];
}

const isPicture = /^\\includegraphics/;

/** Of further arguments, the braces belong to the command before them. */
function writeKept(source: string): string {
  const [, opening = "", inner = source, closing = ""] = /^(\}\s*\{)(.*)(\})$/s.exec(source) ?? [];
  return opening + keptSource.write(inner.trim()) + closing;
}

/** Behind a command that nobody knows, the braces of a styled text would be its argument. */
const endArguments = (before: Block | undefined, styled: string): string =>
  before?.type === "unknown-command" && before.text !== "{" && styled.startsWith("{")
    ? `\\relax ${styled}`
    : styled;

const endsWithPrime = /\^\{(\\(back)?prime)+\} $/;

/** Text that is set from edge to edge needs no environment; a quotation is indented. */
function getAlign(line: LineModel): LatexWriteState["align"] {
  const align = blockStyles.getLineStyle(line, "align");
  if (align && align !== "left" && align !== "justify") return align;
  return blockStyles.getLineStyle(line, "indentIndex", 0) > 0 ? "quote" : undefined;
}

/** What fills its line is no part of a paragraph, but for the lines of a group. */
const isAlone = (line: LineModel): boolean =>
  modelQueries.isSingeLineBlockInLine(line) && line.blocks[0]?.text !== "\\text-mode-group";

function writeTag(line: LineModel, options: ConvertOptions): string {
  if (options.noTagOnLineFirstLevel && !tagInfoVisibility.shouldShowTagInfo(line)) {
    return " \\notag";
  }
  const { tagName, type } = line.tagInfo ?? {};
  return type === "custom" ? ` \\tag{${escapeText(String(tagName ?? ""))}}` : "";
}

/** Items and headings may be stored deeper than those before them allow. */
function withShownLevel(
  lines: readonly LineModel[],
  index: number,
  { documents }: ConvertOptions,
): LineModel {
  const line = lines[index] as LineModel;
  if (blockStyles.isItem(line)) return getShownLine(lines, index);
  const { level } = getWrittenNumbers(documents).find("sections", line.id) ?? {};
  return level === undefined ? line : blockStyles.setLineStyle(line, "indentIndex", level);
}

/** What numbers the item on the page; nothing for other lines. */
function getNumber(line: LineModel, numbering: LineNumberingTracker): string | undefined {
  const { indentCounters, indentIndex = 0 } = numbering.next(line);
  const { listType, listTypeSkip } = line.style ?? {};
  const isNumbered = !listTypeSkip && listBullets.isOrderListType(listType, indentIndex);
  return isNumbered ? listBullets.getItemText(listType, indentIndex, indentCounters) : undefined;
}

/** Where no list can stand its items bring their marks. */
function writeMark({ style }: LineModel, number: string | undefined): string {
  if (number) return `${escapeText(number)} `;
  const hasMark = listBullets.isBulletListType(style?.listType) && !style?.listTypeSkip;
  return hasMark ? "\\textbullet\\ " : "";
}

/** LaTeX misses an item where an environment holds nothing, or a statement that begins with a list. */
function beginText(text: string): string {
  if (!text.trim()) return "\\leavevmode ";
  return text.startsWith("\\begin{") ? `\\leavevmode ${text}` : text;
}

/** Behind "\\" and "\item" LaTeX reads "[" and "*" as an argument. */
function protectLineStart(text: string): string {
  return /^\s*[[*]/.test(text) ? `{}${text}` : text;
}

function openStyle({ key, value }: StylePair): string {
  const command = blockStyles.styleToLatex(key, value);
  return key === "mathModeType" ? `{${command} ` : `${command}{`;
}

/** Alone, "<" and ">" would be signs of a relation. */
const angles: Readonly<Record<string, string>> = { "<": "\\langle ", ">": "\\rangle " };

function toNaturalSize(delimiter: string): string {
  const sign = delimiter.replace(/^\\(left|right)(?![a-z])/, "");
  if (sign.trim() === ".") return "";
  return angles[sign.trim()] ?? sign;
}
