/*
 * Defines two slashed fractions, a normal and a smaller one, that share a view and differ in the
 * text of the block. The slash is a matter of the editor: LaTeX gets a stacked \frac and MathML a
 * plain mfrac, both with the numerator first. Neither output tells which of the two commands the
 * block had.
 */
import type { CompositeBlock, ModelMeta } from "../model/records/types.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../symbols/types.ts";
import { ArgumentsSc } from "./ArgumentsSc.ts";
import { FracSlashed } from "./FracSlashed.tsx";
import { BigSquare } from "./paletteSquares.tsx";

/** Fractions with a slash between their parts; LaTeX has only the stacked kind. */
export class FracSlashedSc extends ArgumentsSc {
  constructor() {
    super(["value", "sub1"]);
  }

  getViewComponent = () => FracSlashed;
  override getModelMeta = (): ModelMeta => ({
    text: "\\fracslashed",
    elements: { value: { onRemove: "all" }, sub1: { onRemove: "all" } },
  });

  /**
   * The details in shared are spread first, and each entry adds its names. The first name is what
   * getModel compares to choose the size.
   */
  getSymbolInfo = (): readonly SymbolInfo[] => [
    this.fillSymbolInfo({ ...shared, names: ["\\fracslashed"] }),
    this.fillSymbolInfo({
      ...shared,
      names: ["\\tfracslashed"],
      description: "smaller \\fracslashed",
    }),
  ];

  override getModel(info?: SymbolInfo): CompositeBlock {
    const fraction = super.getModel(info) as CompositeBlock;
    const isSmaller = info?.names[0] === "\\tfracslashed";
    // The smaller size is kept in the text alone, which FracSlashed reads; the elements are the
    // same for both.
    return isSmaller ? { ...fraction, text: "\\tfracslashed" } : fraction;
  }

  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    // Display mode is switched on for the parts in a copy of the options, so the caller's object
    // stays unchanged.
    return `\\frac${this.writeArguments(block, { ...options, displayMode: true }, converter)}`;
  }

  toMathml({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    return {
      type: "mfrac",
      numerator: generator.generateEditor(elements.value),
      denominator: generator.generateEditor(elements.sub1),
    };
  }
}

const shared = {
  type: "composite",
  symbol: "fracslashed",
  height: 25,
  // A function, since this constant is read when the symbols are asked for and the icon need not
  // exist before it is drawn.
  renderSymbol: () => (
    <span className="icon-fraction-slashed">
      <BigSquare />
      <span>/</span>
      <BigSquare />
    </span>
  ),
} as const;
