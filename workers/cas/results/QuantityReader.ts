/*
 * Turns a unit node into a quantity, trying its LaTeX first and falling back on its name and
 * abbreviation. Only the degree sign and the forms that the pattern below matches are read from
 * LaTeX; for the rest the parser returns undefined and the arguments decide.
 */
import { PartReader } from "./PartReader.ts";
import { prKit } from "./prKit.ts";
import type { DumpNode, PrNode, PrQuantity } from "./types.ts";

/** Reads units of measurement, by their LaTeX where it is of a known form. */
export class QuantityReader extends PartReader {
  convert({ args = [], latex }: DumpNode): PrQuantity {
    const known = latex && this.tryParseLatex(latex);
    if (known) return known;
    // A lone argument serves as its own abbreviation.
    const [name, abbreviation = name] = this.main.m(args);
    if (abbreviation?.type !== "Var") return prKit.quantity(abbreviation ?? prKit.empty());
    return prKit.quantity(upright(abbreviation.name));
  }

  private tryParseLatex(latex: string): PrQuantity | undefined {
    if (latex === "^\\circ") {
      return prKit.quantity(prKit.pow(prKit.empty(), prKit.var("∘")));
    }
    const { command, letters, index, word } = unitLatex.exec(latex)?.groups ?? {};
    // A command without an entry in the table yields no base, which leads to the fallback.
    const base = command ? this.letterOf(command) : letters;
    if (!base) return undefined;
    const sign = prKit.var(base);
    if (index) return prKit.quantity(prKit.index(sign, prKit.var(index)));
    // Bare letters such as `kg` are left to the fallback, while a bare command such as `\Omega` is
    // enough by itself.
    if (!word) return command ? prKit.quantity(sign) : undefined;
    const text = upright(word);
    return prKit.quantity(
      latex.includes("_") ? prKit.index(sign, text) : prKit.varList([sign, text]),
    );
  }

  private letterOf(command: string): string | undefined {
    return command.length === 1 ? command : this.main.symbolLatexNames[command];
  }
}

/** `\Omega`, `m_{e}`, `\mu\text{m}`, `m_\text{e}`, `\epsilon_\text{0}` */
const unitLatex =
  /^(?:\\(?<command>[a-z]+|.)|(?<letters>[a-z]+))(?:_\{(?<index>[a-z\d]+)\}|_?\\text\{(?<word>[a-z\d]+)\})?$/i;

function upright(text: string): PrNode {
  return prKit.var(text, { normalText: true });
}
