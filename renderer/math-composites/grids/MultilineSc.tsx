/*
 * Defines a displayed equation of several lines: how its block is built, drawn, and written as
 * LaTeX and MathML. The block holds one editor under the key mathValue, and the model, both
 * conversions and the view all reach the lines through that key. The equation number is kept as
 * tagInfo on the block itself, not on a line, so the view draws a single tag for the whole block
 * and the LaTeX output hands the block over as the one place that can have a tag.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import type { CompositeBlock, LineModel, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  MathmlTable,
  SymbolInfo,
} from "../../symbols/types.ts";
import { equationLatex } from "./equationLatex.ts";
import { multilineIcon } from "./matrixIcons.tsx";
import "./multiline.css";

/** A displayed equation over several lines, of which the first stands left and the last right. */
export class MultilineSc extends CustomSymbolComponent {
  getViewComponent = () => Multiline;
  override getModelMeta = (): ModelMeta => ({
    text: "\\multiline",
    keyInsertOnSelection: "mathValue",
    elements: { mathValue: { onRemove: "all" } },
  });

  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\multiline"],
      height: 25,
      insertInTextModeOnly: true,
      renderSymbol: () => multilineIcon,
    });

  /**
   * The command passed in has no influence: the block is created as "\\multiline" whatever name
   * led here.
   */
  toModel(_command: string, lines?: readonly LineModel[] | null): CompositeBlock {
    const elements = { mathValue: modelFactory.createEditorWith(lines) };
    return { ...modelFactory.createComposite("\\multiline"), elements };
  }

  toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const { elements } = block;
    const math = converter.toLatexFromEditor(
      elements.mathValue,
      { ...options, inMathExpression: true },
      { ignoreWrapMultiline: true },
    );
    // An empty line would end the formula.
    const body = math.replace(/^\n|\n$/g, "");
    // This form stays inside dollar signs, where the displayed environment can't stand, so
    // gathered takes its place and no tag is written. An empty body becomes "{}".
    if (options.newLineUsingBackSlash)
      return `$\\begin{gathered}\n${body || "{}"}\n\\end{gathered}$`;
    const isNumbered = equationLatex.isNumbered([block], options);
    const environment = isNumbered ? "multline" : "multline*";
    const tag = isNumbered ? equationLatex.writeTag([block], options) : "";
    // Both parts can be empty. The line break after the content is then left out too, since it
    // would put an empty line before the end of the environment.
    const content = body + tag;
    return `\\begin{${environment}}\n${content && `${content}\n`}\\end{${environment}}`;
  }

  toMathml({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const content = generator.generateEditor(elements.mathValue, { forceTable: true });
    // Only a table that the generator made from the lines of the editor gets the staggered
    // alignment. Any other content goes out unchanged.
    const isLines = content.type === "mtable" && content.mcEditorGroup;
    return { type: "math", display: "block", elements: [isLines ? alignLines(content) : content] };
  }
}

/**
 * Drops the alignment of the table as a whole and sets one on each cell instead. Three rows become
 * left, center, right.
 */
function alignLines({ columnalign: _, ...table }: MathmlTable): MathmlTable {
  const last = table.rows.length - 1;
  const rows = table.rows.map((row, index) => {
    // The first row is tested before the last, so a lone row, which is both, stands left.
    const columnalign = index === 0 ? "left" : index === last ? "right" : "center";
    return { ...row, cells: row.cells.map((cell) => ({ ...cell, columnalign })) };
  });
  return { ...table, rows };
}

class Multiline extends CompositeBlockView {
  protected override readonly containerClassName =
    "math-container-symbol display composite-multiline role-mathmode-area role-multiline-block";
  protected override readonly showSelectedAnyLevel = true;

  override isInlineMode(): boolean {
    return false;
  }

  protected override getCompositeBlockStyle(): CSSProperties {
    return { ...super.getCompositeBlockStyle(), fontSize: this.getMathFontSizePixel() };
  }

  protected override renderComponent(): ReactNode {
    const background = this.isSelected()
      ? this.context.fixedContextHandler.getSelectedMathBg()
      : undefined;
    return (
      <>
        <EditArea
          {...this.buildMetaDataFromName("mathValue")}
          className="math-mode-font multiline"
          style={{ ...this.getMathFont(), background }}
          displayMode
          isFirstMathModeLevel
          noAreaContainer
          showBorder={false}
          showBorderOnSelected={false}
        />
        {this.renderTag()}
      </>
    );
  }

  private renderTag(): ReactNode {
    const { data, fontSizeRatio, onDataChanged } = this.props;
    return this.getMtFuncs().renderLineTag?.({
      tagPosition: "block",
      tagInfo: data.tagInfo,
      isSelected: this.isChildSelected(),
      fontSizeRatio,
      // Reads the props anew when the tag changes, so that edits made since this rendering aren't
      // overwritten by the older block.
      onTagInfoChanged: (tagInfo) =>
        onDataChanged(tagInfoVisibility.setTagInfo(this.props.data, tagInfo)),
    });
  }
}
