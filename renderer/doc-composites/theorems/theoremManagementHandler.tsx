/*
 * Shows one of two dialogs for an editor: the options of the theorem kinds, or the list of
 * theorems to refer to. A request first puts into fields what is wanted and then asks the target
 * to render, and `render` reads those fields. Saving keeps the kinds as the user's default first,
 * if that was chosen, then changes the document and closes the dialog. The new list and the new
 * kind of the one theorem go into the same change, so they are undone together.
 */
import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { theoremRules } from "../../model/records/theoremRules.ts";
import type { TheoremDefinition, TheoremInfo } from "../../model/records/types.ts";
import { insertReference } from "../references/insertReference.ts";
import { ReferenceSelectDialog } from "../references/ReferenceSelectDialog.tsx";
import { TheoremOptionsDialog } from "./TheoremOptionsDialog.tsx";
import { theoremRefListBuilder } from "./theoremRefListBuilder.ts";

interface TheoremCalls {
  /** From a theorem, whose kind can be chosen there too. */
  requestTheoremConfig(theoremId: string): void;
}

/**
 * Adds the call to the shared interface by declaration merging, so blocks can use it with its
 * type; `forBlocks` supplies the function.
 */
declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs extends TheoremCalls {}
}

/** Shows the dialogs about the theorems of an editor. */
export class TheoremManagementHandler extends EditorHandler {
  readonly readsPage = true;
  private renderRequest: "management" | "ref-select" = "management";
  /**
   * Set when the dialog was opened from a theorem. It is needed again on saving, to find the block
   * whose kind may have changed.
   */
  private theoremId: string | undefined;

  override readonly forBlocks: TheoremCalls = {
    requestTheoremConfig: (theoremId) => this.show("management", theoremId),
  };

  showTheoremManagement = (): void => this.show("management");
  showTheoremRefSelect = (): void => this.show("ref-select");

  /**
   * The fields are set before the request because `render` depends on them. The id is overwritten
   * even with `undefined`; otherwise one left from an earlier dialog would be used when the kinds
   * are next saved.
   */
  private show(request: "management" | "ref-select", theoremId?: string): void {
    this.renderRequest = request;
    this.theoremId = theoremId;
    this.target.requestRender(this);
  }

  private readonly close = (): void => this.target.closeRender(this);

  private readonly insertReference = (tagId: string): void =>
    insertReference(this.target, this, "\\theorem-ref", tagId);

  /** A failure leaves the document as it is; the dialog tells of it. */
  private readonly save = async (
    theorems: readonly TheoremDefinition[],
    isItalic: boolean,
    setAsDefault: boolean,
    ownKind: string | undefined,
  ): Promise<void> => {
    const { target } = this;
    const { theoremContentStyle } = target.getTheoremInfo() ?? {};
    // The dialog edits `isItalic` alone, so the rest of the content style is carried over. Where
    // there was no theorem info, the spread adds nothing.
    const theoremInfo = { theorems, theoremContentStyle: { ...theoremContentStyle, isItalic } };
    // Comes before the change of the document, so that a failure here skips `applyNewTheorems`. In
    // an async function the throw becomes a rejected promise, which `TheoremOptionsDialog` catches
    // and shows as an error.
    if (setAsDefault) {
      const save = target.getFixedContextHandler().getMtFuncs().onUserSettingsChange;
      if (!save) throw new Error("There are no settings to keep the theorems in");
      await save({ type: "default-theorems", theoremInfo });
    }
    this.applyNewTheorems(theoremInfo, ownKind);
  };

  private applyNewTheorems(theoremInfo: TheoremInfo, ownKind: string | undefined): void {
    // Reads the model now, after the wait for the settings, so the change builds on the current
    // document and not on the one from when the dialog opened.
    const model = theoremRules.setKind(this.target.getModel(), this.theoremId, ownKind);
    this.target.change({ model: { ...model, theoremInfo }, undo: "own-step" });
    this.close();
  }

  render(): ReactNode {
    if (this.renderRequest === "ref-select") {
      // The items come from the drawn document, not from the model. Without a root element the
      // list is empty.
      const root = this.target.getDocumentEditor().getEditorHtmlElement();
      return (
        <ReferenceSelectDialog
          title="Select theorem"
          emptyMessage="There is no theorem to select"
          items={root ? theoremRefListBuilder.build(root) : []}
          onSelect={this.insertReference}
          onClose={this.close}
        />
      );
    }
    // Read once, so the usages and the theorem's own kind are taken from the same model.
    const model = this.target.getModel();
    return (
      <TheoremOptionsDialog
        theoremInfo={this.target.getTheoremInfo()}
        theoremUsages={theoremRules.countUsages(model)}
        ownKind={theoremRules.findKind(model, this.theoremId)}
        requestPickerSettings={
          this.target.getFixedContextHandler().getMtFuncs().requestColorPickerSettings
        }
        onSave={this.save}
        onClose={this.close}
      />
    );
  }
}
