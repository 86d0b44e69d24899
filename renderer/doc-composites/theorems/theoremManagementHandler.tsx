import type { ReactNode } from "react";
import { theoremRules } from "../../model/records/theoremRules.ts";
import type { TheoremDefinition, TheoremInfo } from "../../model/records/types.ts";
import { insertReference } from "../references/insertReference.ts";
import { NumberingHandler } from "../references/NumberingHandler.ts";
import { ReferenceSelectDialog } from "../references/ReferenceSelectDialog.tsx";
import { TheoremOptionsDialog } from "./TheoremOptionsDialog.tsx";
import { type TheoremNumber, theoremNumbering } from "./theoremNumbering.ts";
import { theoremRefListBuilder } from "./theoremRefListBuilder.ts";

interface TheoremCalls {
  notifyTheorem(event: "theorem-change" | "ref-added"): void;
  requestTheoremConfig(): void;
}

declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs extends TheoremCalls {}
}

/** Numbers the theorems of an editor, and shows the dialogs about them. */
export class TheoremManagementHandler extends NumberingHandler<TheoremNumber> {
  protected readonly ofDocument: TheoremManagementHandler | undefined =
    this.target.props.noteOf?.handlers.theoremManagementHandler;
  private needTheoremNumbering = true;
  private needTheoremRefNumbering = true;
  private drawnWith = this.target.getTheoremInfo();
  private renderRequest: "management" | "ref-select" = "management";

  override readonly forBlocks: TheoremCalls = {
    notifyTheorem: (event) => {
      if (event === "theorem-change") this.needTheoremNumbering = true;
      else this.needTheoremRefNumbering = true;
    },
    requestTheoremConfig: () => this.showTheoremManagement(),
  };

  notifySectionPrefixChange(): void {
    const theorems = theoremRules.getTheorems(this.target.getTheoremInfo());
    if (theorems.some(({ numeringType }) => numeringType === "section")) {
      this.needTheoremNumbering = true;
    }
  }

  processTheoremNumbering(): void {
    const { pageSettings, theoremInfo } = this.target.getModel();
    // Whichever way they changed: by the dialog, undo, or another person.
    const hasNewKinds = theoremInfo !== this.drawnWith;
    const isNumbering = this.needTheoremNumbering || hasNewKinds;
    if (!isNumbering && !this.needTheoremRefNumbering) return;
    const root = this.target.getEditorHtmlElement();
    if (!root) return;
    this.drawnWith = theoremInfo;
    if (isNumbering) {
      this.needTheoremNumbering = false;
      this.names = theoremNumbering.buildTheoremNumber(
        root,
        theoremInfo,
        pageSettings?.pageSection,
        hasNewKinds,
      );
    }
    this.needTheoremRefNumbering = false;
    this.updateReferences();
  }

  protected showNamesInReferences(): void {
    const root = this.target.getEditorHtmlElement();
    if (root) theoremNumbering.buildTheoremRef(root, this.findName);
  }

  // Dialogs

  showTheoremManagement = (): void => this.show("management");
  showTheoremRefSelect = (): void => this.show("ref-select");

  private show(request: "management" | "ref-select"): void {
    this.renderRequest = request;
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
  ): Promise<void> => {
    const { target } = this;
    const { theoremContentStyle } = target.getTheoremInfo() ?? {};
    const theoremInfo = { theorems, theoremContentStyle: { ...theoremContentStyle, isItalic } };
    if (setAsDefault) {
      const save = target.getFixedContextHandler().getMtFuncs().onUserSettingsChange;
      if (!save) throw new Error("There are no settings to keep the theorems in");
      await save({ type: "default-theorems", theoremInfo });
    }
    this.applyNewTheorems(theoremInfo);
  };

  private applyNewTheorems(theoremInfo: TheoremInfo): void {
    this.target.setMainModel({ ...this.target.getModel(), theoremInfo });
    this.close();
  }

  render(): ReactNode {
    if (this.renderRequest === "ref-select") {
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
    const root = this.target.getEditorHtmlElement();
    return (
      <TheoremOptionsDialog
        theoremInfo={this.target.getTheoremInfo()}
        theoremUsages={root ? theoremNumbering.getTheoremUsages(root) : new Map()}
        requestPickerSettings={
          this.target.getFixedContextHandler().getMtFuncs().requestColorPickerSettings
        }
        onSave={this.save}
        onClose={this.close}
      />
    );
  }
}
