/*
 * Turns LaTeX mathematics into blocks and lines of the document model by recursive descent over
 * one shared source, whose position moves with whatever is read. The central loop collects items
 * up to an end pattern and leaves that end for its caller; an item may be a sign, a group, scripts
 * or a command, and its arguments run through the same loop again. Commands are sorted out by
 * name: some are handled here, others are built by their definitions in the symbol registry, and
 * unknown words stay as blocks under their own name. Text arguments go out through a callback.
 * Broken structure, such as a missing end, throws instead of giving a partial result.
 */
import { BigDelimiterSc } from "../math-composites/BigDelimiterSc.ts";
import { BraceSc } from "../math-composites/BraceSc.tsx";
import { IntegralLikeSc } from "../math-composites/IntegralLikeSc.tsx";
import { blanksPerEm } from "../math-composites/longDivisionLines.ts";
import { scriptsFromLatex } from "../math-composites/scriptLatex.ts";
import { idGenerator } from "../model/idGenerator.ts";
import { mathCharacters } from "../model/mathCharacters.ts";
import { modelFactory } from "../model/modelFactory.ts";
import { tabularKeys } from "../model/tabularKeys.ts";
import { tagInfoVisibility } from "../model/tagInfoVisibility.ts";
import type {
  Block,
  BlockStyle,
  CompositeBlock,
  EditorModel,
  LineModel,
  TagInfo,
} from "../model/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { LatexRow, SymbolDefinition } from "../symbols/types.ts";
import { takeComposedSymbol } from "./composedSymbols.ts";
import { grammarHelper } from "./grammarHelper.ts";
import type { LatexSource } from "./LatexSource.ts";
import {
  argumentCounts,
  findDelimiterCommand,
  mathAlphabets,
  mathEnvironments,
  readColor,
  textStyles,
  transparentCommands,
} from "./latexNames.ts";
import { readLongDivision } from "./longDivisionReader.ts";
import { readXyMatrix } from "./xyMatrixReader.ts";

type Blocks = readonly Block[];
type Lines = readonly LineModel[];

/**
 * Called below without its object, so it has to work without `this`.
 */
const { setTagInfo } = tagInfoVisibility;

/**
 * The star and a length such as "[2pt]" are swallowed with the break and not kept. In "\\[a]" the
 * bracket holds no length, so just the two backslashes are taken and "[a]" is read as content.
 */
const lineBreak = /\\\\(?:\s*\*)?(?:\s*\[\s*[-+.\d]+\s*[a-z]{2}\s*\])?|\\(?:newline|cr)(?![a-z])/iy;
/**
 * `readLines` looks for this before it tries a line break, so "\\" closes a cell, while
 * "\newline", which is missing here, starts another line inside the cell.
 */
const cellEnd = /&|\\\\|\\(?:cr|end|hline)(?![a-z])/iy;
const groupEnd = /\}/y;
/**
 * The four kinds of rule are treated alike; which of them was written isn't kept.
 */
const rule = /\s*\\(?:hline|toprule|midrule|bottomrule)(?![a-z])/iy;
/**
 * The order of the alternatives matters: "\langle" is taken as a whole word by the first, "\{" by
 * the second, and a bare "(" by the third.
 */
const delimiter = /\s*(\\[a-z]+|\\[\s\S]|[^\s\\])/iy;
/**
 * Also takes words joined by hyphens, which may be too much; `readCommand` goes back when the
 * longer name is unknown.
 */
const name = /\\(?:[a-z]+(?:-[a-z]+)*|[\s\S])/iy;
/** What has no place in a document of this program: hints for breaks, and rules under a part of
 * the columns. */
const ignored =
  /\\cline\s*\{[^{}]*\}|\\(?:limits|nolimits|displaylimits|nobreak|allowbreak)(?![a-z])/iy;

/** Short rows are filled up, so a small text could ask for any number of cells. */
const mostCells = 10_000;

/** What a command alone stands for. */
const plainCommands: Readonly<Record<string, string>> = {
  "\\tilde": "~",
  "\\hat": "^",
  "\\backslash": "\\",
  "\\quad": "  ",
  "\\qquad": "    ",
  "\\strut": "",
  "\\mathstrut": "",
  "\\$": "$",
  "\\!": "",
  "\\negthinspace": "",
  "\\ ": " ",
  "\\\n": " ",
};
/**
 * The target goes through `readSymbol` again, so entries must not lead back to themselves, or the
 * lookup would recurse without end.
 */
const synonyms: Readonly<Record<string, string>> = {
  "\\gets": "\\leftarrow",
  "\\to": "\\rightarrow",
  "\\empty": "\\emptyset",
};
/**
 * Side and sign together make the name of one single block; no matching partner is looked for.
 */
const barDelimiters: Readonly<Record<string, string>> = {
  "\\lVert": "\\left\\Vert",
  "\\rVert": "\\right\\Vert",
  "\\lvert": "\\left|",
  "\\rvert": "\\right|",
};
/**
 * Found by exact spelling, before any calculation: "0.4em" gives a figure space, but "0.40em"
 * isn't in the table and goes to `toBlanks`.
 */
const kerns: Readonly<Record<string, string>> = { "0.01em": "\u200a", "0.4em": "\u2007" };

/** Room as wide as so many blanks of a formula. */
function toBlanks(kern: string): string {
  // Units other than em count as no width.
  const em = kern.endsWith("em") ? Number.parseFloat(kern) : 0;
  // `repeat` throws on a negative count, hence the lower bound; the upper one stops a few signs of
  // source from asking for a huge string. A width without a readable number becomes NaN, which
  // `repeat` takes as 0.
  return " ".repeat(Math.min(Math.max(0, Math.round(em * blanksPerEm)), 100));
}

/** Reads mathematics into blocks. Composites come from their definitions. */
export class MathReader {
  /**
   * The same object is handed to the readers for long division and "\xymatrix", so what they take
   * is gone here too.
   */
  private readonly source: LatexSource;
  private readonly readText: (style: BlockStyle) => Blocks;

  /** @param readText reads one argument of text, which may hold mathematics again */
  constructor(source: LatexSource, readText: (style: BlockStyle) => Blocks) {
    this.source = source;
    this.readText = readText;
  }

  /** Up to what ends the content, which stays to be read; no lines when there is nothing. */
  readLines(end: RegExp): Lines {
    // Reaching the end of the source is no error at this point. Callers that need a closing sign
    // `expect` it afterwards and fail there.
    return this.source.nested(() => {
      const lines: LineModel[] = [];
      let blocks: Block[] = [];
      let tagInfo: TagInfo | undefined;
      // Closes the current line and clears both its blocks and its tag, so that a tag can't slip
      // into the next line. A fresh array is used because the finished line may still hold the old
      // one.
      const finish = () => {
        const line = modelFactory.createLineFromBlocks(grammarHelper.processLine(blocks));
        lines.push(tagInfo ? { ...line, tagInfo } : line);
        blocks = [];
        tagInfo = undefined;
      };
      // Each pass has to take something or throw, or the loop would not end. `readItem` keeps to
      // that, as it falls back on expecting a sign.
      for (;;) {
        this.source.take(/\s+/y);
        // The end is tested before anything is read, so a pattern may name signs that would
        // otherwise be content or a line break.
        if (this.source.isAtEnd() || this.source.sees(end)) break;
        // Tags, breaks and ignored commands must be tried before `readItem`, which would take them
        // for ordinary commands.
        const tag = this.readTag(tagInfo);
        if (tag) tagInfo = tag;
        else if (this.source.take(lineBreak)) finish();
        else if (!this.source.take(ignored)) blocks.push(...this.readItem());
      }
      // A break at the very end opens no further line: "a \\ b \\" gives two lines, whereas "a \\
      // \\ b" gives three with an empty one in the middle. A tag alone is enough to make a line.
      if (blocks.length > 0 || tagInfo) finish();
      return grammarHelper.handleOneGroup(lines);
    });
  }

  /** What is said here of the line's number, with what was said before. One that isn't to be
   * counted has the type "none". */
  private readTag(known: TagInfo | undefined): TagInfo | undefined {
    // Undefined means that nothing was taken, and the loop goes on to its other cases.
    const { source } = this;
    const tag = source.take(/\\tag\*?\s*\{((?:\\.|[^\\{}])*)\}/y);
    if (tag) {
      // Takes the escapes out of the name, so "\tag{5\%}" is called "5%".
      const tagName = (tag[1] as string).replace(/\\([$&%#_{}])/g, "$1");
      // An id that a label before it has set is kept. As a label behind the tag replaces the id,
      // both orders end with the id of the label.
      return { type: "custom", tagName, tagId: known?.tagId ?? idGenerator.nextTagId() };
    }
    if (source.take(/\\(?:notag|nonumber)(?![a-z])/iy)) return { ...known, type: "none" };
    const label = source.take(/\\label\s*\{([^{}]*)\}/iy)?.[1];
    // A label sets no type; `findTag` later adds "auto" where equations are counted. `getTagId`
    // gives the same id to whoever asks for that label, in whichever order.
    return label === undefined ? undefined : { ...known, tagId: source.getTagId(label) };
  }

  /**
   * Reads the next piece of content, which may yield several blocks or none. A "}", "&" or "$"
   * that no caller has named as its end fails here.
   */
  private readItem(): Blocks {
    const { source } = this;
    const written = takeComposedSymbol(source);
    if (written) return createText(written);
    if (source.sees(/[\^_]/y)) return this.readScripts();
    if (source.sees(/\{/y)) {
      const lines = this.readGroup();
      // Braces around a single line leave no trace: "{a+b}" puts its blocks straight among their
      // neighbours. Several lines can't be merged that way and need a group block.
      return lines.length > 1 ? this.build("\\group", null, lines) : getBlocks(lines);
    }
    if (source.sees(/\\/y)) return this.readCommand();
    // The "u" flag keeps a sign outside the basic plane in one piece instead of cutting it into
    // two surrogates.
    const sign = source.expect(/[^}&$]/uy)[0];
    if (sign === "~") return createText(" ");
    const block = mathCharacters.handleComposite(sign);
    // Such a sign stands for a command, so it is read like one and takes its arguments from what
    // follows.
    if (block?.type === "composite") return this.readNamed(block.text);
    return block ? [block] : createText(sign);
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
    // Undefined is not the same as the empty list that "{}" gives: `readComposite` stops at the
    // first and counts the second as an argument. The "]" is in the pattern so that an argument
    // inside an option doesn't swallow the bracket that closes it.
    if (source.isAtEnd() || source.sees(/[}&$\]^_]|\\\\|\\(?:end|right)(?![a-z])/iy))
      return undefined;
    // Chains without braces, such as "\hat\hat\hat x", recurse here without passing `readLines`,
    // so this level has to be counted as well.
    const blocks = source.nested(() => this.readItem());
    return [modelFactory.createLineFromBlocks(grammarHelper.processLine(blocks))];
  }

  /**
   * Null when no bracket follows, an empty list for "[]". A "]" inside braces doesn't end the
   * option, because the group is read up to its own brace.
   */
  private readOption(): Lines | null {
    if (!this.source.take(/\s*\[/y)) return null;
    const lines = this.readLines(/\]/y);
    this.source.expect(/\]/y);
    return lines;
  }

  // Scripts

  private readScripts(): Blocks {
    const { source } = this;
    // LaTeX has one superscript for a prime and what stands behind it.
    const primes = source.take(/\^\s*\{\s*((?:\\prime(?![a-z])\s*)+)/iy);
    if (primes) {
      // For "^{\prime\prime 2}" the match splits into three pieces, which makes two primes. The
      // pattern has already taken the opening brace, so the rest, "2", is read up to the closing
      // one and becomes a superscript behind them.
      const signs = createText("'".repeat(primes[0].split("\\prime").length - 1));
      const lines = this.readLines(groupEnd);
      source.expect(groupEnd);
      return lines.length > 0 ? [...signs, this.readSecondScript("^", lines)] : signs;
    }
    const operator = source.expect(/[\^_]/y)[0] as "^" | "_";
    // A script at the end of the content gets an empty argument rather than an error.
    return [this.readSecondScript(operator, this.readArgument() ?? [])];
  }

  /**
   * Called when the argument of the first script has been read. If the opposite operator follows,
   * both go into one composite, so "_1^2" and "^2_1" each give a single block. A repeated operator
   * stays to be read as an item of its own.
   */
  private readSecondScript(operator: "^" | "_", argument: Lines): CompositeBlock {
    const first = { operator, argument };
    const other = operator === "^" ? "_" : "^";
    // A superscript that begins with a prime is left alone, since `readScripts` turns primes into
    // text signs and not into a script.
    if (!this.source.take(operator === "^" ? /\s*_/y : /\s*\^(?!\s*\{\s*\\prime)/y)) {
      return scriptsFromLatex(first);
    }
    return scriptsFromLatex(first, { operator: other, argument: this.readArgument() ?? [] });
  }

  // Commands

  private readCommand(): Blocks {
    // "\alpha-x" first matches as one name. Unless the registry knows it, `attempt` puts the
    // position back, "\alpha" alone is taken, and "-x" remains as content.
    const command = this.source.attempt(() => {
      const [found] = this.source.expect(name);
      return !found.includes("-") || symbolRegistry.getByName(found) ? found : undefined;
    });
    return this.readNamed(command ?? this.source.expect(/\\[a-z]+/iy)[0]);
  }

  /** Behind the name of a command. */
  readNamed(command: string): Blocks {
    const { source } = this;
    const alphabet = getOwn(mathAlphabets, command);
    if (alphabet) return this.readStyled({ mathType: alphabet });
    if (transparentCommands.has(command)) return getBlocks(this.readArgument() ?? []);
    // The anchors keep longer words such as "\bigcup" out. "\Biggl" gives the size "Bigg" and the
    // side "l".
    const big = /^\\([bB]igg?)([lrm]?)$/.exec(command);
    if (big) return this.readBigDelimiter(big[1] as string, big[2] as string);
    switch (command) {
      case "\\begin":
        return this.readEnvironment();
      case "\\left":
        return this.readDelimited();
      case "\\middle": {
        const [, sign = ""] = source.expect(delimiter);
        const block = symbolRegistry.getModelByName(`\\middle${sign}`);
        // Without a model for this combination the bare sign is kept.
        return block ? [block] : this.readSign(sign);
      }
      case "\\end":
      case "\\right":
      case "\\)":
      case "\\]":
      case "\\(":
      case "\\[":
        // A reader that waits for one of these names it as its end and stops before it. Arriving
        // here means that it closes something that isn't open, as in "{a \right)".
        return source.fail();
      case "\\kern": {
        const kern = source.take(/\s*\+?([-.\d]+\s*[a-z]{2})/iy)?.[1];
        // Without a readable width nothing is taken and the text is empty.
        return createText(kern === undefined ? "" : (getOwn(kerns, kern) ?? toBlanks(kern)));
      }
      case "\\lbrace":
        return this.readSign("{");
      case "\\rbrace":
        return this.readSign("}");
      case "\\hspace":
      case "\\mspace": {
        const width = source.expect(/\*?\s*\{\s*([^{}]*?)\s*\}/y)[1] as string;
        // Unlike "\kern", this leaves at least one blank: "\hspace{5mm}" has no width in em and
        // still separates its neighbours.
        return createText(toBlanks(width) || " ");
      }
      case "\\substack":
        // Lines below a sum stand there as they are.
        return this.readItem();
      case "\\pmod":
        return [
          ...createText("  "),
          ...this.readSign("("),
          ...this.toTextBlocks(createText("mod ")),
          ...getBlocks(this.readArgument() ?? []),
          ...this.readSign(")"),
        ];
      case "\\norm":
        return this.surround("\\|", this.readArgument() ?? []);
      case "\\abs":
        // Without braces no argument is read here, and the command is looked up like any other
        // symbol.
        if (!source.sees(/\s*\{/y)) return this.readSymbol(command);
        return this.surround("|", this.readArgument() ?? []);
      case "\\xymatrix":
        return [source.nested(() => readXyMatrix(source, this))];
      case "\\multicolumn":
        // The number of columns and their layout are dropped, so a cell across three columns
        // counts as one.
        source.expect(/\s*\{[^{}]*\}\s*\{[^{}]*\}/y);
        return getBlocks(this.readArgument() ?? []);
      case "\\color":
      case "\\textcolor": {
        const color = source.expect(/(?:\s*\[([^\]{}]*)\])?\s*\{([^{}]*)\}/y);
        const style = readColor(color[1], color[2] as string);
        return command === "\\color"
          ? [{ ...createUnknown(command), style }]
          : this.readStyled(style);
      }
      default:
        return this.readSymbol(command);
    }
  }

  /**
   * The order of the cases decides: one command may have both a text style and a definition. A
   * decoration prefers its definition, while other text styles win over theirs.
   */
  private readSymbol(command: string): Blocks {
    const style = getOwn(textStyles, command);
    const definition = symbolRegistry.getCustomSymbolComponent(command);
    if (style?.textDecoration) {
      return definition ? this.readComposite(command, definition) : this.readStyled(style);
    }
    if (style) return this.toTextBlocks(this.readText(style));
    if (definition instanceof IntegralLikeSc) {
      // Has to be taken before the scripts, which stand behind it in "\int\limits_0^1"; otherwise
      // they would not be found as belonging to the integral.
      const limits = this.source.take(/\s*(\\(?:no)?limits)(?![a-z])/iy)?.[1];
      return [definition.fromLatex(limits, this.readScriptsBehind())];
    }
    if (definition instanceof BraceSc) {
      // Arguments are evaluated from left to right, which is the order in the source: first the
      // content, then its scripts. The same holds for option and argument of the arrows below.
      return [definition.fromLatex(this.readArgument() ?? [], this.readScriptsBehind())];
    }
    const arrow = this.findExtensibleArrow(command);
    if (arrow) return this.build(arrow, this.readOption(), this.readArgument() ?? []);
    // An accent has something to stand on.
    if (definition && !(command in plainCommands && !this.source.sees(/\s*[\\{a-z]/iy))) {
      // "\hat x" and "\hat{x}" come here. In "\hat +" nothing suitable follows, so the command
      // falls through and gives the plain sign "^".
      return this.readComposite(command, definition);
    }
    return this.mapLatexCommand(command);
  }

  /** A command alone. One that nobody knows stays in the document under its name. */
  private mapLatexCommand(command: string): Blocks {
    const plain = getOwn(plainCommands, command);
    if (plain !== undefined) {
      if (command === "\\hat" || command === "\\tilde") this.source.take(/\s*\{\s*\}/y);
      return createText(plain);
    }
    const bar = getOwn(barDelimiters, command);
    if (bar) return [modelFactory.createSingleBlock(bar)];
    const synonym = getOwn(synonyms, command);
    if (synonym) return this.readSymbol(synonym);
    const info = symbolRegistry.getByName(command);
    if (!info?.symbol || info.type) {
      // An unknown word is kept under its name, but an unknown backslash with a sign, or a stray
      // "\begin" or "\end", stops the reading.
      return /^\\(begin|end|[^a-z])/i.test(command) ? this.source.fail() : [createUnknown(command)];
    }
    const block = mathCharacters.handleComposite(info.symbol);
    // A symbol that maps to a single block is used as that block; for others the symbol itself is
    // written as text.
    return block?.type === "single" ? [block] : createText(info.symbol);
  }

  private readComposite(command: string, definition: SymbolDefinition): Blocks {
    const { source } = this;
    // `flat` evens out the three possible results: one block, several, or none.
    if (definition.isConstantText) return [symbolRegistry.getModelByName(command) ?? []].flat();
    if (command === "\\bra") {
      const bra = this.readArgument() ?? [];
      // A "\ket" directly behind is drawn into the same composite, so the pair becomes one block
      // and not two.
      return source.take(/\s*\\ket(?![a-z])/iy)
        ? this.build("\\bra\\ket", null, bra, this.readArgument() ?? [])
        : this.build(command, null, bra);
    }
    const word = command === "\\operatorname" && source.look(/\s*\{\s*([a-z]+)\s*\}/y)?.[1];
    if (word && symbolRegistry.getCustomSymbolComponent(`\\${word}`)?.isConstantText) {
      // The word was just looked at, not taken. Reading the argument moves behind its braces, and
      // the result isn't needed.
      this.readArgument();
      return [symbolRegistry.getModelByName(`\\${word}`) ?? []].flat();
    }
    if (command === "\\operatorname" || command === "\\mel" || command === "\\expval") {
      source.take(/\*+/y);
    }
    // For other commands a bracket is ordinary content.
    const option = command === "\\sqrt" ? this.readOption() : null;
    const args: Lines[] = [];
    // What a command that can't be read has behind it isn't read twice
    const count = definition.toModel ? countArguments(command, definition) : 0;
    while (args.length < count) {
      const argument = this.readArgument();
      // Missing arguments are simply not passed on; whether fewer will do is up to the definition.
      if (!argument) break;
      args.push(argument);
    }
    return this.build(command, option, ...args);
  }

  /**
   * When the definition gives nothing, the command stays as an unknown block with the contents of
   * its arguments behind it, so that they aren't lost. Strings and flags among the arguments have
   * no blocks and are filtered out.
   */
  private build(
    command: string,
    option: Lines | null,
    ...args: (Lines | string | boolean)[]
  ): Blocks {
    const built = this.tryBuild(command, option, ...args);
    const lines = args.filter((arg) => typeof arg === "object");
    return built ?? [createUnknown(command), ...lines.flatMap(getBlocks)];
  }

  /** Nothing when the command can't be read from LaTeX. */
  private tryBuild(
    command: string,
    option: Lines | readonly LatexRow[] | null | undefined,
    ...args: (Lines | string | boolean)[]
  ): Blocks | undefined {
    const definition = symbolRegistry.getCustomSymbolComponent(command);
    try {
      // The arguments have already been read, so an error caught here comes from building the
      // model. The position in the source is unaffected and reading goes on behind the command.
      const built = definition?.toModel?.(command, option, ...args);
      return built ? [built].flat() : undefined;
    } catch (error) {
      console.warn(`${command} can't be read from LaTeX`, error);
      return undefined;
    }
  }

  /** The scripts that belong to the command before them. */
  private readScriptsBehind(): CompositeBlock | undefined {
    // The lookahead makes this all or nothing: white space is taken if a script follows it, and
    // otherwise stays.
    const scripts = this.source.take(/\s*(?=[\^_])/y) ? this.readScripts() : [];
    return scripts.find((block) => block.type === "composite");
  }

  /** "\xleftarrow" is the arrow "\leftarrow" with labels; others keep the x in their name. */
  private findExtensibleArrow(command: string): string | undefined {
    if (!command.startsWith("\\x")) return undefined;
    // The full name is tried before the one without the x, so an arrow defined with the x keeps
    // its own form.
    return [command, `\\${command.slice(2)}`].find(
      (arrow) => symbolRegistry.getCustomSymbolComponent(arrow)?.isArrowLike,
    );
  }

  /**
   * The inner style wins where both set the same property, and the outer one fills the gaps. The
   * style goes on the topmost blocks; contents of a composite aren't changed.
   */
  private readStyled(style: BlockStyle): Blocks {
    return getBlocks(this.readArgument() ?? []).map((block) => ({
      ...block,
      style: { ...style, ...block.style },
    }));
  }

  /** Text between mathematics; mathematics inside it stands beside it. */
  private toTextBlocks(blocks: Blocks): Blocks {
    return blocks.flatMap((block): Blocks => {
      // A composite that wraps mathematics is replaced by the blocks of its first line, which puts
      // them beside the text.
      if (block.type === "composite") return block.elements.mathValue?.lines[0]?.blocks ?? [block];
      if (block.type) return [block];
      const [text] = [symbolRegistry.getCustomSymbolComponent("\\text")?.toModel?.(block.text)];
      const composite = [text ?? []].flat()[0] as CompositeBlock | undefined;
      if (!composite || !block.style) return composite ? [composite] : [block];
      const [key = ""] = Object.keys(composite.elements);
      // `toModel` receives just the string, so the style would be missing. The content of its
      // first element is therefore replaced by an editor that holds the original block.
      const editor = modelFactory.createEditorWithSingleLineBlocks([block]);
      return [{ ...composite, elements: { [key]: editor } }];
    });
  }

  // Delimiters

  /** What stands between the two is a scope of its own for "\over" and its like. */
  private readDelimited(): Blocks {
    const opening = this.readDelimiter("\\left");
    // An inner "\left" takes its own "\right", so the one met here belongs to this opening. The
    // delimiters end up as neighbours of the content, not as a block around it.
    const lines = this.readLines(/\\right(?![a-z])/iy);
    this.source.expect(/\\right(?![a-z])/iy);
    return [...opening, ...getBlocks(lines), ...this.readDelimiter("\\right")];
  }

  private readDelimiter(side: "\\left" | "\\right"): Blocks {
    const [, sign = ""] = this.source.expect(delimiter);
    const command = findDelimiterCommand(side, sign);
    const block = command && symbolRegistry.getModelByName(command);
    return block ? [block] : this.readSign(sign);
  }

  /**
   * A side for which no delimiter model exists is left out, and the content stays.
   */
  private surround(sign: string, lines: Lines): Blocks {
    const [left, right] = (["\\left", "\\right"] as const).map((side) => {
      const command = findDelimiterCommand(side, sign);
      return (command && symbolRegistry.getModelByName(command)) || undefined;
    });
    return [left ?? [], getBlocks(lines), right ?? []].flat() as Blocks;
  }

  private readBigDelimiter(size: string, side: string): Blocks {
    const [, sign = ""] = this.source.expect(delimiter);
    // This one definition serves the whole family; size and side are passed to it as plain words.
    const definition = symbolRegistry.getCustomSymbolComponent("\\bigl");
    return definition instanceof BigDelimiterSc
      ? [definition.fromLatex(size, side, sign)]
      : this.readSign(sign);
  }

  private readSign(sign: string): Blocks {
    // In TeX a dot after "\left" or "\right" stands for an invisible delimiter.
    if (sign === ".") return [];
    if (sign.startsWith("\\")) return this.mapLatexCommand(sign);
    const block = mathCharacters.handleComposite(sign);
    return block ? [block] : createText(sign);
  }

  // Environments

  private readEnvironment(): Blocks {
    const { name: begin, star } = this.source.readEnvironmentName();
    // Inside a formula the star is dropped for known environments, as they are read without
    // numbering there.
    if (mathEnvironments.has(begin)) return this.readMathEnvironment(begin, false);
    const lines = this.readLines(/\\end(?![a-z])/iy);
    this.source.expect(/\\end/y);
    if (this.source.readEnvironmentName().name !== begin) this.source.fail();
    // An unknown environment stays visible as two markers, star included, with its content between
    // them read as mathematics. A "&" in it would fail, since `readItem` accepts none.
    return [
      createUnknown(`\\begin{${begin}${star}}`),
      ...getBlocks(lines),
      createUnknown(`\\end{${begin}${star}}`),
    ];
  }

  /** Behind "\begin" and the name.
   * @param isDisplayed it stands in text, on lines of its own
   * @param hasStar its equations have no numbers */
  readMathEnvironment(begin: string, isDisplayed: boolean, hasStar = false): Blocks {
    const environment = mathEnvironments.get(begin);
    if (!environment) return this.source.fail();
    const { command, displayed, family, hasArgument, isEqnArray } = environment;
    this.source.take(/\s*\[[tbc]\]/y);
    // When this finds no long division it must leave the position untouched, because the preamble
    // is read from the same place. When it finds one it must have gone behind the "\end", which
    // isn't expected here any more.
    const division = family === "array" && readLongDivision(this.source, this);
    if (division) return [division];
    const argument = hasArgument ? this.readPreamble() : "";
    // Without a command the environment holds lines and no grid.
    if (!command) {
      const lines = this.readLines(/\\end(?![a-z])/iy);
      this.expectEnd(family);
      if (!isDisplayed)
        return lines.length > 1 ? this.build("\\group", null, lines) : getBlocks(lines);
      // The whole environment has one number, wherever it was written. It is removed from the
      // lines and set in one place: on the composite if there is a displayed form, else on the
      // last line of the container.
      const tagInfo = findTag(lines, !hasStar && (begin === "equation" || displayed !== undefined));
      const untagged = lines.map((line) => setTagInfo(line, undefined));
      if (displayed) {
        return this.build(displayed, untagged).map((block) =>
          block.type === "composite" ? setTagInfo(block, tagInfo) : block,
        );
      }
      const tagged = untagged.map((line, index) =>
        index === lines.length - 1 ? setTagInfo(line, tagInfo) : line,
      );
      return this.build("\\math-container", null, tagged);
    }
    const rows = this.readRows();
    this.expectEnd(family);
    // Inside a formula this is the plain grid. In text the displayed variant is preferred, and its
    // rows carry numbers; a grid without one is put into a container unnumbered.
    const grid = (isDisplayed && displayed) || command;
    // An array passes on its columns as a string, the other grids a flag.
    const third = family === "array" ? argument : Boolean(isEqnArray);
    const blocks = this.tryBuild(grid, rows, third) ?? [createUnknown(grid)];
    if (!isDisplayed) return blocks;
    if (displayed) return blocks.map((block) => tagRows(block, !hasStar));
    return this.build("\\math-container", null, [modelFactory.createLineFromBlocks(blocks)]);
  }

  /** Behind "\begin" and the name. Its predicates stand behind "\where". */
  readZEnvironment(begin: string): Blocks {
    const name = begin === "schema" ? this.readArgument() : begin === "gendef" && this.readOption();
    const types = begin === "zed" && this.readOption();
    const declarations = this.readLines(/\\(?:where|end)(?![a-z])/iy);
    // Without "\where" there are no predicates, and the "\end" has to follow at once.
    const hasPredicates = this.source.take(/\\where(?![a-z])/y);
    const predicates = hasPredicates && this.readLines(/\\end(?![a-z])/iy);
    this.source.expect(/\\end/y);
    if (this.source.readEnvironmentName().name !== begin) this.source.fail();
    // A section that wasn't written becomes false, whether it was null or undefined. An empty list
    // is truthy and stays a section.
    const sections = [name, types || declarations, predicates].map((lines) => lines || false);
    return this.build("\\z-schema", null, begin, ...sections);
  }

  /**
   * Compares families and not names, so an environment may be closed by the name of a relative. An
   * unknown name has no family and fails.
   */
  private expectEnd(family: string): void {
    this.source.expect(/\\end/y);
    const { name: end } = this.source.readEnvironmentName();
    if (mathEnvironments.get(end)?.family !== family) this.source.fail();
  }

  /** The columns as letters and "|"; what else LaTeX allows there isn't kept. */
  private readPreamble(): string {
    this.source.take(/\s*\[[a-z]\]/iy);
    // The content may hold braces two levels deep. Without braces a single sign is the whole
    // preamble.
    const found = this.source.expect(
      /\s*(?:\{((?:[^{}]|\{(?:[^{}]|\{[^{}]*\})*\})*)\}|([^\s{}\\]))/y,
    );
    // "*{3}{c}|p{2cm}" first becomes "ccc|p{2cm}" and then "ccc|l". Additions like ">{\bfseries}"
    // must go first, or the "b" in them would be taken for a column. Two digits at most keep the
    // repetition small.
    return (found[1] ?? found[2] ?? "")
      .replace(/[>@!<]\s*\{(?:[^{}]|\{[^{}]*\})*\}/g, "")
      .replace(/\*\s*\{(\d{1,2})\}\s*\{([^{}]*)\}/g, (_, count, columns) => columns.repeat(+count))
      .replace(/[pmbwX]\s*(?:\{[^{}]*\})*/g, "l")
      .replace(/[{}]/g, "");
  }

  private readRows(): readonly LatexRow[] {
    const { source } = this;
    const rows: LatexRow[] = [];
    let columns = 0;
    for (;;) {
      let firstHLine = false;
      // Several rules in a row count as one.
      while (source.take(rule)) firstHLine = true;
      source.take(/\s+/y);
      if (source.isAtEnd()) source.fail();
      if (source.sees(/\\end(?![a-z])/iy)) {
        // A rule in front of "\end" has no row below it, so it becomes the bottom line of the row
        // before. With no rows at all it is dropped.
        const last = rows.pop();
        if (last) rows.push(firstHLine ? { ...last, lastHLine: true } : last);
        return rows;
      }
      const cells = [this.readCell()];
      while (source.take(/&/y)) cells.push(this.readCell());
      rows.push(firstHLine ? { cells, firstHLine } : { cells });
      columns = Math.max(columns, cells.length);
      // The widest row counts for the others too: 101 rows, one of them with 100 cells, make
      // 10,100 and fail.
      if (rows.length * columns > mostCells) source.fail();
      // A "\hline" directly behind a row is accepted without a break and stays for the next pass,
      // which puts it above the next row. What is left to fail is a source that ends inside the
      // grid.
      if (!source.take(lineBreak) && !source.sees(/\\(?:end|hline)(?![a-z])/iy)) source.fail();
    }
  }

  private readCell(): Lines {
    return this.readLines(cellEnd);
  }
}

/** The number of an equation or a row: what it says itself, or the next one where LaTeX counts. */
function findTag(lines: Lines, isCounted: boolean): TagInfo | undefined {
  // The first line with a tag decides. Its properties are spread last and replace the defaults, so
  // a lone label in a counted equation keeps the type "auto" but brings its own id.
  const own = lines.find((line) => line.tagInfo)?.tagInfo;
  const tagInfo = { ...(isCounted && { type: "auto" }), tagId: idGenerator.nextTagId(), ...own };
  return tagInfoVisibility.shouldShowTagInfoBy(tagInfo) ? tagInfo : undefined;
}

/** In a displayed grid the tag of a row belongs to its last cell. */
function tagRows(block: Block, isCounted: boolean): Block {
  if (block.type !== "composite") return block;
  const { column = 0, row = 0 } = block;
  const elements = { ...block.elements };
  for (let rowIndex = 0; rowIndex < row; rowIndex += 1) {
    const keys = Array.from({ length: column }, (_, index) =>
      tabularKeys.getKeyFromRowCol(rowIndex, index),
    );
    // Relies on the grid being complete: a key without a cell would throw below.
    const cells = keys.map((key) => elements[key] as EditorModel);
    // A tag may be written in any cell of the row, so the lines of the whole row are searched
    // together.
    const tagInfo = findTag(
      cells.flatMap(({ lines }) => lines),
      isCounted,
    );
    for (const [index, key] of keys.entries()) {
      const cell = cells[index] as EditorModel;
      const lines = cell.lines.map((line) => setTagInfo(line, undefined));
      // Clears the other cells as well, so that a number shows once in its row.
      elements[key] = setTagInfo({ ...cell, lines }, index === column - 1 ? tagInfo : undefined);
    }
  }
  return { ...block, elements };
}

/**
 * The text is the command as LaTeX writes it, with its backslash.
 */
export function createUnknown(text: string): Block {
  return { type: "unknown-command", id: idGenerator.nextId(), text };
}

/**
 * Even an empty text gives a block, so "\!" alone still makes a line in `readLines`.
 */
function createText(text: string): Blocks {
  return [modelFactory.createTextBlock(text)];
}

/**
 * The borders between lines are lost; callers that need them must check the number of lines first.
 */
function getBlocks(lines: Lines): Blocks {
  return lines.flatMap(({ blocks }) => blocks);
}

function getOwn<T>(table: Readonly<Record<string, T>>, key: string): T | undefined {
  // Keys come from the source text, and a plain lookup would also find inherited properties such
  // as "constructor".
  return Object.hasOwn(table, key) ? table[key] : undefined;
}

/** Elements that are hidden at first are no arguments, nor are the cells of a grid. */
function countArguments(command: string, definition: SymbolDefinition): number {
  // The table comes before the model, and a 0 in it counts as known. Otherwise a definition with
  // three elements, one of them hidden at first, asks for two arguments.
  const known = getOwn(argumentCounts, command);
  if (known !== undefined) return known;
  const elements = Object.entries(definition.getModelMeta?.().elements ?? {});
  return elements.filter(
    ([key, { defaultHide }]) => !defaultHide && !tabularKeys.isKeyInTabularFormat(key),
  ).length;
}
