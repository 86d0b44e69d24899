import { createRef, type ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { LineModel, PageSettings } from "../../model/records/types.ts";
import { pageSettingsDefaults } from "../../model/styles/pageSettingsDefaults.ts";
import { DocFootnoteContainer } from "./DocFootnoteContainer.tsx";
import { footnoteItemWrapper } from "./footnoteItemWrapper.ts";
import { footnoteNumbering } from "./footnoteNumbering.ts";

interface FootnoteCalls {
  notifyFootnote(notification: FootnoteNotification): void;
}

interface FootnoteNotification {
  readonly type: "change" | "delete";
  readonly id: string;
  readonly lines?: readonly LineModel[] | undefined;
}

declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs extends FootnoteCalls {}
}

const noLines: readonly LineModel[] = [];

/** Numbers the footnotes of a document and keeps the list at its end. */
export class FootnoteHandler extends EditorHandler {
  private actionQueue: FootnoteNotification[] = [];
  private lastDataItems: ReadonlyMap<string, readonly LineModel[]> = new Map();
  private readonly docFootnoteRef = createRef<DocFootnoteContainer>();
  private settings: { readonly stored?: PageSettings; readonly ofNotes?: PageSettings } = {};

  override readonly forBlocks: FootnoteCalls = {
    notifyFootnote: (notification) => this.actionQueue.push(notification),
  };

  processFootnote(): void {
    const { pageSettings } = this.target.getModel();
    const isRestyled = this.lastDataItems.size > 0 && pageSettings !== this.settings.stored;
    if (this.actionQueue.length === 0 && !isRestyled) return;
    const queue = this.actionQueue;
    this.actionQueue = [];
    const editor = this.target.getMathTypeHtmlElement();
    if (!this.docFootnoteRef.current || !editor) return;
    const reported = new Map(this.lastDataItems);
    for (const { id, lines = noLines, type } of queue) {
      if (type === "delete") reported.delete(id);
      else reported.set(id, lines);
    }
    const order = footnoteNumbering(editor);
    this.lastDataItems = new Map(order.map(({ id }) => [id, reported.get(id) ?? noLines]));
    const items = Array.from(this.lastDataItems, ([id, lines], index) => ({
      id,
      lines,
      prefixText: String(index + 1),
    }));
    const ofNotes = this.getNoteSettings();
    // The list draws editors of its own, which can't be done while this one is at its passes.
    queueMicrotask(() => this.docFootnoteRef.current?.setItems(items, ofNotes));
  }

  private getNoteSettings(): PageSettings {
    const stored = this.target.getModel().pageSettings;
    // A dark document is light while it is copied for paper, and its notes with it.
    const isDarkMode = this.target.getFixedContextHandler().isDarkMode();
    const { ofNotes } = this.settings;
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
