import { codeLanguages } from "../doc-composites/codeLanguages.ts";
import { blockKinds } from "../model/blockKinds.ts";
import { blockUtils } from "../model/blockUtils.ts";
import { fontSizeCommands } from "../model/fontSizeResolver.ts";
import { modelFactory } from "../model/modelFactory.ts";
import { modelQueries } from "../model/modelQueries.ts";
import type { Block, BlockStyle, LineModel, LineStyle, Mutable } from "../model/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { LatexSource } from "./LatexSource.ts";
import { mathEnvironments, readColor, textStyles, zEnvironments } from "./latexNames.ts";
import {
  aligns,
  argumentsInText,
  codes,
  declarations,
  frames,
  layoutCommands,
  lists,
  quotes,
  sections,
  signs,
  textCommands,
  toPrinted,
} from "./latexTextCommands.ts";
import { createUnknown, MathReader } from "./MathReader.ts";
import { readTabular, tabularEnvironments } from "./tabularReader.ts";

const mathOpenings: Readonly<Record<string, { readonly end: RegExp; readonly isInline: boolean }>> =
  {
    $$: { end: /\$\$/y, isInline: false },
    "\\[": { end: /\\\]/y, isInline: false },
    $: { end: /\$(?!\$)/y, isInline: true },
    "\\(": { end: /\\\)/y, isInline: true },
  };
const mathOpening = /\$\$|\$|\\[[(]/y;
/** What begins a line of its own. */
const ownLine =
  /\$\$|\\\[|\\(?:begin|end|item|chapter|section|subsection|subsubsection)(?![a-z])/iy;
const groupEnd = /\}/y;
const environmentEnd = /\\end(?![a-z])/iy;
const accent = /\\([`'^"~=.]|[Hcvukdr](?![a-z]))\s*(?:\{\s*(\\?[a-z])\s*\}|(\\?[a-z]))/iy;

/** Where empty lines may stand between two paragraphs: `text` joins to its neighbours. */
type Before = "start" | "text" | "own line";

interface Caption {
  readonly lines: readonly LineModel[];
  /** It stands before the table. */
  readonly isAbove: boolean;
}

const centered = { align: "center" } as const;

/** Reads paragraphs with their styles, lists and sections; mathematics goes to its own reader. */
export class TextReader {
  private readonly source: LatexSource;
  private readonly theoremKeys: ReadonlyMap<string, string>;
  readonly math: MathReader;
  private lines: LineModel[] = [];
  private blocks: Block[] = [];
  private lineStyle: LineStyle = {};
  private before: Before = "start";
  private listDepth = 0;
  private isInFloat = false;
  /** Of the float that is being read. */
  private caption: Caption | undefined;
  /** Kept apart: asking a text that grows letter by letter for its end takes time. */
  private isBehindBlank = false;

  /** @param theoremKeys the document's kinds of theorem by their environments */
  constructor(source: LatexSource, theoremKeys: ReadonlyMap<string, string>) {
    this.source = source;
    this.theoremKeys = theoremKeys;
    this.math = new MathReader(source, (style) => this.readInlineArgument(style));
  }

  readDocument(): readonly LineModel[] {
    this.readUntil(/(?!)/y, {});
    if (!this.source.isAtEnd()) this.source.fail();
    this.endLine();
    return this.lines;
  }

  // Lines

  private endLine(): void {
    if (this.blocks.length === 0) return;
    this.pushLine(this.blocks);
    this.blocks = [];
  }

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
    const space = this.source.expect(/\s+/y)[0];
    const breaks = space.split("\n").length - 1;
    const isBeforeOwnLine = this.source.isAtEnd() || this.source.sees(ownLine);
    if (this.blocks.length > 0) {
      if (breaks < 2 && !isBeforeOwnLine) {
        this.addText(" ", style);
        return;
      }
      this.endLine();
    }
    if (this.before === "start" || this.lineStyle.listType || this.source.isAtEnd()) return;
    const texts = (this.before === "text" ? 1 : 0) + (isBeforeOwnLine ? 0 : 1);
    for (let count = Math.floor((breaks - texts) / 2); count > 0; count -= 1) this.pushLine([]);
  }

  /** Of several blanks only the first counts, and none at the start of a line. */
  private addText(text: string, style: BlockStyle): void {
    if (text === " " && (this.isBehindBlank || this.blocks.length === 0)) return;
    this.addExactText(text, style);
  }

  private addExactText(text: string, style: BlockStyle): void {
    if (text === "") return;
    this.isBehindBlank = text === " ";
    const last = this.blocks.at(-1);
    const styled = Object.keys(style).length > 0 ? { style } : undefined;
    const block = modelFactory.createTextBlock(text, styled);
    if (last && blockUtils.are2TextBlockSameFormat(last, block)) {
      (last as Mutable<Block>).text += text;
    } else this.blocks.push(block);
  }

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

  // Content

  private readUntil(end: RegExp, given: BlockStyle): void {
    const { source } = this;
    let style = given;
    source.nested(() => {
      while (!source.isAtEnd() && !source.sees(end)) {
        const opening = source.take(mathOpening)?.[0];
        if (opening) this.readMath(opening, style);
        else if (source.sees(/\s/y)) this.readSpace(style);
        else if (source.sees(/\{/y)) this.readGroup(style);
        else if (source.sees(/\\/y)) style = this.readCommand(style);
        else {
          const run = source.expect(/[^\\{}$\s\]]+|\]/uy)[0];
          this.addText(toPrinted(run), style);
        }
      }
    });
  }

  private readGroup(style: BlockStyle): void {
    // An argument may also be one sign or a command alone
    if (!this.source.take(/\s*\{/y)) {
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
    return this.readApart(() => this.readGroup(style)).flatMap(({ blocks }) => blocks);
  }

  private readApart(read: () => void): readonly LineModel[] {
    const { before, blocks, lineStyle, lines, listDepth } = this;
    Object.assign(this, { before: "start", blocks: [], lineStyle: {}, lines: [], listDepth: 0 });
    read();
    // Blanks at the edges count here
    if (this.blocks.length > 0) this.lines.push(modelFactory.createLineFromBlocks(this.blocks));
    const found = this.lines;
    Object.assign(this, { before, blocks, lineStyle, lines, listDepth });
    return found;
  }

  private readMath(opening: string, textStyle: BlockStyle): void {
    const { end, isInline } = mathOpenings[opening] as (typeof mathOpenings)[string];
    const isDisplayStyle = isInline && this.source.take(/\s*\\displaystyle(?![a-z])/iy);
    const lines = this.math.readLines(end);
    this.source.expect(end);
    const { color } = textStyle;
    this.addArea(lines, isInline, {
      ...(color && { color }),
      ...(isDisplayStyle && { mathModeType: "\\displaystyle" }),
    });
  }

  private addArea(lines: readonly LineModel[], isInline: boolean, style: BlockStyle): void {
    const [drawing, ...others] = lines.flatMap(({ blocks }) => blocks);
    if (drawing && others.length === 0 && blockKinds.isDiagramBlock(drawing)) {
      this.addDrawing(drawing, isInline);
      return;
    }
    const definition = symbolRegistry.getCustomSymbolComponent("\\math-container");
    const area = [definition?.toModel?.("\\math-container", null, lines) ?? []].flat()[0];
    if (!area) return;
    const styled = Object.keys(style).length > 0 ? { ...area, style } : area;
    this.addBlocks([isInline ? ({ ...styled, displayMode: false } as Block) : styled]);
  }

  /** It needs no formula around it. */
  private addDrawing(drawing: Block, isInline: boolean): void {
    if (isInline) {
      this.addBlocks([drawing]);
      return;
    }
    const { lineStyle } = this;
    this.endLine();
    this.lineStyle = { ...lineStyle, ...centered };
    this.pushLine([drawing]);
    this.lineStyle = lineStyle;
  }

  /** The style for what follows in the same group. */
  private readCommand(style: BlockStyle): BlockStyle {
    const { source } = this;
    const accented = source.attempt(() => readAccent(source));
    if (accented) {
      this.addText(accented, style);
      return style;
    }
    const command = source.expect(/\\(?:[a-z]+(?:-[a-z]+)*|[\s\S])/iy)[0];
    // Blanks behind a name only end it
    if (/[a-z]$/i.test(command)) source.take(/[ \t]*(?:\n(?![ \t]*\n)[ \t]*)?/y);
    if (Object.hasOwn(textStyles, command)) this.readGroup({ ...style, ...textStyles[command] });
    else if (Object.hasOwn(signs, command)) this.addExactText(signs[command] as string, style);
    else if (Object.hasOwn(declarations, command)) return { ...style, ...declarations[command] };
    else if (fontSizeCommands.has(command)) return { ...style, fontSize: command };
    else return this.readNamed(command, style);
    return style;
  }

  private readNamed(command: string, style: BlockStyle): BlockStyle {
    const { source } = this;
    const level = command === "\\chapter" ? 0 : sections.indexOf(command.slice(1));
    switch (command) {
      case "\\begin":
        this.readEnvironment(style);
        return style;
      case "\\end":
        return source.fail();
      case "\\item":
        this.startItem(style);
        return style;
      case "\\par":
      case "\\newline":
      case "\\\\":
        source.take(/\*?(?:\s*\[[^\]]*\])?[ \t]*\n?/y);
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
        const hyperLink = link.replace(/\\([\\^#$%&~_{}])/g, "$1");
        if (command === "\\url") this.addText(hyperLink, { ...style, hyperLink });
        else this.readGroup({ ...style, hyperLink });
        return style;
      }
      case "\\caption": {
        if (!this.isInFloat) {
          this.endLine();
          this.readGroup(style);
          this.endLine();
          return style;
        }
        source.take(/\*?\s*(?:\[[^\]]*\])?/y);
        const isAbove = !this.blocks.some(blockKinds.isLatexTable) && this.lines.length === 0;
        this.caption = { isAbove, lines: this.readApart(() => this.readGroup({})) };
        return style;
      }
      case "\\xymatrix":
        this.addArea([modelFactory.createLineFromBlocks(this.math.readNamed(command))], true, {});
        return style;
      case "\\label":
        source.expect(/\s*\{[^{}]*\}/y);
        return style;
      case "\\verb": {
        const [, , code = ""] = source.expect(/\*?([^a-z*\s])([^\n]*?)\1/iy);
        this.addExactText(code, { ...style, ...textStyles["\\texttt"] });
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
        source.take(/\*/y);
        source.skipGroup();
        this.addText(" ", style);
        return style;
      case "\\includegraphics": {
        const [, file] = source.expect(/\*?(?:\s*\[[^\]]*\]){0,2}\s*\{([^{}]*)\}/y);
        this.addBlocks([createUnknown(`${command}{${file}}`)]);
        return style;
      }
      case "\\paragraph":
      case "\\subparagraph":
        source.take(/\*/y);
        this.endLine();
        this.readGroup({ ...style, isBold: true });
        this.addText(" ", style);
        return style;
      case "\\ref":
      case "\\pageref":
      case "\\autoref":
      case "\\cref":
      case "\\Cref":
      case "\\eqref": {
        const label = source.expect(/\s*\{([^{}]*)\}/y)[1] as string;
        // Only equations are known by their labels.
        if (command !== "\\eqref" && !/^eqn?\b/i.test(label)) {
          this.addText(label, style);
          return style;
        }
        const refTagId = source.getTagId(label);
        this.addBlocks([{ ...modelFactory.createComposite("\\tag-ref"), refTagId }]);
        return style;
      }
      default:
        if (layoutCommands.has(command)) this.skipArguments(layoutCommands.get(command) ?? 0);
        else if (level < 0) this.readSymbol(command, style);
        else this.readSection(level, style);
        return style;
    }
  }

  private skipArguments(count: number): void {
    this.source.take(/\*?(?:\s*\[[^\]]*\])?/y);
    for (let index = 0; index < count && this.source.sees(/\s*\{/y); index += 1) {
      this.source.skipGroup();
    }
  }

  private readSymbol(found: string, style: BlockStyle): void {
    const command = textCommands.get(found) ?? found;
    const info = symbolRegistry.getByName(command);
    if (info?.symbol && !info.type) {
      this.addText(info.symbol, style);
      return;
    }
    const definition = symbolRegistry.getCustomSymbolComponent(command);
    if (!info || !definition?.toModel) {
      // Other signs only space or join what stands around them.
      if (/^\\[)\]]$/.test(command)) this.source.fail();
      if (!/[a-z]/i.test(command)) return;
      this.addBlocks([createUnknown(command)]);
      return;
    }
    const infos = [definition.getSymbolInfo()].flat();
    const isText = infos.some((known) => known.insertInTextModeOnly);
    const elements = Object.keys(definition.getModelMeta?.().elements ?? {});
    const count = argumentsInText.get(command) ?? (isText ? elements.length : undefined);
    if (count !== undefined) {
      // Such as the page of a citation
      this.source.take(/\s*\[[^\]]{0,200}\](?=\s*\{)/y);
      const args = Array.from({ length: count })
        .filter(() => this.source.sees(/\s*\{/y))
        .map(() => this.readApart(() => this.readGroup({})));
      this.addBlocks([definition.toModel(command, null, ...args) ?? []].flat());
      return;
    }
    // A formula whose signs were forgotten
    this.addArea([modelFactory.createLineFromBlocks(this.math.readNamed(command))], true, {});
  }

  // Structure

  private readSection(level: number, style: BlockStyle): void {
    this.source.take(/\*/y);
    this.endLine();
    const { lineStyle } = this;
    this.lineStyle = { listType: "section", ...(level > 0 && { indentIndex: level }) };
    this.readGroup(style);
    if (this.blocks.length > 0) this.endLine();
    else this.pushLine([]);
    this.lineStyle = lineStyle;
  }

  private startItem(style: BlockStyle): void {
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
    if (mathEnvironments.has(name)) {
      this.addBlocks(this.math.readMathEnvironment(name, true, star !== ""));
      return;
    }
    if (zEnvironments.has(name)) {
      this.addBlocks(this.math.readZEnvironment(name));
      return;
    }
    if (tabularEnvironments.has(name)) {
      const readLines = (end: RegExp) => this.readApart(() => this.readUntil(end, {}));
      const table = source.nested(() => readTabular(source, name, star !== "", readLines));
      this.expectEnvironmentEnd(name);
      this.addBlocks([table]);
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
    const theoremKey = this.theoremKeys.get(name);
    if (theoremKey !== undefined) {
      this.readTheorem(name, theoremKey);
      return;
    }
    if (name === "proof") {
      this.readProof(style);
      return;
    }
    const outer = { lineStyle: this.lineStyle, listDepth: this.listDepth };
    const isAlign = Object.hasOwn(aligns, name);
    const isList = Object.hasOwn(lists, name);
    const isQuote = quotes.has(name);
    const isKnown = isAlign || isList || isQuote || frames.has(name);
    if (frames.has(name)) this.skipArguments(name === "minipage" ? 1 : 0);
    if (isKnown) this.endLine();
    else this.blocks.push(createUnknown(`\\begin{${name}${star}}`));
    if (isAlign) this.lineStyle = { align: aligns[name as keyof typeof aligns] };
    if (isQuote) this.lineStyle = { indentIndex: 1 };
    if (isList) {
      source.take(/\s*\[[^\]]*\]/y);
      const indentIndex = this.listDepth;
      const listType = lists[name as keyof typeof lists];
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
      this.source.take(/(?:\s*\[[^\]]*\])?(?:[ \t]*\{[a-z+#]+\})?[ \t]*\n?/iy)?.[0] ?? "";
    const code = this.source.takeUntil(`\\end{${name}${star}}`).replace(/\n[ \t]*$/, "");
    const lines = code.split("\n").map((line) => modelFactory.createPureTextLine(line));
    const language = codeLanguages.findNamedLanguage(options);
    const block = modelFactory.createComposite("\\code-section");
    const elements = { rawCode: modelFactory.createEditorWith(lines) };
    this.addBlocks([{ ...block, elements, ...(language && { language }) } as Block]);
  }

  private readTheorem(environment: string, theoremKey: string): void {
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
    this.addBlocks([{ ...block, theoremKey }]);
  }

  private readProof(style: BlockStyle): void {
    this.endLine();
    const name = { ...style, isItalic: true };
    if (this.source.take(/\s*\[/y)) {
      this.readUntil(/\]/y, name);
      this.source.expect(/\]/y);
    } else this.addText("Proof", name);
    this.addText(". ", name);
    this.source.take(/\s+/y);
    this.readUntil(environmentEnd, style);
    this.expectEnvironmentEnd("proof");
    this.addBlocks([modelFactory.createComposite("\\qed")]);
    this.endLine();
  }

  private expectEnvironmentEnd(name: string): void {
    this.source.expect(environmentEnd);
    if (this.source.readEnvironmentName().name !== name) this.source.fail();
  }

  private readFloat(style: BlockStyle): void {
    this.source.take(/\s*\[[^\]]*\]/y);
    this.endLine();
    this.isInFloat = true;
    const lines = this.readApart(() => this.readUntil(environmentEnd, style));
    this.isInFloat = false;
    this.expectEnvironmentEnd("table");
    this.lines.push(...joinCaption(lines, this.caption));
    this.caption = undefined;
    this.before = "own line";
  }
}

/** The table with its caption, in the middle of a line. */
function joinCaption(lines: readonly LineModel[], caption: Caption | undefined): LineModel[] {
  let isJoined = caption === undefined;
  const joined = lines.map((line) => {
    if (!line.blocks.some(blockKinds.isLatexTable)) return line;
    const blocks = line.blocks.map((block) => {
      if (isJoined || !caption || !blockKinds.isLatexTable(block)) return block;
      isJoined = true;
      const captionLines = caption.lines.map((text) => ({ ...text, style: centered }));
      const elements = { ...block.elements, caption: modelFactory.createEditorWith(captionLines) };
      return { ...block, elements, ...(caption.isAbove && { capPos: "above" }) };
    });
    return { ...line, blocks, style: centered };
  });
  return isJoined || !caption ? joined : [...joined, ...caption.lines];
}

/** The registry knows letters with accents by their commands in text. */
function readAccent(source: LatexSource): string | undefined {
  const found = source.take(accent);
  const letter = (found?.[2] ?? found?.[3])?.replace("\\", "");
  return found ? symbolRegistry.getByName(`\\${found[1]}{${letter}}`)?.symbol : undefined;
}
