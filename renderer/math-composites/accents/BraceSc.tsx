/*
 * Defines the two brace commands for the palette and converts their blocks from and to LaTeX and
 * to MathML. In the model the label is the element `sub1` of the brace, while LaTeX writes it as a
 * script behind the braces, so `fromLatex` takes it out of the scripts and `toLatex` writes it
 * back. One instance serves one command, and what differs between the two is looked up in
 * `braces`.
 */
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, LineModel, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../../symbols/types.ts";
import { BigSquare, SmallSquare } from "../paletteSquares.tsx";
import { Brace } from "./Brace.tsx";
import { UnderSign } from "./overIcons.tsx";

/**
 * `script` is the element of a script block that becomes the label, and `label` is the sign that
 * LaTeX writes before it. The two must name the same side.
 */
const braces = {
  "\\underbrace": { sign: "⏟", label: "_", script: "indexValue" },
  "\\overbrace": { sign: "⏞", label: "^", script: "powerValue" },
} as const;

/** A brace under or over a value, with a label beyond the brace. */
export class BraceSc extends CustomSymbolComponent {
  private readonly command: keyof typeof braces;

  constructor(command: keyof typeof braces) {
    super();
    this.command = command;
  }

  getViewComponent = () => Brace;
  override getModelMeta = (): ModelMeta => ({
    text: this.command,
    elements: { value: { onRemove: "all" }, sub1: { defaultHide: true, onRemove: "only" } },
  });
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: [this.command],
      symbol: braces[this.command].sign,
      height: 28,
      hasExpanded: true,
      // There is one drawing, for the brace below; the over form is the same icon turned by its
      // class. The small square stands for the label and shows only when expanded.
      renderSymbol: (isExpanded) => (
        <span className={this.isOver() ? "over-icon upside-down" : "over-icon"}>
          <BigSquare />
          <UnderSign shape="brace" />
          <SmallSquare isHidden={!isExpanded} />
        </span>
      ),
    });

  private isOver = (): boolean => this.command === "\\overbrace";

  /** LaTeX has the label as a script behind the braced content. Another one stays a script. */
  fromLatex(lines: readonly LineModel[], scripts?: CompositeBlock): readonly CompositeBlock[] {
    const { [braces[this.command].script]: label, ...others } = scripts?.elements ?? {};
    const value = modelFactory.createEditorWith(lines);
    const brace = {
      ...modelFactory.createComposite(this.command),
      elements: { value, ...(label && { sub1: label }) },
    };
    // The script that is left is of the opposite kind: behind an underbrace it can only be a
    // power, behind an overbrace an index. It follows the brace as a block of its own.
    if (Object.keys(others).length === 0) return [brace];
    const script = modelFactory.createComposite(this.isOver() ? "\\index" : "\\power");
    return [brace, { ...script, elements: others }];
  }

  /**
   * Without scripts `fromLatex` returns the brace alone, so the first block is the whole result.
   */
  toModel = (
    _command: string,
    _option?: readonly LineModel[] | null,
    lines: readonly LineModel[] = [],
  ): CompositeBlock => this.fromLatex(lines)[0] as CompositeBlock;

  toLatex({ elements }: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const { sub1, value } = elements;
    const label =
      sub1 && `${braces[this.command].label}{${converter.toLatexFromEditor(sub1, options)}}`;
    return `${this.command}{${converter.toLatexFromEditor(value, options)}}${label ?? ""}`;
  }

  /**
   * The sign is bound to the value first and the label is then placed on that pair, which keeps
   * the label outside the brace.
   */
  toMathml({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const { sign } = braces[this.command];
    const place = (base: MathmlNode, script: MathmlNode): MathmlNode =>
      this.isOver()
        ? { type: "mover", base, overscript: script }
        : { type: "munder", base, underscript: script };
    const braced = place(generator.generateEditor(elements.value), { type: "mo", value: sign });
    return elements.sub1 ? place(braced, generator.generateEditor(elements.sub1)) : braced;
  }
}
