/*
 * Defines superscript and subscript text for the editor, from one table with an entry for each.
 * `TextScriptSc` is made once per entry and builds the model, its metadata and its LaTeX, while
 * the single `TextScriptView` finds its entry again through the `text` of the block it draws. What
 * ties them together is the entry's `element` key, under which the text is stored, edited and
 * written.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../editor-view/lines/EditArea.tsx";
import type { ZoomRect } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { keepNotes, writeInlineText } from "../math-composites/latexArguments.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, LineModel, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, LatexWriter, MathmlNode, SymbolInfo } from "../symbols/types.ts";
import "./textScripts.css";

interface TextScript {
  readonly command: string;
  /**
   * Key of the text in the block's `elements`. Model, view and LaTeX all read it from here, so
   * they can't drift apart.
   */
  readonly element: string;
  readonly name: string;
  readonly latex: string;
  readonly className: string;
  /**
   * Serves twice: as the CSS `vertical-align` of the sample, and with "script" added as the ARIA
   * role, such as `superscript`.
   */
  readonly align: "super" | "sub";
}

/**
 * Each key has to equal its entry's `command`, because the model is created with the command and
 * the view looks the entry up by the block's `text`.
 */
const scripts: Readonly<Record<string, TextScript>> = {
  "\\super-script": {
    command: "\\super-script",
    element: "tsuperValue",
    name: "Super Script",
    latex: "\\textsuperscript",
    className: "text-super-script-symbol",
    align: "super",
  },
  "\\sub-script": {
    command: "\\sub-script",
    element: "tsubValue",
    name: "Sub Script",
    latex: "\\textsubscript",
    className: "text-sub-script-symbol",
    align: "sub",
  },
};

const scale = 0.65;

/** Small raised or lowered text, as in 1st. It wraps with the text around it. */
class TextScriptView extends CompositeBlockView {
  protected override readonly ignoreLtrDirection = true;

  private getScript = (): TextScript => scripts[this.props.data.text] as TextScript;

  override isInlineMode(): boolean {
    return true;
  }

  protected override getRole(): string {
    return `${this.getScript().align}script`;
  }

  /**
   * ARIA allows no label on the roles `superscript` and `subscript`.
   */
  protected override getAriaLabel(): undefined {}

  protected override getClassName(): string {
    return this.getScript().className;
  }

  protected override getCompositeBlockStyle(): CSSProperties {
    // Multiplies the computed ratio, so 1 gives 0.65em. `renderComponent` hands the same product
    // to the edit area, and the two have to stay equal.
    return {
      ...super.getCompositeBlockStyle(),
      fontSize: `${scale * this.getComputedFontSizeRatio()}em`,
    };
  }

  /**
   * A list, as text that wraps can take up several boxes. It is empty while there is no element to
   * measure.
   */
  getWraplineRects(): ZoomRect[] {
    return this.compositeBlock
      ? zoomRectGeometry.getBCRects(this.compositeBlock, this.getDzContainer())
      : [];
  }

  protected override renderComponent(): ReactNode {
    return (
      <EditArea
        {...this.buildMetaDataFromName(this.getScript().element)}
        fontSizeRatio={scale * this.getComputedFontSizeRatio()}
        isTextMode
        textDirection={this.props.textDirection}
        showBorder={this.isChildSelected()}
      />
    );
  }
}

class TextScriptSc extends CustomSymbolComponent {
  private readonly script: TextScript;
  private readonly info: SymbolInfo;

  constructor(script: TextScript) {
    super();
    this.script = script;
    const { align, command, name } = script;
    // Needs `script` to be set first, as the names and the sample come from it.
    this.info = this.fillSymbolInfo({
      type: "composite",
      names: [command],
      symbol: name,
      description: name,
      insertInTextModeOnly: true,
      renderSymbol: () => (
        <span>
          <span style={{ color: "gray" }}>A</span>
          <span style={{ fontSize: "0.75em", verticalAlign: align }}>abc</span>
        </span>
      ),
    });
  }

  /**
   * These fields are set up before the constructor's body assigns `script` and `info`, so they may
   * read them only when called.
   */
  getSymbol = (): string => this.script.name;
  getSymbolInfo = () => this.info;
  getViewComponent = () => TextScriptView;
  override getModelMeta = (): ModelMeta => ({
    text: this.script.command,
    keyInsertOnSelection: this.script.element,
    elements: { [this.script.element]: { onRemove: "all" } },
  });

  toModel(
    _command: string,
    _option?: readonly LineModel[] | null,
    lines?: readonly LineModel[],
  ): CompositeBlock {
    // Command and option are ignored: the instance already knows its script, and only the lines
    // become content.
    const elements = { [this.script.element]: modelFactory.createEditorWith(lines) };
    return { ...modelFactory.createComposite(this.script.command), elements };
  }

  toLatex({ elements }: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const { element, latex } = this.script;
    return keepNotes(`${latex}{${writeInlineText(elements[element], options, converter)}}`);
  }

  toMathml = (): MathmlNode => ({ type: "empty" });
}

/**
 * One definition for each entry of `scripts`, so a new entry needs no further line here.
 */
export const textScriptDefinitions = Object.values(scripts).map(
  (script) => new TextScriptSc(script),
);
