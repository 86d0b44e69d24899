/*
 * Shows a dialog with the sections of the document and inserts a reference to the chosen one. The
 * public method asks the target to render this handler, render reads the sections off the page,
 * and the id of the picked line goes to insertReference with the section command.
 */
import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { sectionLineSelector } from "../../editor-view/lines/sectionLineSelector.ts";
import { insertReference } from "./insertReference.ts";
import { ReferenceSelectDialog } from "./ReferenceSelectDialog.tsx";

/** Lets the user choose the section that a new reference is to. */
export class SectionRefHandler extends EditorHandler {
  readonly readsPage = true;
  showSectionRefDialog = (): void => this.target.requestRender(this);

  private readonly close = (): void => this.target.closeRender(this);

  private readonly insertReference = (tagId: string): void =>
    insertReference(this.target, this, "\\section-ref", tagId);

  render(): ReactNode {
    // Sections are taken from the document's editor, whichever one the target has in use.
    const root = this.target.getDocumentEditor().getEditorHtmlElement();
    // Read anew at each render, so no list is kept that could go stale. Without a root the dialog
    // gets an empty list.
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
