/*
 * Connects the \sqrt command to its view and converts it between model, LaTeX and MathML. The
 * optional degree lives in the element "sub1" and the radicand in "value"; whether sub1 exists
 * decides between a plain root and one with a degree.
 */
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
import { writeLatexOption } from "./latexArguments.ts";
import { BigSquare, SmallSquare } from "./paletteSquares.tsx";
import { Sqrt } from "./Sqrt.tsx";

/** A square root; with a degree, which may be empty, the root of that degree. */
export class SqrtSc extends CustomSymbolComponent {
  getViewComponent = () => Sqrt;
  override getModelMeta = (): ModelMeta => ({
    text: "\\sqrt",
    keyInsertOnSelection: "value",
    keyInsertCursor: "sub1",
    elements: { sub1: { defaultHide: true, onRemove: "only" }, value: { onRemove: "all" } },
  });

  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\sqrt"],
      description: "square root",
      height: 25,
      hasExpanded: true,
      // The palette icon always contains the degree's square and merely hides it while the entry
      // is not expanded.
      renderSymbol: (isExpanded) => (
        <span className="icon-sqrt">
          <SmallSquare className="square" isHidden={!isExpanded} />
          <span className="sign">√</span>
          <BigSquare />
        </span>
      ),
    });

  toModel(
    command: string,
    degree?: readonly LineModel[] | null,
    radicand?: readonly LineModel[],
  ): CompositeBlock {
    // A missing degree or one without lines spreads undefined or 0, which adds no key, so sub1 is
    // absent and not present as undefined.
    return {
      ...modelFactory.createComposite(command),
      elements: {
        ...(degree?.length && { sub1: modelFactory.createEditorWith(degree) }),
        value: modelFactory.createEditorWith(radicand),
      },
    };
  }

  toLatex(
    { elements: { sub1, value } }: CompositeBlock,
    options: ConvertOptions,
    converter: LatexWriter,
  ): string {
    // An empty degree is left out of the LaTeX, so reading the text back gives a plain root
    // without the empty degree box.
    const degree =
      sub1 && !this.isEmptyEditor(sub1)
        ? writeLatexOption(converter.toLatexFromEditor(sub1, options))
        : "";
    return `\\sqrt${degree}{${converter.toLatexFromEditor(value, options)}}`;
  }

  toMathml({ elements: { sub1, value } }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const base = generator.generateEditor(value);
    // Here the presence of the degree is enough: even an empty one gives an mroot, unlike in
    // LaTeX.
    return sub1
      ? { type: "mroot", base, index: generator.generateEditor(sub1) }
      : { type: "msqrt", base };
  }
}
