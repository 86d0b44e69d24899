/*
 * Defines the commands that strike content through: their palette icons, their views and their
 * LaTeX and MathML output. `marks` is the single list of commands, and the exported definitions
 * are made from its keys.
 */
import type { CompositeBlock } from "../../model/records/types.ts";
import type { MathmlGenerator, MathmlNode, SymbolInfo } from "../../symbols/types.ts";
import { SingleEditorSc } from "../SingleEditorSc.ts";
import { Cancel, Not } from "./Cancel.tsx";

/**
 * Drawn in the 16 by 16 box of `CancelIcon`. Each path starts with an absolute move, so two can be
 * joined into one, as `\xcancel` does.
 */
const rising = "M3 13L13 3";
const falling = "M3 3L13 13";

/** Command to what is drawn in palettes and how MathML names the strokes. */
const marks = {
  "\\cancel": { icon: rising, notation: "updiagonalstrike" },
  "\\bcancel": { icon: falling, notation: "downdiagonalstrike" },
  "\\xcancel": { icon: falling + rising, notation: "downdiagonalstrike updiagonalstrike" },
  "\\not": { icon: rising, notation: "updiagonalstrike" },
} as const;

/** Content that is struck through. */
class CancelSc extends SingleEditorSc {
  private readonly command: keyof typeof marks;

  constructor(command: keyof typeof marks) {
    super();
    this.command = command;
  }

  getLatextName = (): string => this.command;
  /**
   * The command without its backslash, `cancel` for `\cancel`; it also serves as a second name in
   * the symbol info.
   */
  getSymbol = (): string => this.command.slice(1);
  /**
   * `Cancel` tells its three commands apart by the text of the block, so they can share a view.
   */
  getViewComponent = () => (this.command === "\\not" ? Not : Cancel);

  override getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.command, this.getSymbol()],
      symbol: this.getSymbol(),
      height: 25,
      renderSymbol: () => <CancelIcon path={marks[this.command].icon} />,
    });
  }

  /**
   * The other commands come from the cancel package, which the preamble has to load; `\not` needs
   * no package. Without `convertedInfo` the preamble is skipped and the command is still written.
   */
  override toLatex(...[block, options, converter]: Parameters<SingleEditorSc["toLatex"]>): string {
    if (this.command !== "\\not") options.convertedInfo?.addPreable("\\require{\\cancel}");
    return super.toLatex(block, options, converter);
  }

  /**
   * `notation` may hold several names separated by spaces, which is how `\xcancel` gets both
   * strokes from one element.
   */
  toMathml = ({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode => ({
    type: "menclose",
    notation: marks[this.command].notation,
    element: generator.generateEditor(elements.value),
  });
}

/**
 * The square is filled, so the stroke has to come after it to stay visible.
 */
function CancelIcon({ path }: { readonly path: string }) {
  return (
    <svg width="16" height="16" fill="none" aria-hidden="true">
      <rect x="5" y="5" width="6" height="6" fill="#fff" stroke="currentColor" />
      <path d={path} stroke="grey" />
    </svg>
  );
}

/**
 * A command added to `marks` is defined here without further code, but `Cancel` gives it the
 * rising stroke unless `getStrokes` knows it.
 */
export const cancelDefinitions = (Object.keys(marks) as (keyof typeof marks)[]).map(
  (command) => new CancelSc(command),
);
