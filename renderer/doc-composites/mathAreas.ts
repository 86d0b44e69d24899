/*
 * Defines the two kinds of mathematics that can stand in text, and writes them as LaTeX and
 * MathML. One class serves both: the command decides in `getModel` whether a new block carries
 * `displayMode`, and from then on the writers go by that flag and the block's style, not by the
 * command. The formula itself is an editor under `mathValue`, whose content is left to the
 * converter or the generator, while this class adds what goes around it.
 */
import { equationLatex } from "../math-composites/grids/equationLatex.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, LineModel, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../symbols/types.ts";
import { MathArea } from "./MathArea.tsx";

/** Mathematics inside text. An area of its own line is displayed, any other one is inline. */
class MathAreaSc extends CustomSymbolComponent {
  private readonly command: string;
  private readonly info: SymbolInfo;

  constructor(command: string, info: Omit<SymbolInfo, "names" | "type">) {
    super();
    this.command = command;
    this.info = this.fillSymbolInfo({ type: "composite", names: [command], ...info });
  }

  getSymbolInfo = () => this.info;
  getViewComponent = () => MathArea;
  override getModelMeta = (): ModelMeta => ({
    text: this.command,
    keyInsertOnSelection: "mathValue",
    elements: { mathValue: { onRemove: "all" } },
  });

  override getModel(info?: SymbolInfo): CompositeBlock {
    const area = super.getModel(info) as CompositeBlock;
    return this.command === "\\math-container" ? { ...area, displayMode: true } : area;
  }

  toModel(
    _command: string,
    _option?: readonly LineModel[] | null,
    lines?: readonly LineModel[],
  ): CompositeBlock {
    // Starts from `getModel`, so that a block read from LaTeX gets the same `displayMode` as an
    // inserted one.
    return { ...this.getModel(), elements: { mathValue: modelFactory.createEditorWith(lines) } };
  }

  toLatex(area: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const { lines = [] } = area.elements.mathValue ?? {};
    // This has to come before the wrapping below: numbered lines are written by `equationLatex`,
    // and its result is returned without `$$` or `\[` around it.
    if (area.displayMode && equationLatex.isNumbered(lines, options)) {
      return equationLatex.writeLines(lines, { ...options, displayMode: true }, converter);
    }
    const isDisplayStyle = area.style?.mathModeType === "\\displaystyle";
    const math = converter.toLatexFromEditor(area.elements.mathValue, {
      ...options,
      inMathExpression: true,
      displayMode: Boolean(area.displayMode) || isDisplayStyle,
    });
    const isStandard = options.usingStandardMathWrapper;
    // Without content the signs would begin a displayed formula, or end one
    if (!math.trim()) return "";
    // Where lines end with a command nothing stands on a line of its own
    const isDisplayed = area.displayMode && !options.newLineUsingBackSlash;
    if (isDisplayed) return isStandard ? `\\[${math}\\]` : `$$${math}$$`;
    // A displayed area also gets here when `newLineUsingBackSlash` is set. It is then written
    // inline but keeps its large style: `x^2` becomes `$\displaystyle x^2$`, or `\(\displaystyle
    // x^2\)` with the standard wrapper.
    const styled = isDisplayStyle || area.displayMode ? `\\displaystyle ${math}` : math;
    return isStandard ? `\\(${styled}\\)` : `$${styled}$`;
  }

  toMathml(area: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const content = generator.generateEditor(area.elements.mathValue);
    // A displayed block needs no `mstyle`, so the style's `mathModeType` matters for inline areas
    // alone.
    if (area.displayMode) return { type: "math", display: "block", elements: [content] };
    const isDisplayStyle = area.style?.mathModeType === "\\displaystyle";
    return {
      type: "math",
      display: "inline",
      elements: [
        isDisplayStyle ? { type: "mstyle", displaystyle: true, element: content } : content,
      ],
    };
  }
}

export const mathAreaDefinitions = [
  new MathAreaSc("\\math-container", {
    symbol: "∑",
    description: "Formula or equation, displayed on a line of its own",
    height: 25,
    insertInTextModeOnly: true,
  }),
  new MathAreaSc("\\inline-math", {
    symbol: "$",
    description: "Formula in the text",
    height: 25,
    insertInTextModeOnly: true,
  }),
];
