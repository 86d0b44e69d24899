/*
 * Draws a box of Z notation as up to three edit areas: a name, the declarations and the
 * predicates. The elements present in the block decide which optional areas appear, while the kind
 * of box sets a class for the style sheet and the brackets around the declarations. While a child
 * of the block is selected and editing is allowed, a settings panel offers another kind or a
 * section to add. Both choices get a new block from zSchemaSections and hand it to onDataChanged
 * through one shared step, so the component holds no state of its own.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../editor-view/lines/EditArea.tsx";
import { blockStyles } from "../model/styles/blockStyles.ts";
import { Button } from "../ui/controls/Button.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { BlockSettings } from "./BlockSettings.tsx";
import {
  type ZSchemaBlock,
  type ZSchemaType,
  type ZSectionKey,
  zSchemaSections,
} from "./zSchemaSections.ts";
import "./zSchema.css";

const types: readonly { readonly key: ZSchemaType; readonly value: string }[] = [
  { key: "schema", value: "Schema" },
  { key: "axdef", value: "Axiomatic" },
  { key: "gendef", value: "Generic" },
  { key: "basic", value: "Basic" },
];

/** The sections between the rules of their kind, in the font of mathematics. */
export class ZSchema extends CompositeBlockView<ZSchemaBlock> {
  override isInlineMode = (): boolean => false;

  /**
   * The kind is itself a class name, so an axiomatic box gets "z-schema-symbol axdef". A new kind
   * needs rules for its class in the style sheet.
   */
  protected override getClassName = (): string =>
    `z-schema-symbol ${zSchemaSections.getType(this.props.data)}`;

  /**
   * The order of the spreads counts: the style for mathematics goes over the inherited one, and
   * the size in pixels over both.
   */
  protected override getCompositeBlockStyle(): CSSProperties {
    return {
      ...super.getCompositeBlockStyle(),
      ...(blockStyles.basicMathStyle(
        this.getMtFuncs().getSubMathFont(),
        this.context.baseMathModeFontFamily,
      ) as CSSProperties),
      fontSize: this.getMathFontSizePixel(),
    };
  }

  /**
   * The spans for corner, top line and divider stand under the same condition as their section, so
   * they go when it goes. symDec has no such condition and is drawn for each kind. The brackets of
   * a basic type lie outside the edit area: they are not content, and toLatex has to write its
   * own.
   */
  protected override renderComponent(): ReactNode {
    const { conPre, name } = this.props.data.elements;
    const isBasic = zSchemaSections.getType(this.props.data) === "basic";
    // Rules and brackets are elements: a picture of the box has nothing else of its style sheet.
    return (
      <>
        {name && (
          <div className="role-name-section">
            <span className="z-corner" />
            <div className="role-name-content">{this.renderArea("name")}</div>
            <span className="z-top" />
          </div>
        )}
        <div className="z-section">
          {isBasic && <span>[</span>}
          {this.renderArea("symDec")}
          {isBasic && <span>]</span>}
        </div>
        {conPre && (
          <div className="z-section">
            <span className="z-divider" />
            {this.renderArea("conPre")}
          </div>
        )}
        {this.isChildSelected() && this.getMtFuncs().allowEdit() && this.renderSettings()}
      </>
    );
  }

  private renderArea(key: ZSectionKey): ReactNode {
    return (
      <EditArea
        {...this.buildMetaDataFromName(key)}
        className="math-mode-font"
        displayMode
        isFirstMathModeLevel
        noAreaContainer
        showBorder={false}
        borderIfEmpty
        showBorderOnSelected={false}
      />
    );
  }

  private renderSettings(): ReactNode {
    const { data } = this.props;
    return (
      <BlockSettings
        zoom={this.getDzContainer()}
        style={{ left: -24, top: -5 }}
        keepOpenKey="z-schema"
      >
        <span>Type: </span>
        <SelectBox
          data={types}
          value={zSchemaSections.getType(data)}
          width={110}
          ariaLabel="Type"
          onChange={(type) => this.change(zSchemaSections.setType(data, type))}
        />
        {this.renderAddButton("name", "Add Name Section")}
        {this.renderAddButton("conPre", "Add Predicate Section")}
      </BlockSettings>
    );
  }

  /**
   * Gives false when the section isn't missing, and React draws nothing for that.
   */
  private renderAddButton(key: ZSectionKey, text: string): ReactNode {
    const { data } = this.props;
    return (
      zSchemaSections.isMissing(data, key) && (
        <Button compact onClick={() => this.change(zSchemaSections.add(data, key))}>
          {text}
        </Button>
      )
    );
  }

  /** The caret can't stay in a section that goes out of view. */
  private change(block: ZSchemaBlock): void {
    const { data, onDataChanged, selected } = this.props;
    // The test looks at the new block, not the current one. With the caret in "name" and a new
    // block without a name, the caret goes to symDec before the data changes.
    if (selected?.key && !block.elements[selected.key]) this.selectElement("symDec");
    onDataChanged({ ...data, ...block });
  }
}
