/*
 * Defines how an operator with limits is created, read from LaTeX, written to LaTeX and MathML,
 * and shown in lists. Throughout, `from` holds the upper limit (the power) and `to` the lower one
 * (the index). `fromLatex` builds the block and `toLatex` turns it back, with `isLimitKind`
 * carrying `\limits`, `\nolimits` or neither between them. Subclasses replace the symbol, the
 * view, the icon and `signToMathml`, and inherit the conversions.
 */
import type { ReactNode } from "react";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, EditorModel, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import { operatorCharacters } from "../../symbols/glyphs/displayOperator.tsx";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
  WrapInfo,
} from "../../symbols/types.ts";
import { SmallSquare } from "../paletteSquares.tsx";
import { type ScriptElements, scriptsToLatex } from "../scripts/scriptLatex.ts";
import { IntegralLike } from "./IntegralLike.tsx";
import { integralOperators, type LimitOperatorBlock } from "./limitOperators.ts";

/** The base of the operators with limits, and the definition of the integrals. */
export class IntegralLikeSc extends CustomSymbolComponent {
  protected readonly command: string;

  constructor(command: string) {
    super();
    this.command = command;
  }

  /**
   * An arrow field is created before the constructor sets `command`, which does no harm because
   * the name is read at the call. A subclass can't replace it with a method, since the field on
   * the instance would hide that.
   */
  getLatextName = (): string => this.command;
  getSymbol(): string {
    return operatorCharacters.get(this.command) ?? "";
  }
  getViewComponent(): typeof IntegralLike {
    return IntegralLike;
  }

  override getModelMeta(): ModelMeta {
    return {
      text: this.command,
      keyInsertOnSelection: "from",
      elements: {
        from: { defaultHide: true, onRemove: "only" },
        to: { defaultHide: true, onRemove: "only" },
      },
    };
  }

  getSymbolInfo(): SymbolInfo {
    const symbol = this.getSymbol();
    const { description, filterTag } = integralOperators[this.command] ?? {};
    return {
      type: "composite",
      names: [this.command, symbol],
      symbol,
      description,
      filterTag,
      searchText: `${this.command} ${symbol}${description}`,
      height: 40,
      hasExpanded: true,
      renderSymbol: (isExpanded) => this.renderIcon(isExpanded),
    };
  }

  protected renderIcon(isExpanded: boolean | undefined): ReactNode {
    return (
      <span className="icon-integral-symbol">
        <SmallSquare className="square-down" isHidden={!isExpanded} />
        <SmallSquare className="square-up" isHidden={!isExpanded} />
        <span className="align-end">{this.getSymbol()}</span>
      </span>
    );
  }

  /** @param limitsWord `\limits`, `\nolimits` or nothing
   * @param scripts the scripts that stood behind the operator */
  fromLatex(limitsWord: string | undefined, scripts: CompositeBlock | undefined) {
    // Without scripts there are no limits at all. With scripts both areas exist, and the one that
    // wasn't written is an empty editor: `\int_0` puts the 0 in `to` and leaves `from` empty.
    const elements: { [key: string]: EditorModel } = {};
    if (scripts) {
      const { indexValue, powerValue } = scripts.elements;
      elements.from = powerValue ?? modelFactory.createEmptyEditor();
      elements.to = indexValue ?? modelFactory.createEmptyEditor();
    }
    const block: LimitOperatorBlock = { ...modelFactory.createComposite(this.command), elements };
    // Without a word the property stays absent rather than false. The view then uses its default
    // placement, and `toLatex` writes no word either.
    return limitsWord ? { ...block, isLimitKind: limitsWord === "\\limits" } : block;
  }

  toModel = (): CompositeBlock => this.fromLatex(undefined, undefined);

  toLatex(
    { elements, isLimitKind, text }: LimitOperatorBlock,
    options: ConvertOptions,
    converter: LatexWriter,
    { blockIndex, wrapBlocks }: WrapInfo,
  ): string {
    // The pattern matches `\oiint` and `\oiiint` but not `\oint`. For MathJax the matching
    // commands are recorded as unsupported and returned before any limits are written.
    const isDefined = options.textType === "latex-latex" || !/^\\oii/.test(text);
    if (options.mathType === "mathjax" && !isDefined) {
      options.convertedInfo?.addUnSupportedLatex(text);
      return `${text} `;
    }
    // Empty areas count as missing, so the empty editor that `fromLatex` adds beside a single
    // limit isn't written out.
    const limits: ScriptElements = {
      powerValue: this.isEmptyEditor(elements.from) ? undefined : elements.from,
      indexValue: this.isEmptyEditor(elements.to) ? undefined : elements.to,
    };
    // Braces around them would part the limits from their operator.
    const alone = { latexArray: [], blockIndex: 0, wrapBlocks: [] };
    const scripts = scriptsToLatex(limits, options, converter, alone) as string;
    // The keys are the value as a string, including "undefined" for no choice. A placement is
    // written only along with limits: `\int` with `true` and a lower limit gives `\int\limits `
    // and then the script.
    const words = { true: "\\limits ", false: "\\nolimits ", undefined: " " };
    // A script of its own isn't a limit
    const end = blockUtils.isPowerIndex(wrapBlocks[blockIndex + 1]?.block) ? "{}" : "";
    // The closing `{}` gives a script block that follows a base of its own; otherwise LaTeX would
    // take that script for a limit of this operator.
    return text + (scripts ? words[`${isLimitKind}`] : " ") + scripts + end;
  }

  /**
   * Presence decides here and not content: unlike in `toLatex`, an empty editor still leads to
   * `munderover`.
   */
  toMathml({ elements: { from, to } }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const hasLimits = Boolean(from || to);
    const base = this.signToMathml(hasLimits);
    if (!hasLimits) return base;
    return {
      type: "munderover",
      base,
      overscript: generator.generateEditor(from),
      underscript: generator.generateEditor(to),
    };
  }

  protected signToMathml(hasLimits: boolean): MathmlNode {
    const sign = { type: "mo", value: this.getSymbol(), largeop: true } as const;
    return hasLimits ? { ...sign, movablelimit: true } : sign;
  }
}

export const integralDefinitions = Object.keys(integralOperators).map(
  (command) => new IntegralLikeSc(command),
);
