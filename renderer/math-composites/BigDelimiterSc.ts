/*
 * Connects the delimiter block with the symbol list, LaTeX and MathML. A chosen symbol and a
 * command that was read both end in createBlock, which sets the block's text from its side.
 * Writing goes by the fields instead of that text: the shape is resolved to a delimiter name,
 * which the shared bracket tables turn into a LaTeX sign or a character.
 */
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import { bracketSizes } from "../symbols/glyphs/bracketSizes.ts";
import type { MathmlNode, SymbolInfo } from "../symbols/types.ts";
import { BigDelimiter } from "./BigDelimiter.tsx";
import {
  type BigDelimiterBlock,
  type BigDelimiterShape,
  bigDelimiterSizes,
  getDelimiterName,
  latexDelimiters,
} from "./bigDelimiters.ts";

type Fields = Pick<BigDelimiterBlock, "bracketName" | "size" | "isClose">;

/** A delimiter whose size the user chooses, whatever stands beside it. */
export class BigDelimiterSc extends CustomSymbolComponent {
  getViewComponent = () => BigDelimiter;
  override getModelMeta = (): ModelMeta => ({ text: "\\bigl", elements: {} });

  getSymbolInfo = (): readonly SymbolInfo[] =>
    entries.map(({ name, symbol, description, filterTag }) =>
      this.fillSymbolInfo({
        type: "composite",
        names: [name],
        symbol,
        description,
        ...(filterTag && { filterTag }),
      }),
    );

  override getModel(info?: SymbolInfo): BigDelimiterBlock {
    // Symbols are found by their first name. Without an info, or with an unknown name, the first
    // entry serves: an opening brace of size "big".
    const entry = entries.find(({ name }) => name === info?.names[0]) ?? entries[0];
    return createBlock((entry as Entry).fields);
  }

  /** Whether there is a shape for the delimiter that LaTeX names so. */
  knows = (token: string): boolean => Object.hasOwn(latexDelimiters, token);

  /** @param size what stands between "\" and the side
   * @param side "l", "r" or nothing
   * @param token the delimiter as LaTeX has it */
  fromLatex(size: string, side: string | undefined, token = "("): BigDelimiterBlock {
    // Some tokens settle the side themselves, and then the table wins over `side`. An unknown
    // token becomes a parenthesis, which closes only after "r".
    const [bracketName, isClose] = latexDelimiters[token] ?? ["parenthesis"];
    return createBlock({
      size: size in bigDelimiterSizes ? (size as BigDelimiterBlock["size"]) : "big",
      bracketName,
      isClose: isClose ?? side === "r",
    });
  }

  toLatex(block: CompositeBlock): string {
    const { isClose, size } = block as BigDelimiterBlock;
    const sign = bracketSizes.bracketNameToLatex(getDelimiterName(block as BigDelimiterBlock));
    // The side is written even if the command that was read had none: size "Big" with `isClose`
    // false gives `\Bigl` before the sign.
    return `\\${size}${isClose ? "r" : "l"}${sign}`;
  }

  toMathml(block: CompositeBlock): MathmlNode {
    const delimiter = block as BigDelimiterBlock;
    // Equal minimum and maximum sizes hold the operator at the chosen height, so it doesn't
    // stretch with its neighbours.
    const size = bigDelimiterSizes[delimiter.size]?.mathml ?? "1.2em";
    const value = bracketSizes.bracketNameUnicodeSymbol(getDelimiterName(delimiter));
    return { type: "mo", value, maxsize: size, minsize: size };
  }
}

function createBlock(fields: Fields): BigDelimiterBlock {
  // The text tells only the side: a block of size "Big" also has `\bigl` or `\bigr` here, and its
  // size is found in the fields.
  return { ...modelFactory.createComposite(fields.isClose ? "\\bigr" : "\\bigl"), ...fields };
}

interface Entry {
  readonly name: string;
  readonly symbol: string;
  readonly description: string;
  readonly filterTag?: string;
  readonly fields: Fields;
}

const general = "big manually adjustable bracket size ";
/**
 * Entries made here share the size "Big" and the filter tag; they differ in shape, side and the
 * words to search for.
 */
const big = (
  name: string,
  symbol: string,
  description: string,
  bracketName: BigDelimiterShape,
  isClose: boolean,
): Entry => ({
  name,
  symbol,
  description,
  filterTag: "big",
  fields: { bracketName, size: "Big", isClose },
});
/**
 * Names must stay unique, since getModel takes the first match, and the first entry doubles as its
 * fallback.
 */
const entries: readonly Entry[] = [
  {
    name: "\\bigl",
    symbol: "{ [ (",
    description: general,
    fields: { bracketName: "brace", size: "big", isClose: false },
  },
  {
    name: "\\bigr",
    symbol: "} ] )",
    description: general,
    fields: { bracketName: "brace", size: "big", isClose: true },
  },
  big("\\Big|", "big |", "big|,big | ", "vert", false),
  big("\\Big{", "big {", "big{, big {", "brace", false),
  big("\\Big}", "big }", "big }, big}", "brace", true),
  big("\\Big[", "big [", "big [, big[", "bracket", false),
  big("\\Big]", "big ]", "big ], big]", "bracket", true),
];
