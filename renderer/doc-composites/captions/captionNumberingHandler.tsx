/*
 * Supplies the numbering settings of each caption kind to the blocks and draws one of two dialogs:
 * the page's caption settings, or the choice of a caption to refer to. Opening a dialog first
 * stores the mode in the handler and then asks the target to render it; render reads that mode
 * back. Settings are read from the page, with the page defaults behind them, and saving writes
 * them to the page settings before the dialog closes.
 */
import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { captionModels } from "../../model/records/captionModels.ts";
import type { CaptionKind } from "../../model/records/captionRecords.ts";
import type { CaptionKindSettings } from "../../model/records/types.ts";
import { pageSettingsDefaults } from "../../model/styles/pageSettingsDefaults.ts";
import { insertReference } from "../references/insertReference.ts";
import { ReferenceSelectDialog } from "../references/ReferenceSelectDialog.tsx";
import { captionRefListBuilder } from "./captionRefListBuilder.ts";
import { type CaptionSettings, PageCaptionsDialog } from "./PageCaptionsDialog.tsx";

interface CaptionCalls {
  getCaptionInfo(kind: CaptionKind): CaptionKindSettings;
  requestCaptionSettings(): void;
}

declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs extends CaptionCalls {}
}

const captionKinds = ["image", "table", "diagram"] as const;

/** Knows how captions are numbered, and shows the dialogs about all of them. */
export class CaptionNumberingHandler extends EditorHandler {
  readonly readsPage = true;
  private curRenderMode: "manager" | "reference" = "manager";
  /**
   * Read in reference mode only, where it decides both which captions are listed and which command
   * is inserted.
   */
  private captionRefType: CaptionKind = "image";

  /**
   * An arrow function in a field, since it is called without its handler, both by blocks and in
   * render. It has to stand above forBlocks, which copies its value while the fields are being set
   * up.
   */
  private readonly getCaptionInfo = (kind: CaptionKind): CaptionKindSettings =>
    captionModels.captionModelFromType(this.target.getPageSettings(), kind) ??
    (captionModels.captionModelFromType(pageSettingsDefaults.default, kind) as CaptionKindSettings);

  override readonly forBlocks: CaptionCalls = {
    getCaptionInfo: this.getCaptionInfo,
    requestCaptionSettings: () => this.showCaptionNumberDialog(),
  };

  private showCaptionNumberDialog(): void {
    this.curRenderMode = "manager";
    this.target.requestRender(this);
  }

  showCaptionRefDialog(kind: CaptionKind): void {
    // Mode and kind have to be set before the render request, as render has no other way to learn
    // them.
    this.curRenderMode = "reference";
    this.captionRefType = kind;
    this.target.requestRender(this);
  }

  private readonly close = (): void => this.target.closeRender(this);

  /**
   * Each list is replaced by one holding just the entry from the dialog, so further entries in a
   * stored list are not kept. The other page settings are carried over by the spread.
   */
  private readonly save = ({ diagram, image, table }: CaptionSettings): void => {
    this.target.setPageSettings({
      ...this.target.getModel().pageSettings,
      imageCaptions: [image],
      tableCaptions: [table],
      diagramCaptions: [diagram],
    });
    this.close();
  };

  /**
   * The command follows the kind the dialog was opened for, even if the chosen caption is of
   * another kind: opened for "image", it is \image-caption-ref for a diagram's caption too.
   */
  private readonly insertReference = (tagId: string): void =>
    insertReference(this.target, this, `\\${this.captionRefType}-caption-ref`, tagId);

  render(): ReactNode {
    if (this.curRenderMode === "reference") {
      const root = this.target.getDocumentEditor().getEditorHtmlElement();
      // A document may call its drawings figures, too.
      const getName = (kind: CaptionKind) => this.getCaptionInfo(kind).name.trim();
      const name = getName(this.captionRefType);
      // If images and diagrams are both named "Figure" and tables "Table", opening for either of
      // the first two gives ["image", "diagram"]. The kind asked for is always among them, as its
      // name equals itself.
      const alike = captionKinds.filter((kind) => getName(kind) === name);
      return (
        <ReferenceSelectDialog
          title="Select caption"
          emptyMessage="There is no caption to select"
          items={root ? captionRefListBuilder.select(root, alike) : []}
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
