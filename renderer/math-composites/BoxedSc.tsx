/*
 * Defines the framed composites: how they appear in the symbol list, which view draws them and how
 * they are written as LaTeX or, for two of them, MathML. Each keeps its content in a single
 * element, "value". The shared base supplies the model and the symbol info from a command and a
 * symbol name, while the subclasses decide on the output, which depends on the kind of text wanted
 * and on whether it stands in a formula.
 */
import type { ReactNode } from "react";
import type { CompositeBlock, ModelMeta } from "../model/records/types.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../symbols/types.ts";
import { Boxed, TextCircled } from "./Boxed.tsx";
import { keepNotes, writeInlineText } from "./latexArguments.ts";
import { BigSquare } from "./paletteSquares.tsx";
import { SingleEditorSc } from "./SingleEditorSc.ts";
import { StyledBox } from "./StyledBox.tsx";

/** A frame around content. A selection isn't moved into it. */
abstract class FrameSc extends SingleEditorSc {
  override getModelMeta = (): ModelMeta => ({
    text: this.getLatextName(),
    elements: { value: { onRemove: "all" } },
  });

  /**
   * This has to stay a method and not become an arrow field: StyledBoxSc calls it through `super`,
   * which finds only what is on the prototype.
   */
  override getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.getLatextName(), this.getSymbol()],
      symbol: this.getSymbol(),
      height: 25,
      // The icon is declared further down, which works because it is read when the function is
      // called.
      renderSymbol: () => squareIcon,
    });
  }
}

class BoxedSc extends FrameSc {
  getLatextName = (): string => "\\boxed";
  getSymbol = (): string => "boxed";
  getViewComponent = () => Boxed;

  /**
   * Content is written as a displayed formula even if the box stands in a line of text, as the
   * view shows it.
   */
  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    return super.toLatex(block, { ...options, displayMode: true }, converter);
  }

  toMathml = ({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode => ({
    type: "menclose",
    notation: "box",
    element: generator.generateEditor(elements.value),
  });
}

/** Boxes of text with a style of their own. In a document, the box over whole lines is defined. */
class StyledBoxSc extends FrameSc {
  private readonly command: string;
  private readonly symbol: string;

  constructor(command: string, symbol: string) {
    super();
    this.command = command;
    this.symbol = symbol;
  }

  getLatextName = (): string => this.command;
  getSymbol = (): string => this.symbol;
  getViewComponent = () => StyledBox;
  override getSymbolInfo = (): SymbolInfo => ({
    ...super.getSymbolInfo(),
    insertInTextModeOnly: true,
  });

  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const value = this.writeArguments(block, { ...options, inTable: true }, converter);
    // The two styled boxes differ here by their command alone, so this string must match the one
    // given to the constructor below.
    const isInline = this.command === "\\inline-boxed";
    if (options.textType !== "latex-latex") return (isInline ? "\\boxed" : this.command) + value;
    // "\\boxed" would set the words as a formula.
    if (isInline) {
      return keepNotes(`\\fbox{${writeInlineText(block.elements.value, options, converter)}}`);
    }
    // Stored under the command's name, so many boxes in a document share one definition.
    options.headers?.set(boxOverLines, boxDefinition);
    return `\n${boxOverLines}${value}\n`;
  }
}

class TextCircledSc extends FrameSc {
  getLatextName = (): string => "\\textcircled";
  getSymbol = (): string => "textcircled";
  getViewComponent = () => TextCircled;

  override getSymbolInfo = (): SymbolInfo => ({
    type: "composite",
    names: ["\\textcircled"],
    symbol: "textcircled",
    height: 25,
    searchText: "circle",
    description: "circle, circle box",
    renderSymbol: () => circleIcon,
  });

  /** LaTeX's own circle has room for one character. */
  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const value = this.writeArguments(block, options, converter);
    // The value still has its braces. In a formula, `{a}` and `{}` pass as text, while `{x+1}`
    // doesn't match and becomes `{\ensuremath{x+1}}`.
    const isText = !options.inMathExpression || /^\{[a-z\d]?\}$/i.test(value);
    // Both are set as text
    const content = isText ? value : `{\\ensuremath${value}}`;
    // Longer content gets an ellipse drawn by TikZ, with its baseline on that of the words, so
    // that it lines up with the text around it.
    return this.isEmptyOrOneCharEditor(block.elements.value)
      ? `\\textcircled${content} `
      : `\\tikz[baseline=(char.base)]{\\node[ellipse,draw] (char) ${content};}\n`;
  }

  toMathml = ({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode => ({
    type: "menclose",
    notation: "circle",
    element: generator.generateEditor(elements.value),
  });
}

const boxOverLines = "\\boxedcontainer";
/**
 * The minipage is narrower than the line by the frame's padding and rule on both sides, so box and
 * frame together fill the line exactly. The `+m` lets the argument contain several paragraphs, and
 * a command that already exists under this name is kept.
 */
const boxDefinition = String.raw`\ProvideDocumentCommand{${boxOverLines}}{ +m }{\noindent
\fbox{\begin{minipage}{\dimexpr\linewidth-2\fboxsep-2\fboxrule\relax}#1\end{minipage}}}`;

const frame = { display: "inline-block", border: "1px solid" } as const;
const squareIcon: ReactNode = <span style={{ ...frame, width: 10, height: 10, marginLeft: 3 }} />;
const circleIcon: ReactNode = (
  <span style={{ ...frame, width: 14, height: 14, borderRadius: 10, textAlign: "center" }}>
    <BigSquare style={{ display: "block", margin: "3px auto" }} />
  </span>
);

export const boxDefinitions = [
  new BoxedSc(),
  new StyledBoxSc("\\boxed-container", "Boxed Container"),
  new StyledBoxSc("\\inline-boxed", "Inline Boxed"),
  new TextCircledSc(),
];
