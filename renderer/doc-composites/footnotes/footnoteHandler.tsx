/*
 * Draws the list of notes and feeds it from the document's model. `processFootnote` stops early
 * when neither the numbering nor the settings of the notes have changed, both compared by
 * identity, so the fields must keep the very objects of the last pass.
 */
import { createRef, type ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import {
  type DocumentNumbers,
  getFoldedParts,
  numberDocument,
} from "../../model/numbering/documentNumbers.ts";
import type { PageSettings } from "../../model/records/types.ts";
import { pageSettingsDefaults } from "../../model/styles/pageSettingsDefaults.ts";
import { DocFootnoteContainer } from "./DocFootnoteContainer.tsx";
import { footnoteItemWrapper } from "./footnoteItemWrapper.ts";

/** Keeps the list of footnotes at the end of a document. */
export class FootnoteHandler extends EditorHandler {
  private listed: DocumentNumbers["footnotes"] = new Map();
  private readonly docFootnoteRef = createRef<DocFootnoteContainer>();
  private settings: { readonly stored?: PageSettings; readonly ofNotes?: PageSettings } = {};

  processFootnote(): void {
    const list = this.docFootnoteRef.current;
    if (!list) return;
    const { footnotes } = numberDocument(this.target.getModel());
    // When the last note is removed, `listed` still has entries, so the pass goes on and empties
    // the list.
    if (footnotes.size === 0 && this.listed.size === 0) return;
    // Taken before `getNoteSettings`, which can replace the record in `this.settings`.
    const { ofNotes: shown } = this.settings;
    const ofNotes = this.getNoteSettings();
    if (footnotes === this.listed && ofNotes === shown) return;
    this.listed = footnotes;
    const folded = getFoldedParts(this.target.getModel());
    // Folded notes are left out after the numbering, so the others keep their numbers: of 1, 2 and
    // 3 with the second folded, the list shows 1 and 3.
    const items = Array.from(footnotes, ([id, { lines, number }]) => ({
      id,
      lines,
      prefixText: String(number),
    })).filter(({ id }) => !folded.has(id));
    // The list draws editors of its own, which can't be done while this one is at its passes.
    queueMicrotask(() => list.setItems(items, ofNotes));
  }

  private getNoteSettings(): PageSettings {
    const stored = this.target.getModel().pageSettings;
    // A dark document is light while it is copied for paper, and its notes with it.
    const isDarkMode = this.target.getFixedContextHandler().isDarkMode();
    const { ofNotes } = this.settings;
    // The same object must come back while nothing has changed. A new one would pass for new
    // settings in `detect`, and each entry would be drawn again.
    if (ofNotes?.isDarkMode === isDarkMode && stored === this.settings.stored) return ofNotes;
    const settings = pageSettingsDefaults.getOrDefault(stored);
    const made = footnoteItemWrapper.getPageSettings({ ...settings, isDarkMode });
    this.settings = { stored, ofNotes: made };
    return made;
  }

  render(): ReactNode {
    if (!this.target.props.footnoteEnabled) return null;
    return (
      <DocFootnoteContainer
        ref={this.docFootnoteRef}
        editor={this.target.getFixedContextHandler().getMtFuncs()}
      />
    );
  }
}
