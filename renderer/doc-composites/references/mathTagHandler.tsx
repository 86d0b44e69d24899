import type { ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import type { PageSettings } from "../../model/records/types.ts";
import { insertReference } from "./insertReference.ts";
import { LineTag } from "./LineTag.tsx";
import { lineTagNumbering } from "./lineTagNumbering.ts";
import { NumberingHandler } from "./NumberingHandler.ts";
import { TagSelectDialog } from "./TagSelectDialog.tsx";

declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs {
    /** A tag that is about to mount gets the text that it had before, if there was one. */
    notifyLineTagRender?(event: {
      readonly type: "change" | "unmounted" | "willmount";
      readonly tagId?: string | undefined;
    }): string | undefined;
    setMathTags?(mathTags: PageSettings["mathTags"]): void;
  }
}

/**
 * Numbers the equations of an editor after each render in which a tag or a reference came, went or
 * changed, and lets the user choose the equation that a new reference is to.
 */
export class MathTagHandler extends NumberingHandler<string> {
  protected readonly ofDocument: MathTagHandler | undefined =
    this.target.props.noteOf?.handlers.mathTagHandler;
  private needLineTagProcess = true;
  private drawnWith = this.target.getModel().pageSettings;

  override readonly forBlocks: Partial<MathTypeFuncs> = {
    setMathTags: (mathTags) =>
      this.target.setPageSettings({ ...this.target.getPageSettings(), mathTags }),
    notifyLineTagRender: ({ tagId, type }) => {
      this.needLineTagProcess = true;
      return type === "willmount" ? this.findName(tagId) : undefined;
    },
    renderLineTag: (place) => (
      <LineTag {...place} fixedContextHandler={this.target.getFixedContextHandler()} />
    ),
  };

  /** Equations can be numbered within sections. */
  notifySectionPrefixChange(): void {
    const type = this.getNumberingType();
    if (type && type !== "normal") this.needLineTagProcess = true;
  }

  private getNumberingType = () => this.target.getModel().pageSettings?.mathTags?.autoNumberingType;

  processLineTagNumbering(): void {
    if (this.hasNewSettings()) this.forceUpdateTagsAll();
    else if (this.needLineTagProcess) this.runTagsAndRefsNumbering();
  }

  /** Whichever way they changed: by a dialog, undo, or another person. */
  private hasNewSettings(): boolean {
    const { drawnWith } = this;
    const current = this.target.getModel().pageSettings;
    this.drawnWith = current;
    return (
      drawnWith?.mathTags !== current?.mathTags || drawnWith?.mathTagRefs !== current?.mathTagRefs
    );
  }

  runTagsAndRefsNumbering(): void {
    const root = this.target.getEditorHtmlElement();
    if (!root) return;
    this.needLineTagProcess = false;
    const { pageSettings = {} } = this.target.getModel();
    this.names = lineTagNumbering.runTags(root, pageSettings, this.getNumberingType());
    this.updateReferences();
  }

  protected showNamesInReferences(): void {
    const root = this.target.getEditorHtmlElement();
    if (root) lineTagNumbering.runTagRefs(root, this.findName);
  }

  forceUpdateTagsAll(): void {
    const element = this.target.getMathTypeHtmlElement();
    if (element) lineTagNumbering.forceUpdateAllTagRefs(element);
    this.runTagsAndRefsNumbering();
  }

  // Choosing an equation to refer to

  buildTagSelection = (): void => this.target.requestRender(this);

  private readonly close = (): void => this.target.closeRender(this);

  private readonly insertReference = (tagId: string): void =>
    insertReference(this.target, this, "\\tag-ref", tagId);

  render(): ReactNode {
    return (
      <TagSelectDialog target={this.target} onOk={this.insertReference} onClose={this.close} />
    );
  }
}
