import { plainText } from "../../editor-input/keys/scriptContent.ts";
import { BraceSc } from "../../math-composites/accents/BraceSc.tsx";
import { BigDelimiterSc } from "../../math-composites/BigDelimiterSc.ts";
import { IntegralLikeSc } from "../../math-composites/operators/IntegralLikeSc.tsx";
import { scriptsFromLatex } from "../../math-composites/scripts/scriptLatex.ts";
import { mathCharacters } from "../../model/edit/mathCharacters.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type {
  Block,
  BlockStyle,
  CompositeBlock,
  LineModel,
  TagInfo,
} from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { takesNext } from "../../symbols/bareScript.ts";
import { placeLooseScript } from "../../symbols/looseScripts.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { LatexRow, SymbolDefinition } from "../../symbols/types.ts";
import { argumentCounts, hasKeys, isForText, textParts } from "./commandArguments.ts";
import { createText } from "./commandEntries.ts";
import { takeAccentedLetter, takeComposedSymbol } from "./composedSymbols.ts";
import { grammarHelper } from "./grammarHelper.ts";
import { createRawLatex, createUnknown } from "./keptLatex.ts";
import type { LatexSource } from "./LatexSource.ts";
import { latexCommands } from "./latexCommands.ts";
import { findDelimiterCommand } from "./latexDelimiters.ts";
import { type InnerTextReader, lineBreak, MathEnvironmentReader } from "./MathEnvironmentReader.ts";

type Blocks = readonly Block[];
type Lines = readonly LineModel[];

const groupEnd = /\}/y;
/** No argument goes past these. */
const contentEnd = /[}&$]|\\(?:[\\)\]]|(?:end|right)(?![a-zA-Z]))/y;
const delimiter =
  /\s*(?:\{\s*(\\[a-zA-Z]+|\\[\s\S]|[^\s\\{}])\s*\}|(\\[a-zA-Z]+|\\[\s\S]|[^\s\\]))/y;
/** What has no place in a document of this program: hints for breaks, rules under a part of the
 * columns, and what makes brackets grow, which do it by themselves. */
const ignored =
  /\\cline\s*\{[^{}]*\}|\\(?:limits|nolimits|displaylimits|nobreak|allowbreak|xspace|(?:qty|quantity)(?=\s*(?:[([|]|\\\{)))(?![a-zA-Z])/y;

/** Reads mathematics into blocks. Composites come from their definitions. */
export class MathReader {
  readonly source: LatexSource;
  readonly text: InnerTextReader;
  readonly environments: MathEnvironmentReader;
  private isDisplayed = false;
  private isInRow = false;
  /** What stands before the item that is read. */
  private row: Blocks = [];
  /** Its letters are, by a command around it. */
  private isUpright = false;
  /** What is said of that row's number, also inside of a grid in it. */
  private tagInfo: TagInfo | undefined;
  /** They have nothing before them. */
  private readonly looseScripts = new WeakSet<Block>();

  constructor(source: LatexSource, text: InnerTextReader) {
    this.source = source;
    this.text = text;
    this.environments = new MathEnvironmentReader(source, this, text);
  }

  /**
   * Up to what ends the content, which stays to be read; no lines when there is nothing.
   *
   * @param isWhole what stands alone in it becomes its lines
   */
  readLines(end: RegExp, isWhole = true): Lines {
    const { isInRow: isPart, isUpright, row } = this;
    this.isInRow = true;
    if (!isPart) this.tagInfo = undefined;
    try {
      const lines = this.source.nested(() => this.readRows(end, isPart));
      return isWhole ? grammarHelper.handleOneGroup(lines) : lines;
    } finally {
      this.isInRow = isPart;
      this.isUpright = isUpright;
      this.row = row;
    }
  }

  /** @param isPart they stand in a row, which has the number */
  private readRows(end: RegExp, isPart: boolean): Lines {
    const lines: LineModel[] = [];
    let blocks: Block[] = [];
    const finish = () => {
      const placed = this.placeLooseScripts(blocks);
      const line = modelFactory.createLineFromBlocks(grammarHelper.processLine(placed));
      blocks = [];
      if (isPart || !this.tagInfo) lines.push(line);
      else lines.push({ ...line, tagInfo: this.tagInfo });
      if (!isPart) this.tagInfo = undefined;
    };
    for (;;) {
      this.source.take(/\s+/y);
      if (this.source.isAtEnd() || this.source.sees(end)) break;
      const tag = this.readTag(this.tagInfo);
      if (tag) this.tagInfo = tag;
      else if (this.source.take(lineBreak)) finish();
      else if (!this.source.take(ignored)) {
        this.row = blocks;
        blocks.push(...this.readItem());
      }
    }
    if (blocks.length > 0 || (this.tagInfo && !isPart)) finish();
    return lines;
  }

  /** In a displayed formula, limits stand below their operators. */
  readDisplayed<T>(isDisplayed: boolean, read: () => T): T {
    const outer = this.isDisplayed;
    this.isDisplayed = isDisplayed;
    try {
      return read();
    } finally {
      this.isDisplayed = outer;
    }
  }

  /** What is said here of the line's number, with what was said before. One that isn't to be
   * counted has the type "none". */
  private readTag(known: TagInfo | undefined): TagInfo | undefined {
    const { source } = this;
    const tag = source.take(/\\tag\*?\s*\{((?:\\.|[^\\{}])*)\}(\s*\\stepcounter\s*\{equation\})?/y);
    if (tag) {
      const tagName = (tag[1] as string)
        .replace(/\\([$&%#_{}])|\$/g, "$1")
        .replace(/\\[a-zA-Z]+/g, toSign);
      const type = tag[2] ? "custom-in" : "custom";
      return { type, tagName, tagId: known?.tagId ?? this.text.getTagId() };
    }
    if (source.take(/\\(?:notag|nonumber)(?![a-zA-Z])/y)) return { ...known, type: "none" };
    const label = source.take(/\\label\s*\{([^{}]*)\}/iy)?.[1];
    return label === undefined ? undefined : { ...known, tagId: this.text.getTagId(label) };
  }

  readItem(): Blocks {
    const { source } = this;
    const written = takeComposedSymbol(source);
    if (written) return createText(written);
    if (source.take(/\{\s*\}\s*(?=[\^_])/y)) return this.loosen(this.readScripts());
    if (source.sees(/[\^_]/y)) return this.readScripts();
    if (source.sees(/\{/y)) {
      const run = this.toRun(this.readGroup());
      return run.length > 1 ? this.loosen(run) : run;
    }
    if (source.sees(/\\/y)) return this.readCommand();
    if (source.sees(/\(\s*\\ref\s*\{[^{}]*\}\s*\)/y)) return this.readNumber();
    const sign = source.expect(/[^}&$]/uy)[0];
    if (sign === "~") return createText(" ");
    const block = mathCharacters.handleComposite(sign);
    if (block?.type === "composite") return this.readNamed(block.text);
    return block ? [block] : createText(sign);
  }

  /** References to equations have the parentheses of their own. */
  private readNumber(): Blocks {
    const { source } = this;
    source.expect(/\(\s*/y);
    const reference = this.readCommand();
    if (reference[0]?.text !== "\\tag-ref") return [...mathCharacters.toBlocks("("), ...reference];
    source.expect(/\s*\)/y);
    return reference;
  }

  /** Content among others on a line: several lines stay below each other. */
  toRun(lines: Lines): Blocks {
    return lines.length > 1 ? this.build("\\group", null, lines) : (lines[0]?.blocks ?? []);
  }

  // Arguments

  private readGroup(): Lines {
    this.source.expect(/\s*\{/y);
    const lines = this.readLines(groupEnd);
    this.source.expect(groupEnd);
    return lines;
  }

  /** A group, a command with its own arguments, or one sign; nothing where the content ends. */
  readArgument(): Lines | undefined {
    const { source } = this;
    source.take(/\s+/y);
    if (source.sees(/\{/y)) return this.readGroup();
    if (source.isAtEnd() || source.sees(contentEnd) || source.sees(/[\]^_]/y)) return undefined;
    const blocks = source.nested(() => this.readItem());
    return [modelFactory.createLineFromBlocks(grammarHelper.processLine(blocks))];
  }

  readOption(): Lines | null {
    if (!this.source.take(/\s*\[/y)) return null;
    const lines = this.readLines(/\]/y);
    this.source.expect(/\]/y);
    return lines;
  }

  // Scripts

  /** Typed, it may hold more than one sign without braces.
   * @param hasOther the other script stands before it */
  private readScript(operator: "^" | "_", hasOther = false): Lines | undefined {
    const { source } = this;
    const isWhole = !source.isTyped || source.sees(/\s*\{/y);
    const lines = this.readArgument();
    if (isWhole || !lines) return lines;
    const before = plainText(this.row) + (hasOther ? "_" : "");
    const term = lines.flatMap(({ blocks }) => blocks);
    while (takesNext({ operator, content: plainText(term), before }, this.findNext())) {
      source.take(/\s+/y);
      if (source.isAtEnd() || source.sees(contentEnd)) break;
      term.push(...source.nested(() => this.readItem()));
    }
    return [modelFactory.createLineFromBlocks(grammarHelper.processLine(term))];
  }

  /** Upright letters are names, whose minus has only numbers behind it: "\mathrm{K^-p}". */
  private findNext(): string {
    const [signs = "", command] = this.source.look(/(\\(?:[a-z]+|.))|[^\\]{1,4}/isy) ?? [];
    const next = command ? plainText(symbolRegistry.getModelByName(command) ?? "x") : signs;
    return this.isUpright && /^[\p{L}(]/u.test(next) ? " " : next;
  }

  private readScripts(): Blocks {
    const { source } = this;
    const primes = this.readPrimes();
    if (primes) {
      const { power, signs } = primes;
      return power ? [...signs, this.readSecondScript("^", power)] : signs;
    }
    const operator = source.expect(/[\^_]/y)[0] as "^" | "_";
    const argument = this.readScript(operator) ?? [];
    // An index stands under the prime, whichever is written first: x_1' is x'_1.
    const over = operator === "_" ? this.readPrimes() : undefined;
    if (!over) return [this.readSecondScript(operator, argument)];
    const power = over.power && { operator: "^" as const, argument: over.power };
    return [...over.signs, scriptsFromLatex({ operator, argument }, power)];
  }

  /** LaTeX has one superscript for primes and what stands behind them. */
  private readPrimes(): { readonly signs: Blocks; readonly power?: Lines } | undefined {
    const { source } = this;
    const written = source.take(/\s*('+)/y)?.[1];
    if (written) {
      const power = source.take(/\s*\^/y) && this.readScript("^");
      return { signs: createText(written), ...(power && { power }) };
    }
    const named = source.take(/\s*\^\s*\{\s*((?:\\prime(?![a-z])\s*)+)/iy);
    if (!named) return undefined;
    const power = this.readLines(groupEnd);
    source.expect(groupEnd);
    const signs = createText("'".repeat(named[0].split("\\prime").length - 1));
    return { signs, ...(power.length > 0 && { power }) };
  }

  /** Behind an empty group, or before others in one, scripts have nothing before them. */
  private loosen(blocks: Blocks): Blocks {
    const [first] = blocks;
    if (first && blockUtils.isPowerIndex(first)) this.looseScripts.add(first);
    return blocks;
  }

  private placeLooseScripts(found: Blocks): Blocks {
    const blocks = found.filter(({ text, type }) => type || text);
    return blocks.map((block, index) =>
      blockUtils.isPowerIndex(block) && this.looseScripts.has(block)
        ? placeLooseScript(block, blocks[index - 1], blocks[index + 1])
        : block,
    );
  }

  private readSecondScript(operator: "^" | "_", argument: Lines): CompositeBlock {
    const first = { operator, argument };
    const other = operator === "^" ? "_" : "^";
    if (!this.source.take(operator === "^" ? /\s*_/y : /\s*\^(?!\s*\{\s*\\prime)/y)) {
      return scriptsFromLatex(first);
    }
    return scriptsFromLatex(first, {
      operator: other,
      argument: this.readScript(other, true) ?? [],
    });
  }

  // Commands

  private readCommand(): Blocks {
    const { source } = this;
    // "\d" and its like are rather a command of the document here
    const letter = source.sees(/\\[a-zA-Z]/y) ? undefined : takeAccentedLetter(source);
    return letter ? createText(letter) : this.readNamed(source.readCommandName());
  }

  /** Behind the name of a command. */
  readNamed = (command: string): Blocks =>
    latexCommands.get(command)?.math?.(this, command) ?? this.readSymbol(command);

  /** The drawing knows the language of its cells and arrows. */
  readDrawing(): Block {
    const drawing = symbolRegistry.getCustomSymbolComponent("\\diagram");
    return drawing?.readLatex?.(this.source, this) ?? this.source.fail();
  }

  /** A command that the registry has. One that nobody knows stays in the document under its name. */
  readSymbol(command: string): Blocks {
    const definition = symbolRegistry.getCustomSymbolComponent(command);
    if (definition instanceof IntegralLikeSc) {
      const limits = this.source.take(/\s*(\\(?:no)?limits)(?![a-zA-Z])/y)?.[1];
      return [definition.fromLatex(limits, this.readScriptsBehind())];
    }
    if (definition instanceof BraceSc) {
      return definition.fromLatex(this.readArgument() ?? [], this.readScriptsBehind());
    }
    return definition ? this.readComposite(command, definition) : this.readSingle(command);
  }

  private readSingle(command: string): Blocks {
    const info = symbolRegistry.getByName(command);
    if (!info?.symbol || info.type) return this.readUnknown(command);
    const block = mathCharacters.handleComposite(info.symbol);
    return block?.type === "single" ? [block] : createText(info.symbol);
  }

  /** It keeps its name, and the braces behind it. */
  readUnknown(command: string): Blocks {
    const { source } = this;
    if (grammarHelper.isMarker(command)) return [createUnknown(command)];
    const skip = () => source.skipGroups();
    if (hasKeys.test(command)) {
      return [this.text.findReference(command) ?? createUnknown(source.keep(command, skip))];
    }
    source.report(command);
    const readGroups = () => {
      const option = source.take(/\[[^[\]{}$&]{0,100}\](?=\{)/y)?.[0] ?? "";
      const groups: Lines[] = [];
      while (source.sees(/\s*\{/y)) groups.push(this.readGroup());
      return this.showCommand(command + option, groups);
    };
    const found = textParts.test(command)
      ? source.keep(command, skip)
      : source.readOrKeep(command, readGroups, skip);
    return typeof found === "string" ? [createRawLatex(found)] : found;
  }

  private showCommand(command: string, groups: readonly Lines[]): Blocks {
    // On the page, too, a letter behind it is no part of the name
    const isBeforeLetter = groups.length === 0 && this.source.sees(/\s*[a-z]/iy);
    return [
      createUnknown(isBeforeLetter ? `${command} ` : command),
      ...groups.flatMap((lines) => [createUnknown("{"), ...this.toRun(lines), createUnknown("}")]),
    ];
  }

  private readComposite(command: string, definition: SymbolDefinition): Blocks {
    if (!definition.toModel || isForText(definition)) return this.readUnknown(command);
    if (definition.isConstantText) return [symbolRegistry.getModelByName(command) ?? []].flat();
    return this.build(command, null, ...this.readArguments(countArguments(command, definition)));
  }

  /** Fewer where the content ends. */
  readArguments(count: number): readonly Lines[] {
    const args: Lines[] = [];
    while (args.length < count) {
      const argument = this.readArgument();
      if (!argument) break;
      args.push(argument);
    }
    return args;
  }

  /** Behind the name of an operator that has its limit below. */
  readLimit(operator: Blocks): Blocks {
    const { source } = this;
    const isBelow = source.take(/\s*\\limits(?![a-zA-Z])/y) !== null || this.isDisplayed;
    if (!isBelow || !source.take(/\s*_/y)) return operator;
    const base = [modelFactory.createLineFromBlocks(operator)];
    return this.build("\\underset", null, this.readArgument() ?? [], base);
  }

  build(command: string, option: Lines | null, ...args: (Lines | string | boolean)[]): Blocks {
    const built = this.tryBuild(command, option, ...args);
    if (built) return built;
    this.source.report(command);
    const groups = args.filter((arg) => typeof arg === "object");
    return this.showCommand(command, groups);
  }

  /** Nothing when the command can't be read from LaTeX. A grid by its name alone is an empty one. */
  tryBuild(
    command: string,
    option: Lines | readonly LatexRow[] | null | undefined,
    ...args: (Lines | string | boolean)[]
  ): Blocks | undefined {
    const definition = symbolRegistry.getCustomSymbolComponent(command);
    try {
      const alone = option || args.length > 0 ? undefined : symbolRegistry.getModelByName(command);
      const isGrid = alone !== undefined && "row" in alone;
      const built = isGrid ? alone : definition?.toModel?.(command, option, ...args);
      return built ? [built].flat() : undefined;
    } catch (error) {
      console.warn(`${command} can't be read from LaTeX`, error);
      return undefined;
    }
  }

  /** The scripts that belong to the command before them. */
  private readScriptsBehind(): CompositeBlock | undefined {
    const scripts = this.source.take(/\s*(?=[\^_])/y) ? this.readScripts() : [];
    return scripts.find((block) => block.type === "composite");
  }

  readStyled(style: BlockStyle): Blocks {
    const { isUpright } = this;
    this.isUpright ||= style.mathType === "\\mathrm";
    const run = this.toRun(this.readArgument() ?? []);
    this.isUpright = isUpright;
    return run.map((block) => ({ ...block, style: { ...style, ...block.style } }));
  }

  /** Text between mathematics; mathematics inside it stands beside it. */
  toTextBlocks(blocks: Blocks): Blocks {
    return blocks.flatMap((block): Blocks => {
      if (block.type === "composite") {
        const { mathValue } = block.elements;
        return mathValue ? this.toRun(mathValue.lines) : [block];
      }
      if (block.type) return [block];
      const [text] = [symbolRegistry.getCustomSymbolComponent("\\text")?.toModel?.(block.text)];
      const composite = [text ?? []].flat()[0] as CompositeBlock | undefined;
      if (!composite || !block.style) return composite ? [composite] : [block];
      const [key = ""] = Object.keys(composite.elements);
      const editor = modelFactory.createEditorWithSingleLineBlocks([block]);
      return [{ ...composite, elements: { [key]: editor } }];
    });
  }

  // Delimiters

  /** What stands between the two is a scope of its own for "\over" and its like. */
  readDelimited(): Blocks {
    const opening = this.readDelimiter("\\left");
    const end = /\\right(?![a-zA-Z])/y;
    // A column between them stays one
    const lines = this.readLines(end, false);
    this.source.expect(end);
    return [...opening, ...this.toRun(lines), ...this.readDelimiter("\\right")];
  }

  readDelimiterSign(): string {
    const [, braced, sign = ""] = this.source.expect(delimiter);
    return braced ?? sign;
  }

  private readDelimiter(side: "\\left" | "\\right"): Blocks {
    const sign = this.readDelimiterSign();
    const command = findDelimiterCommand(side, sign);
    const block = command && symbolRegistry.getModelByName(command);
    return block ? [block] : this.readSign(sign);
  }

  surround(sign: string, lines: Lines): Blocks {
    const [left, right] = (["\\left", "\\right"] as const).map((side) => {
      const command = findDelimiterCommand(side, sign);
      return (command && symbolRegistry.getModelByName(command)) || undefined;
    });
    return [left ?? [], this.toRun(lines), right ?? []].flat() as Blocks;
  }

  readBigDelimiter(size: string, side: string): Blocks {
    const sign = this.readDelimiterSign();
    const definition = symbolRegistry.getCustomSymbolComponent("\\bigl");
    return definition instanceof BigDelimiterSc && definition.knows(sign)
      ? [definition.fromLatex(size, side, sign)]
      : this.readSign(sign);
  }

  readSign(sign: string): Blocks {
    if (sign === ".") return [];
    if (sign.startsWith("\\")) return this.readSingle(sign);
    const block = mathCharacters.handleComposite(sign);
    return block ? [block] : createText(sign);
  }
}

function getOwn<T>(table: Readonly<Record<string, T>>, key: string): T | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined;
}

/** Elements that are hidden at first are no arguments, nor are the cells of a grid. */
function countArguments(command: string, definition: SymbolDefinition): number {
  const known = getOwn(argumentCounts, command);
  if (known !== undefined) return known;
  const elements = Object.entries(definition.getModelMeta?.().elements ?? {});
  return elements.filter(
    ([key, { defaultHide }]) => !defaultHide && !tabularKeys.isKeyInTabularFormat(key),
  ).length;
}

/** A tag is plain text. */
function toSign(name: string): string {
  const info = symbolRegistry.getByName(name);
  return info && !info.type && info.symbol ? info.symbol : name;
}
