/*
 * Defines the reference to a section, both as a view and as the symbol that inserts it.
 * SectionRefSc creates the block with the line id of the section in refSettings, and SectionRef
 * reads that id to mark its element and to find the section on the page. The text the user edits
 * is stored beside the id as display; what is drawn comes resolved from ReferenceView.
 */
import type { ReactNode } from "react";
import { latexReferences } from "../../conversion/writing/latexReferences.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { SectionRefBlock } from "../../model/records/sectionRefRecords.ts";
import type { ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { SymbolDefinition, SymbolInfo } from "../../symbols/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import type { BlockAction } from "../BlockActions.tsx";
import { ReferenceView } from "./ReferenceView.tsx";
import { SectionRefTextDialog } from "./SectionRefTextDialog.tsx";

/** The number of a section, its title, or both, as the user has it. */
class SectionRef extends ReferenceView<SectionRefBlock> {
  protected override readonly containerClassName = "section-ref";
  protected override readonly showSelectedEvenNotDescendant = true;

  private getLineId = (): string | undefined => this.props.data.refSettings?.sectionLineId;

  protected override getTargetSelector(): string | undefined {
    const lineId = this.getLineId();
    // The id is escaped because quotes or backslashes in it would break the selector. An id of
    // "a1" gives line.section[data-line-id="a1"]; without an id there is no selector.
    return lineId && `line.section[data-line-id="${CSS.escape(lineId)}"]`;
  }

  protected override getMoreActions(): readonly BlockAction[] {
    // Going to the section stays possible in a document that can't be edited; only the change of
    // the text is left out.
    if (!this.getMtFuncs().allowEdit()) return [];
    return [
      {
        icon: "edit",
        title: "Edit text",
        onPress: () => this.setState({ isEditing: true }),
      },
    ];
  }

  protected override renderSettings(): ReactNode {
    const { data, onDataChanged } = this.props;
    const close = () => this.setState({ isEditing: false });
    return (
      <SectionRefTextDialog
        display={data.refSettings?.display}
        onOk={(display) => {
          close();
          // Both levels are spread so that only display changes. Without the inner spread the
          // sectionLineId would be lost, and with it the target.
          onDataChanged({ ...data, refSettings: { ...data.refSettings, display } });
        }}
        onClose={close}
      />
    );
  }

  /**
   * The "?" stands in only for undefined, when no text was found. An empty or blank text is kept
   * and marked with the class "empty".
   */
  protected override renderText(text = "?"): ReactNode {
    return (
      <span
        className={classNames("section-ref-border", !text.trim() && "empty")}
        data-section-line-id={this.getLineId()}
      >
        {text}
      </span>
    );
  }
}

/**
 * Ties the view, the model and the LaTeX output to the name \section-ref, which has to be the same
 * in getModelMeta, getSymbolInfo and getModel.
 */
export class SectionRefSc extends CustomSymbolComponent {
  getSymbol = (): string => "ref";
  getViewComponent = () =>
    SectionRef as ReturnType<NonNullable<SymbolDefinition["getViewComponent"]>>;
  override getModelMeta = (): ModelMeta => ({ text: "\\section-ref", elements: {} });
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\section-ref"],
      symbol: "ref",
      description: "Reference to Section",
      insertInTextModeOnly: true,
      noFocusOnCloseAutoComplete: true,
      // A fixed sample for the symbol itself, not the number of a real section.
      renderSymbol: () => <span>Section 1</span>,
    });

  /**
   * The section's line id arrives in the tagId of the symbol info. Without it the block is still
   * created, but refers to no section.
   */
  override getModel(info?: SymbolInfo): SectionRefBlock {
    const refSettings = { sectionLineId: info?.tagId };
    return { ...modelFactory.createComposite("\\section-ref"), refSettings };
  }

  toLatex = latexReferences.toSection;
}
