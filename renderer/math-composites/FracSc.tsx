/*
 * Defines the stacked fractions, with one symbol for each of four commands. They share the view
 * and the elements and differ in the text of the block, which getModel sets from the chosen
 * symbol. That text is what the view and toMathml later read to settle the size.
 */
import type { CompositeBlock, ModelMeta } from "../model/records/types.ts";
import type { MathmlGenerator, MathmlNode, SymbolInfo } from "../symbols/types.ts";
import { ArgumentsSc } from "./ArgumentsSc.ts";
import { Frac } from "./Frac.tsx";
import { BigSquare } from "./paletteSquares.tsx";

/** Command to description. */
const variants = {
  "\\frac": "fraction",
  "\\cfrac": "Output fractions with the same size characters",
  "\\dfrac": "Normal fractions font in \\inline-math",
  "\\tfrac": "Smaller fractions font in \\math-container",
};

/** Stacked fractions. The command tells at which size they are set. */
export class FracSc extends ArgumentsSc {
  constructor() {
    // The numerator comes first, as in the arguments of \frac.
    super(["value", "sub1"]);
  }

  getViewComponent = () => Frac;
  override getModelMeta = (): ModelMeta => ({
    text: "\\frac",
    keyInsertOnSelection: "value",
    elements: { value: { onRemove: "all" }, sub1: { onRemove: "all" } },
  });

  getSymbolInfo = (): readonly SymbolInfo[] =>
    Object.entries(variants).map(([command, description]) =>
      this.fillSymbolInfo({
        type: "composite",
        names: [command],
        description,
        filterTag: "fraction",
        height: 30,
        renderSymbol: () => fractionIcon,
      }),
    );

  /**
   * The chosen command is put on a copy of the fraction that the base class makes. Without a
   * symbol, or with a name that variants doesn't list, that fraction is returned as it is.
   */
  override getModel(info?: SymbolInfo): CompositeBlock {
    const fraction = super.getModel(info) as CompositeBlock;
    const command = info?.names[0];
    return command && command in variants ? { ...fraction, text: command } : fraction;
  }

  toMathml({ elements, text }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const fraction: MathmlNode = {
      type: "mfrac",
      numerator: generator.generateEditor(elements.value),
      denominator: generator.generateEditor(elements.sub1),
    };
    // A plain \frac leaves its size to the MathML renderer, which goes by the surroundings. The
    // other commands fix it: scriptlevel 0 undoes the shrinking of outer levels, and displaystyle
    // is false for \tfrac and true for \dfrac and \cfrac.
    if (text === "\\frac") return fraction;
    return {
      type: "mstyle",
      displaystyle: text !== "\\tfrac",
      scriptlevel: "0",
      element: fraction,
    };
  }
}

const fractionIcon = (
  <span className="icon-fraction">
    <BigSquare />
    <span className="bar" />
    <BigSquare />
  </span>
);
