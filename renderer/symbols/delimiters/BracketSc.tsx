/*
 * Describes one side of a delimiter to the symbol registry: its palette entry, its fresh block and
 * its LaTeX and MathML. Each instance holds just its catalogue row, so whatever differs between
 * blocks, such as being stretched, has to come from the block passed in.
 */
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { SingleBlock } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../CustomSymbolComponent.ts";
import type { ConvertOptions, MathmlNode, SymbolInfo } from "../types.ts";
import { BracketBlockView } from "./BracketBlockView.tsx";
import type { Delimiter } from "./delimiterCatalogue.ts";

const heightDescription = "Height adjust automatically by its content";

/** One side of a stretchy delimiter. LaTeX and MathML need to know whether it is stretched, which
 * its view writes on the block. */
export class BracketSc extends CustomSymbolComponent {
  readonly isBracket = true;
  private readonly delimiter: Delimiter;

  constructor(delimiter: Delimiter) {
    super();
    this.delimiter = delimiter;
  }

  getLatextName = (): string => this.delimiter.command;
  getSymbol = (): string => this.delimiter.symbol;
  getViewComponent = () => BracketBlockView;
  /**
   * The view finds the same catalogue row again by this text.
   */
  override getModel = (): SingleBlock => modelFactory.createSingleBlock(this.delimiter.blockText);
  /** Delimiters are read one by one, where the reader meets them. */
  toModel = () => null;

  getSymbolInfo(): SymbolInfo {
    const { blockText, command, isOpening, kind, symbol } = this.delimiter;
    // Its symbol is an empty string, so the palette gets a drawn icon instead.
    if (kind === "empty") {
      return this.fillSymbolInfo({
        type: "composite",
        names: [command],
        description: isOpening ? "Left empty bracket!" : "Right empty bracket!",
        renderSymbol: () => <EmptyIcon isOpening={isOpening} />,
      });
    }
    // A typed bracket answers to two names, "\left(" and "(", and both go into the search text.
    return this.fillSymbolInfo({
      type: "single",
      names: blockText === command ? [command] : [command, blockText],
      symbol,
      description: heightDescription,
      ...(kind === "angle" && { filterTag: isOpening ? "langle" : "rangle" }),
    });
  }

  /**
   * The stretch plays no part here: a block at normal size is also written with "\left" or
   * "\right". So "\lfloor" gives "\left\lfloor " with a space, "(" gives "\left(" without, and "<"
   * gets its space for MathJax only.
   */
  toLatex(_block: unknown, { mathType }: ConvertOptions): string {
    const { isOpening, latex } = this.delimiter;
    const text = (isOpening ? "\\left" : "\\right") + latex;
    // A letter behind a command would become part of its name
    const needsSpace = /[a-z]$/i.test(latex) || latex === "|" || latex === ".";
    const isAngle = latex === "<" || latex === ">";
    return needsSpace || (isAngle && mathType === "mathjax") ? `${text} ` : text;
  }

  /**
   * A block that no view has marked yet is written without the stretchy attribute.
   */
  toMathml({ ___normal: isNormal }: SingleBlock): MathmlNode {
    const { symbol } = this.delimiter;
    return { type: "mo", fence: true, value: symbol, ...(isNormal && { stretchy: false }) };
  }
}

function EmptyIcon({ isOpening }: { readonly isOpening: boolean }) {
  return (
    <span
      style={{
        display: "inline-block",
        width: 23,
        height: 12,
        border: "1px solid grey",
        [isOpening ? "borderLeftWidth" : "borderRightWidth"]: 4,
      }}
    />
  );
}
