/*
 * Builds the typed-text blocks of mathematics and writes them out as LaTeX and MathML. The
 * instances in the exported list tie a LaTeX name to the view that draws its block. A model comes
 * in through toModel, and the writers get the stored block as an argument, so the instances keep
 * no document state. The raw source kind sends both its writers through one reader, which first
 * brings old blocks to the current element name; either writer can therefore run before the block
 * has been drawn.
 */
import { layoutConstants } from "../../editor-view/layoutConstants.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import type { Block, CompositeBlock, LineModel, ModelMeta } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../../symbols/types.ts";
import { writeInlineText } from "../latexArguments.ts";
import { BigSquare } from "../paletteSquares.tsx";
import { SingleEditorSc } from "../SingleEditorSc.ts";
import {
  Mathbb,
  moveOldElement,
  NormalText,
  NotFoundSymbol,
  OperatorName,
  RawLatex,
  type RawLatexBlock,
} from "./textAreas.tsx";

/**
 * The views take their element names from the same constants, so model and view can't drift apart
 * over a key.
 */
const { rawLatexSymbolElementName, textSymbolElementName } = layoutConstants;

/** Text between mathematics. */
class NormalTextSc extends SingleEditorSc {
  getLatextName = (): string => "\\text";
  getSymbol = (): string => "text";
  getViewComponent = () => NormalText;
  override getModelMeta = (): ModelMeta => ({
    text: "\\text",
    elements: { [textSymbolElementName]: { onRemove: "all" } },
  });

  /** The reader hands over the text itself. */
  override toModel(text: string): CompositeBlock {
    const editor = modelFactory.createEditorWith(text.replaceAll("\t\r\n", " "));
    return {
      ...modelFactory.createComposite("\\text"),
      elements: { [textSymbolElementName]: editor },
    };
  }

  override toLatex(
    { elements }: CompositeBlock,
    options: ConvertOptions,
    converter: LatexWriter,
  ): string {
    // The inner braces belong to LaTeX and the outer pair to the template: when writeInlineText
    // gives "if x", the result is \text{if x}.
    return `\\text{${writeInlineText(elements[textSymbolElementName], options, converter)}}`;
  }

  toMathml({ elements }: CompositeBlock): MathmlNode {
    // A block without the element, a line or any content still gives an mtext, with an empty
    // value.
    const text = elements[textSymbolElementName]?.lines[0]?.blocks[0]?.text ?? "";
    // MathML trims and collapses ordinary spaces in a token element. No-break spaces survive, so
    // "if " keeps its distance from the symbol that follows.
    return { type: "mtext", value: text.replace(/\s/g, "\u00a0") };
  }
}

class OperatorNameSc extends SingleEditorSc {
  readonly isOperatorName = true;

  getLatextName = (): string => "\\operatorname";
  getSymbol = (): string => "";
  getViewComponent = () => OperatorName;
  override getSymbolInfo = (): readonly SymbolInfo[] => [
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\operatorname"],
      // A function, so that the icon is created only when somebody draws it and not when the
      // definition is read.
      renderSymbol: () => <BigSquare />,
    }),
  ];

  /**
   * The variant is set on the generator before the letters are generated, because MathML slants a
   * one-letter identifier unless told otherwise.
   */
  toMathml = ({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode =>
    generator.withContextMathvariant("normal").generateEditor(elements.value);
}

class MathbbSc extends SingleEditorSc {
  getLatextName = (): string => "\\mathbb";
  getSymbol = (): string => "ℕℝ";
  getViewComponent = () => Mathbb;
  override getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\mathbb", "ℕℝ"],
      symbol: "ℕℝ",
      renderSymbol: () => <span className="math-xx-icon">ℕℝ</span>,
    });

  /** The letters themselves, set in that alphabet. */
  override toModel(
    _command: string,
    _option?: readonly LineModel[] | null,
    lines?: readonly LineModel[],
  ): readonly Block[] {
    // No composite is put around the letters: the blocks of the first line come back one by one
    // with the style on them and stand directly in the surrounding line. Without an argument the
    // result is an empty list.
    return (lines?.[0]?.blocks ?? []).map((block) =>
      blockStyles.addStyle(block, "mathType", "\\mathbb"),
    );
  }

  toMathml = ({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode =>
    generator.generateEditor(elements.value);
}

/** LaTeX source that is written as it stands. */
class RawLatexSc extends SingleEditorSc {
  /**
   * TeX doesn't read a hyphen as part of a command name, so this name serves as a key in the
   * model. toLatex writes only the source and leaves the name out.
   */
  getLatextName = (): string => "\\raw-latex";
  getSymbol = (): string => "raw-latex";
  getViewComponent = () => RawLatex;
  override getModelMeta = (): ModelMeta => ({
    text: "\\raw-latex",
    keyInsertOnSelection: rawLatexSymbolElementName,
    elements: { [rawLatexSymbolElementName]: { onRemove: "all" } },
  });
  override toModel = (): Block => this.getModel();

  override toLatex(block: RawLatexBlock, options: ConvertOptions, converter: LatexWriter): string {
    // A copy, since the caller goes on using its own options. Formulas inside the source are
    // converted as if they stood outside mathematics.
    const inText = { ...options, inMathExpression: false };
    return readSource(block, (formula) =>
      converter.toLatexFromEditor(modelFactory.createEditorWith(formula), inText).trim(),
    );
  }

  /**
   * Takes the same path as toLatex, but a formula inside the source becomes plain text, as an
   * mtext can't show commands.
   */
  toMathml = (block: RawLatexBlock): MathmlNode => ({
    type: "mtext",
    value: readSource(block, (formula) =>
      modelNeighbours.writePlainText([modelFactory.createLineFromBlock(formula)], false),
    ),
  });
}

/** @param write the LaTeX of a formula that was typed or pasted into the source */
function readSource(block: RawLatexBlock, write: (formula: Block) => string): string {
  // Has to come first: the lines below look only under the current name, and an old block would be
  // written as an empty string.
  moveOldElement(block);
  // An empty string counts as no override, so clearing the settings field brings the typed element
  // back into the output.
  if (block.rawLatex) return block.rawLatex;
  const lines = block.elements[rawLatexSymbolElementName]?.lines ?? [];
  // Without its line ends "\\alpha" above "x" is another command.
  return lines
    .map(({ blocks }) => blocks.map((part) => (part.type ? write(part) : part.text)).join(""))
    .join("\n");
}

/** Stands where a symbol is that nobody knows. */
class NotFoundSymbolSc extends CustomSymbolComponent {
  getLatextName = (): string => "\\not-found-symbol";
  getSymbol = (): string => "not-found-symbol";
  getViewComponent = () => NotFoundSymbol;
  override getModel = (): CompositeBlock => modelFactory.createComposite("\\not-found-symbol");
  toModel = (): CompositeBlock => this.getModel();
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\not-found-symbol"],
      symbol: "not-found-symbol",
      isHidden: true,
    });
  /**
   * The spaces keep the mark apart from what is written before and after it.
   */
  toLatex = (): string => " ? ";
  toMathml = (): MathmlNode => ({ type: "mtext", value: "Symbol not found" });
}

/**
 * The classes aren't exported, so a new kind can be used elsewhere only once it has an instance in
 * this list.
 */
export const textAreaDefinitions = [
  new NormalTextSc(),
  new OperatorNameSc(),
  new MathbbSc(),
  new RawLatexSc(),
  new NotFoundSymbolSc(),
];
