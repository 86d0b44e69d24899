/*
 * Registers the tally command and converts its number to and from the model, LaTeX and MathML. The
 * model always carries \tallymarks, while LaTeX has \tallymark, so a hidden second entry makes the
 * written form readable again.
 */
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, LineModel, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { MathmlNode, SymbolInfo } from "../symbols/types.ts";
import { getTallyCount, type TallyBlock, TallyMarks } from "./TallyMarks.tsx";

const command = "\\tallymarks";
const firstCount = 5;

/** A number as strokes in groups of five. */
export class TallyMarksSc extends CustomSymbolComponent {
  getViewComponent = () => TallyMarks;
  override getModelMeta = (): ModelMeta => ({ text: command, elements: {} });

  getSymbolInfo = (): readonly SymbolInfo[] => {
    const info: SymbolInfo = {
      type: "composite",
      names: [command],
      symbol: "tallymarks",
      height: 25,
      renderSymbol: () => tallyIcon,
    };
    // The name in LaTeX, so that what was written can be read
    const latex: SymbolInfo = { ...info, names: ["\\tallymark"], isHidden: true };
    return [info, latex].map((entry) => this.fillSymbolInfo(entry));
  };

  /**
   * A newly inserted tally starts with one full group.
   */
  override getModel = (): TallyBlock => ({
    ...modelFactory.createComposite(command),
    value: firstCount,
  });

  toModel(
    _command: string,
    _option?: readonly LineModel[] | null,
    lines?: readonly LineModel[],
  ): TallyBlock {
    // Text that is missing or not a number becomes NaN, which fails the comparison just as 0 and
    // negatives do, and the default of 5 is used. "7" gives 7, and a fraction is stored unrounded.
    const count = Number(lines?.[0]?.blocks[0]?.text);
    return count > 0 ? { ...this.getModel(), value: count } : this.getModel();
  }

  toLatex = (block: CompositeBlock): string => `\\tallymark{${getTallyCount(block)}}`;
  toMathml = (block: CompositeBlock): MathmlNode => ({
    type: "mtext",
    value: `tally mark ${getTallyCount(block)}`,
  });
}

/**
 * Four upright strokes and the one across them. It may stand below the class because it is read
 * only when an icon is rendered.
 */
const tallyIcon = (
  <svg width="24" height="15" stroke="currentColor" strokeWidth="1.5" aria-hidden="true">
    <path d="M6 0V15M10.5 0V15M15 0V15M19.5 0V15M1.5 12.5L22.5 2.5" />
  </svg>
);
