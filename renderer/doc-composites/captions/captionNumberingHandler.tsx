import type { ReactNode } from "react";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { CaptionKind } from "../../editor-view/types.ts";
import { captionModels } from "../../model/records/captionModels.ts";
import type { CaptionResolution } from "../../model/records/captionRecords.ts";
import type { CaptionKindSettings, PageSettings } from "../../model/records/types.ts";
import {
  type MergedPageSettings,
  pageSettingsDefaults,
} from "../../model/styles/pageSettingsDefaults.ts";
import { insertReference } from "../references/insertReference.ts";
import { NumberingHandler } from "../references/NumberingHandler.ts";
import { ReferenceSelectDialog } from "../references/ReferenceSelectDialog.tsx";
import { CaptionNumberingStates } from "./CaptionNumberingStates.ts";
import { captionPrefixBuilder } from "./captionPrefixBuilder.ts";
import { captionRefListBuilder } from "./captionRefListBuilder.ts";
import { type CaptionSettings, PageCaptionsDialog } from "./PageCaptionsDialog.tsx";

interface CaptionCalls {
  getCaptionInfo(kind: CaptionKind): CaptionKindSettings;
  notifyCaptionNumbering(event: "notify" | "request-prefix-edit", kind: CaptionKind): void;
  notifyCaptionRef(): void;
}

declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs extends CaptionCalls {}
}

/** Numbers the captions of an editor, and shows the dialogs about all of them. */
export class CaptionNumberingHandler extends NumberingHandler<CaptionResolution> {
  protected readonly ofDocument: CaptionNumberingHandler | undefined =
    this.target.props.noteOf?.handlers.captionNumberingHandler;
  private readonly captionStates: CaptionNumberingStates;
  private curRenderMode: "manager" | "reference" = "manager";
  private captionRefType: CaptionKind = "image";
  private settings: { readonly stored?: PageSettings; readonly merged: MergedPageSettings } = {
    merged: pageSettingsDefaults.default,
  };

  constructor(target: MathEditor) {
    super(target);
    this.captionStates = new CaptionNumberingStates({
      getRootElement: () => target.getEditorHtmlElement(),
      getPageSettings: this.getPageSettings,
    });
  }

  /** Every render asks for them, so they are merged once for each record. */
  private readonly getPageSettings = (): MergedPageSettings => {
    const stored = this.target.getModel().pageSettings;
    if (stored !== this.settings.stored) {
      this.settings = { stored, merged: pageSettingsDefaults.getOrDefault(stored) };
    }
    return this.settings.merged;
  };

  private readonly getCaptionInfo = (kind: CaptionKind): CaptionKindSettings =>
    captionModels.captionModelFromType(this.getPageSettings(), kind) ??
    (captionModels.captionModelFromType(pageSettingsDefaults.default, kind) as CaptionKindSettings);

  override readonly forBlocks: CaptionCalls = {
    getCaptionInfo: this.getCaptionInfo,
    notifyCaptionNumbering: (event, kind) => {
      if (event === "request-prefix-edit") this.showCaptionNumberDialog();
      else this.captionStates.notifyCaptionNumbering(kind);
    },
    notifyCaptionRef: () => this.captionStates.notifyCaptionRef(),
  };

  /** Captions can be numbered within sections. */
  notifySectionPrefixChange(): void {
    this.captionStates.notifySectionChange();
  }

  processAllCaptions(): void {
    const names = this.captionStates.processCaptionNumbering();
    if (!names) return;
    this.names = names;
    this.updateReferences();
  }

  protected showNamesInReferences(): void {
    const root = this.target.getEditorHtmlElement();
    if (root) captionPrefixBuilder.buildRef(root, this.findName);
  }

  // Dialogs

  private showCaptionNumberDialog(): void {
    this.curRenderMode = "manager";
    this.target.requestRender(this);
  }

  showCaptionRefDialog(kind: CaptionKind): void {
    this.curRenderMode = "reference";
    this.captionRefType = kind;
    this.target.requestRender(this);
  }

  private readonly close = (): void => this.target.closeRender(this);

  private readonly save = ({ diagram, image, table }: CaptionSettings): void => {
    this.target.setPageSettings({
      ...this.target.getModel().pageSettings,
      imageCaptions: [image],
      tableCaptions: [table],
      diagramCaptions: [diagram],
    });
    this.close();
  };

  private readonly insertReference = (tagId: string): void =>
    insertReference(this.target, this, `\\${this.captionRefType}-caption-ref`, tagId);

  render(): ReactNode {
    if (this.curRenderMode === "reference") {
      const root = this.target.getDocumentEditor().getEditorHtmlElement();
      return (
        <ReferenceSelectDialog
          title="Select caption"
          emptyMessage="There is no caption to select"
          items={root ? captionRefListBuilder.select(root, this.captionRefType) : []}
          onSelect={this.insertReference}
          onClose={this.close}
        />
      );
    }
    const { getCaptionInfo } = this;
    return (
      <PageCaptionsDialog
        settings={{
          image: getCaptionInfo("image"),
          table: getCaptionInfo("table"),
          diagram: getCaptionInfo("diagram"),
        }}
        requestPickerSettings={
          this.target.getFixedContextHandler().getMtFuncs().requestColorPickerSettings
        }
        onOk={this.save}
        onCancel={this.close}
      />
    );
  }
}
