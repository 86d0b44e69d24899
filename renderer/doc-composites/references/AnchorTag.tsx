/*
 * Draws anchors and the references to them in the text, with their actions and settings dialogs.
 * The text comes from `findText`, which is given the lookup for the current numbers. Both classes
 * save alike: the dialog is closed, then either this block alone is changed through
 * `onDataChanged`, or `anchorTagNumbering` makes a new root model in which the others are changed
 * too.
 */
import type { ReactNode } from "react";
import type { FindNumber } from "../../model/numbering/documentNumbers.ts";
import { references } from "../../model/numbering/references.ts";
import type { AnchorBlock } from "../../model/records/anchorRecords.ts";
import { BlockActions } from "../BlockActions.tsx";
import { AnchorTagDialog } from "./AnchorTagDialog.tsx";
import { AnchorTagRefDialog } from "./AnchorTagRefDialog.tsx";
import { AnchorView } from "./AnchorView.tsx";
import { anchorTagNumbering } from "./anchorTagNumbering.ts";
import { scrollToPart } from "./scrollToPart.ts";

/** A place in the text with a counter of its own. */
export class AnchorTag extends AnchorView {
  protected readonly symbolType = "anchor-tag";
  /**
   * The counted text comes first. An anchor that has no number is shown with its display text as
   * it was entered, or with nothing.
   */
  protected findText = (findNumber: FindNumber): string =>
    findNumber("anchors", this.props.data.id)?.text ?? this.props.data.refSettings?.display ?? "";
  /**
   * `goToAnchor` of a reference looks for this attribute, so the two have to change together.
   */
  protected getDataAttributes = () => ({ "data-id": this.props.data.id });

  protected renderSelectedActions(): ReactNode {
    return (
      <BlockActions
        style={{ left: -20, top: -23 }}
        actions={[{ icon: "settings", title: "Anchor settings", onPress: this.openSettings }]}
      />
    );
  }

  protected renderDialog(): ReactNode {
    return (
      <AnchorTagDialog
        block={this.props.data}
        isTextMode={this.isInText()}
        anchors={anchorTagNumbering.fetchBlocks(this.getMtFuncs().getCurrentRootModel())}
        requestPickerSettings={this.getMtFuncs().requestColorPickerSettings}
        onOk={this.save}
        onClose={this.cancelSettings}
      />
    );
  }

  private readonly save = (block: AnchorBlock, forAllOfName: boolean): void => {
    const editor = this.getMtFuncs();
    this.closeSettings();
    if (!forAllOfName) this.props.onDataChanged(block);
    else {
      // The model is read when saving, not when the dialog opens, so that edits made in between
      // aren't lost by setting it as a whole.
      const model = editor.getCurrentRootModel();
      editor.setCurrentRootModel(anchorTagNumbering.setDisplayForAnchorTags(model, block));
    }
  };
}

/** Shows the text of an anchor elsewhere in the document, or one of its own with its number. */
export class AnchorTagRef extends AnchorView {
  protected readonly symbolType = "anchor-tag-ref";
  protected findText = (findNumber: FindNumber): string =>
    references.getText(this.props.data, findNumber) ?? "?";
  protected getDataAttributes = () => ({
    "data-anchor-tag-ref-id": this.props.data.refSettings?.refBlockId,
  });

  protected renderSelectedActions(): ReactNode {
    return (
      <BlockActions
        style={{ left: -15, top: -21 }}
        actions={[
          { icon: "settings", title: "Reference settings", onPress: this.openSettings },
          { icon: "arrow-right", title: "Go to anchor", onPress: this.goToAnchor },
        ]}
      />
    );
  }

  private readonly goToAnchor = (): void => {
    const { refBlockId } = this.props.data.refSettings ?? {};
    // Does nothing for a reference without a target. The id is escaped because it becomes part of
    // a selector, where a quote in it would end the string.
    if (refBlockId) scrollToPart(this.getMtFuncs(), `[data-id="${CSS.escape(refBlockId)}"]`);
  };

  protected renderDialog(): ReactNode {
    // The anchors on offer come from the document's editor, since a reference may stand in an
    // editor of its own, such as a footnote's, while its target is in the document.
    const document = this.getMtFuncs().getDocumentEditor().getModel();
    return (
      <AnchorTagRefDialog
        block={this.props.data}
        isTextMode={this.isInText()}
        anchors={anchorTagNumbering.fetchResolvedAnchorTags(document)}
        requestPickerSettings={this.getMtFuncs().requestColorPickerSettings}
        onOk={this.save}
        onClose={this.cancelSettings}
      />
    );
  }

  private readonly save = (block: AnchorBlock, forAllToName: string | undefined): void => {
    const editor = this.getMtFuncs();
    this.closeSettings();
    // Compared with undefined on purpose: an empty string is also a name here, and must lead to
    // the change of all references rather than of this one.
    if (forAllToName === undefined) this.props.onDataChanged(block);
    else {
      const model = editor.getCurrentRootModel();
      editor.setCurrentRootModel(
        anchorTagNumbering.setDisplayForAnchorTagRefs(model, block, forAllToName),
      );
    }
  };
}
