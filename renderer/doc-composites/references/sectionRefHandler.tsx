import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { sectionLineSelector } from "../../editor-view/lines/sectionLineSelector.ts";
import type { MathTypeFuncs, SectionRefAction, SectionReference } from "../../editor-view/types.ts";
import type { SectionRefBlock } from "../../model/records/sectionRefRecords.ts";
import { insertReference } from "./insertReference.ts";
import { ReferenceSelectDialog } from "./ReferenceSelectDialog.tsx";
import { sectionRefDisplay } from "./sectionRefDisplay.ts";

/**
 * Keeps the references to sections in step with them. The edit of a title touches only the
 * references to it; anything else is done in the pass after the render.
 */
export class SectionRefHandler extends EditorHandler {
  /** The references of a footnote are to sections of its document, which keeps them in step. */
  private readonly ofDocument: SectionRefHandler | undefined =
    this.target.props.noteOf?.handlers.sectionRefHandler;
  private shouldUpdate = false;
  private readonly sectionRefInstanceMap = new Map<string, Set<SectionReference>>();

  override readonly forBlocks: Partial<MathTypeFuncs> = {
    handleSectionRefAction: (action) => (this.ofDocument ?? this).handleSectionRefAction(action),
    notifySectionPrefixChange: () => {
      this.shouldUpdate = true;
      const { handlers } = this.target;
      handlers.captionNumberingHandler?.notifySectionPrefixChange();
      handlers.theoremManagementHandler?.notifySectionPrefixChange();
      handlers.mathTagHandler?.notifySectionPrefixChange();
    },
  };

  private handleSectionRefAction(action: SectionRefAction): void {
    if (action.type === "section-line-text-change") {
      const { htmlLine, line } = action;
      if (!this.shouldUpdate) {
        sectionRefDisplay.updateTextFor(htmlLine, line, this.sectionRefInstanceMap);
      }
      return;
    }
    this.shouldUpdate = true;
    const { instance, type } = action;
    const { sectionLineId } = (instance.getModel() as SectionRefBlock).refSettings ?? {};
    if (!sectionLineId) return;
    const instances = this.sectionRefInstanceMap.get(sectionLineId) ?? new Set();
    if (type === "register") {
      this.sectionRefInstanceMap.set(sectionLineId, instances.add(instance));
    } else {
      instances.delete(instance);
      if (instances.size === 0) this.sectionRefInstanceMap.delete(sectionLineId);
    }
  }

  process(): void {
    this.ofDocument?.process();
    if (!this.shouldUpdate) return;
    const root = this.target.getEditorHtmlElement();
    if (!root) return;
    this.shouldUpdate = false;
    sectionRefDisplay.build(root, this.sectionRefInstanceMap);
  }

  // Choosing a section to refer to

  showSectionRefDialog = (): void => this.target.requestRender(this);

  private readonly close = (): void => this.target.closeRender(this);

  private readonly insertReference = (tagId: string): void =>
    insertReference(this.target, this, "\\section-ref", tagId);

  render(): ReactNode {
    const root = this.target.getDocumentEditor().getEditorHtmlElement();
    const sections = root ? sectionLineSelector.select(root) : [];
    return (
      <ReferenceSelectDialog
        title="Select section"
        emptyMessage="There is no section to select"
        items={sections.map(({ lineId, prefix, text }) => ({ id: lineId, prefix, text }))}
        onSelect={this.insertReference}
        onClose={this.close}
      />
    );
  }
}
