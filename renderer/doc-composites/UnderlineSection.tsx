/*
 * Provides a section of text on ruled lines, from the symbol that inserts it to the view that
 * draws it and its LaTeX export. The rules aren't part of the text: the view keeps a separate
 * element for them beside the edit area and has them generated from the laid-out section. That
 * happens after a render and whenever the area changes size. Settings shown during selection write
 * to the block's lineStyle, and the drawing, the controls and the attributes on the lines' element
 * read it back through one method that fills in defaults.
 */
import { createRef, type ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../editor-view/lines/EditArea.tsx";
import type { ColorValue, CompositeBlock, ModelMeta } from "../model/records/types.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, LatexWriter, SymbolInfo } from "../symbols/types.ts";
import { CheckBox } from "../ui/controls/CheckBox.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { ColorSelect } from "../ui/pickers/ColorSelect.tsx";
import { BlockSettings } from "./BlockSettings.tsx";
import { underlineSectionLines } from "./underlineSectionLines.ts";
import "./underlineSection.css";

/**
 * Each part may be missing, and a block may have no style at all; getLineOptions supplies the
 * defaults.
 */
interface LineStyle {
  readonly line?: "solid" | "dotted" | "dashed" | undefined;
  readonly color?: ColorValue | undefined;
  readonly lineOnText?: boolean | undefined;
}

interface UnderlineSectionBlock extends CompositeBlock {
  readonly lineStyle?: LineStyle | undefined;
}

const lineTypes = [
  { key: "solid", value: "Solid" },
  { key: "dotted", value: "Dotted" },
  { key: "dashed", value: "Dashed" },
] as const;

/** Ruled paper, or blanks to be filled in by hand. */
export class UnderlineSectionSc extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\underline-section"],
    symbol: "Underline Section",
    description: "Answer lines: text on ruled lines, or blanks to write on",
    insertInTextModeOnly: true,
  });

  getSymbol = (): string => "Underline Section";
  getSymbolInfo = () => this.info;
  getViewComponent = () => UnderlineSection;
  override getModelMeta = (): ModelMeta => ({
    text: "\\underline-section",
    keyInsertOnSelection: "ulvalue",
    elements: { ulvalue: { onRemove: "all" } },
  });
  toModel = () => this.getModel();

  /** LaTeX rules what is blank behind the text. Each line is a paragraph of its own. */
  toLatex(block: UnderlineSectionBlock, options: ConvertOptions, converter: LatexWriter): string {
    // Dotted lines have their own fill; solid, dashed and unset ones all become a plain rule.
    // Color and lineOnText aren't written.
    const fill = block.lineStyle?.line === "dotted" ? "\\dotfill" : "\\hrulefill";
    const { lines = [] } = block.elements.ulvalue ?? {};
    const paragraphs = lines.map((line) => {
      // Each line is wrapped in an editor of its own, so that the fill can follow its text. Two
      // solid lines a and b give \noindent a\hrulefill and \noindent b\hrulefill with an empty
      // line between them, which ends the first paragraph in LaTeX.
      const text = converter.toLatexFromEditor({ id: "", lines: [line] }, options);
      return `\\noindent ${text}${fill}`;
    });
    return `\n${paragraphs.join("\n\n")}\n`;
  }
}

class UnderlineSection extends CompositeBlockView<UnderlineSectionBlock> {
  protected override readonly containerClassName = "underline-section-symbol";
  private readonly lines = createRef<HTMLDivElement>();
  /** Text wraps anew when the page gets another width or another font comes in. */
  private readonly sizeObserver = new ResizeObserver(() => this.drawLines());

  override isInlineMode = (): boolean => false;

  override componentDidMount(): void {
    super.componentDidMount();
    // The area is in the DOM only once mounted. A ResizeObserver also reports soon after it starts
    // to watch an element that has a size, so this brings a first drawing too.
    const area = this.getEditorDomByKey("ulvalue");
    if (area) this.sizeObserver.observe(area);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // Ends the reports for the area, so the observer no longer calls into a view that is gone.
    this.sizeObserver.disconnect();
  }

  protected override afterViewRender(): void {
    // The drawing is queued instead of run here, so it may come after the view has unmounted; the
    // check at the start of drawLines covers that.
    this.context.fixedContextHandler.getBatchUpdater().pushToEnd(this.drawLines, this);
  }

  /**
   * An arrow function, so it keeps its object when handed over as a callback. The observer's field
   * above may refer to it because it looks it up only when called.
   */
  private readonly drawLines = (): void => {
    // Both elements have to exist, as the section is what gets measured and the other one takes
    // the lines.
    if (this.willComponentUnmount || !this.compositeBlock || !this.lines.current) return;
    underlineSectionLines.generate(
      this.compositeBlock,
      this.lines.current,
      this.getLineOptions(),
      this.getDzContainer(),
    );
  };

  private getLineOptions() {
    const { color, line = "solid", lineOnText = false } = this.props.data.lineStyle ?? {};
    // The function is taken off its object and called alone, so it must not rely on this.
    const { getDefaultBorderColor } = this.context.fixedContextHandler;
    return {
      lineType: line,
      color: colorUtils.getHtmlColor(color ?? getDefaultBorderColor()),
      lineOnText,
    };
  }

  protected override renderComponent(): ReactNode {
    // The attributes carry the same options that drawLines passes on. React gives the lines'
    // element no children, so a render doesn't replace what was put there from outside React.
    const { color, lineOnText, lineType } = this.getLineOptions();
    return (
      <>
        <div
          ref={this.lines}
          className="role-lines-container"
          data-line-type={lineType}
          data-line-color={color}
          data-line-on-text={lineOnText}
        />
        <EditArea
          {...this.buildMetaDataFromName("ulvalue")}
          isTextMode
          textDirection={this.props.textDirection}
          showBorder={false}
          showBorderOnSelected={false}
        />
        {this.isDirectChildSelected() && this.getMtFuncs().allowEdit() && this.renderSettings()}
      </>
    );
  }

  private renderSettings(): ReactNode {
    // The picker gets the resolved color, so it shows the default border color while the block has
    // none of its own.
    const { color, lineOnText, lineType } = this.getLineOptions();
    return (
      <BlockSettings zoom={this.getDzContainer()}>
        <span>Line:</span>
        <SelectBox
          data={lineTypes}
          value={lineType}
          width={80}
          ariaLabel="Line type"
          onChange={(line) => this.change({ line })}
        />
        <ColorSelect
          title="Line color"
          value={color}
          requestPickerSettings={this.getMtFuncs().requestColorPickerSettings}
          onItemSelect={(chosen, keepsFocus) =>
            this.change({ color: chosen ?? undefined }, keepsFocus)
          }
        />
        <CheckBox
          name="Under the text too"
          checked={lineOnText}
          onValueChanged={(isOn) => this.change({ lineOnText: isOn })}
        />
      </BlockSettings>
    );
  }

  /**
   * Merges on two levels, so choosing "dotted" keeps a color set before. Clearing the color passes
   * undefined, which overwrites the stored one and brings the default back. The focus flag is
   * false unless the color picker passes another value.
   */
  private change(changed: LineStyle, focusAcquired = false): void {
    const { data, onDataChanged } = this.props;
    onDataChanged({ ...data, lineStyle: { ...data.lineStyle, ...changed } }, { focusAcquired });
  }
}
