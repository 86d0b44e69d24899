import { modelFactory } from "../model/modelFactory.ts";
import type { CompositeBlock, LineModel } from "../model/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  ModelMeta,
  SymbolInfo,
} from "../symbols/types.ts";
import { UnderSign } from "./overIcons.tsx";
import { BigSquare, SmallSquare } from "./paletteSquares.tsx";
import { UnderBrace } from "./UnderBrace.tsx";

const command = "\\underbrace";
/**
 * Serves as the palette symbol and as the operator in MathML.
 */
const sign = "⏟";

/** A brace under a value, with a label under the brace. */
export class UnderBraceSc extends CustomSymbolComponent {
  getViewComponent = () => UnderBrace;
  override getModelMeta = (): ModelMeta => ({
    text: command,
    elements: { value: { onRemove: "all" }, sub1: { defaultHide: true, onRemove: "only" } },
  });
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: [command],
      symbol: sign,
      height: 28,
      hasExpanded: true,
      renderSymbol: (isExpanded) => (
        <span className="over-icon">
          <BigSquare />
          <UnderSign shape="brace" />
          <SmallSquare isHidden={!isExpanded} />
        </span>
      ),
    });

  /** LaTeX has the label as a subscript behind the braced content. */
  fromLatex(lines: readonly LineModel[], scripts: CompositeBlock | undefined): CompositeBlock {
    // The label's editor is taken over from the scripts composite as the same object, not copied.
    // Without scripts or a subscript, sub1 is not set at all.
    const label = scripts?.elements.indexValue;
    const value = modelFactory.createEditorWith(lines);
    return {
      ...modelFactory.createComposite(command),
      elements: { value, ...(label && { sub1: label }) },
    };
  }

  /**
   * No scripts are available on this path, so the label is always left out; missing lines count as
   * an empty list.
   */
  toModel = (
    _command: string,
    _option?: readonly LineModel[] | null,
    lines: readonly LineModel[] = [],
  ): CompositeBlock => this.fromLatex(lines, undefined);

  toLatex({ elements }: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const { sub1, value } = elements;
    const label = sub1 && `_{${converter.toLatexFromEditor(sub1, options)}}`;
    return `${command}{${converter.toLatexFromEditor(value, options)}}${label ?? ""}`;
  }

  toMathml({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const braced: MathmlNode = {
      type: "munder",
      base: generator.generateEditor(elements.value),
      underscript: { type: "mo", value: sign },
    };
    // The label goes under the braced whole, so it wraps the first munder in a second one. Inner
    // and outer must stay in this order for the brace to sit between content and label.
    if (!elements.sub1) return braced;
    const underscript = generator.generateEditor(elements.sub1);
    return { type: "munder", base: braced, underscript };
  }
}
