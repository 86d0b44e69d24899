/*
 * Draws the notes below a document as read-only editors and leads from each one back to its number
 * in the text. The notes come in through `setItems`, which wraps them against those already shown;
 * the update check then compares the wrapped records by identity, and `render` draws an entry for
 * each. The buttons and the double click look up the number in the document by the note's id, to
 * scroll to it or to open the dialog of the view around it.
 */
import { Component, type ReactNode } from "react";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { findOnWholePage } from "../../editor-view/lazy/drawWholePage.ts";
import { scrollIntoView } from "../../editor-view/lazy/paintNearWindow.ts";
import type { MathTypeFuncs, ViewElement } from "../../editor-view/types.ts";
import type { PageSettings } from "../../model/records/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { BlockActions } from "../BlockActions.tsx";
import type { Footnote } from "./Footnote.tsx";
import { FootnotePrefix } from "./FootnotePrefix.tsx";
import {
  type FootnoteItem,
  footnoteItemWrapper,
  type WrappedFootnote,
} from "./footnoteItemWrapper.ts";
import "./footnotes.css";

interface DocFootnoteContainerProps {
  readonly editor: MathTypeFuncs;
}

interface DocFootnoteContainerState {
  readonly wItems: readonly WrappedFootnote[];
}

/** The footnotes at the end of the document. It draws only when one of them has changed. */
export class DocFootnoteContainer extends Component<
  DocFootnoteContainerProps,
  DocFootnoteContainerState
> {
  override state: DocFootnoteContainerState = { wItems: [] };

  /**
   * The updater form hands `detect` the newest list even when several calls are batched, so a
   * record that still holds is carried over instead of being made anew.
   */
  setItems(items: readonly FootnoteItem[], settings: PageSettings): void {
    this.setState(({ wItems }) => ({
      wItems: footnoteItemWrapper.detect(items, settings, wItems),
    }));
  }

  /**
   * Records are compared by place as well as by identity, so notes that change their order are
   * drawn again too. Props don't count: a different answer from `allowEdit()` shows once an entry
   * changes as well.
   */
  override shouldComponentUpdate(
    _next: DocFootnoteContainerProps,
    { wItems }: DocFootnoteContainerState,
  ): boolean {
    return (
      wItems.length !== this.state.wItems.length ||
      wItems.some((item, index) => item !== this.state.wItems[index])
    );
  }

  override render(): ReactNode {
    const { wItems } = this.state;
    if (wItems.length === 0) return <div />;
    return (
      <div
        className="doc-footnote-container"
        onMouseDown={pointerEvents.onMouseDownStopPropagation}
        onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
      >
        <div className="footnote-rule" />
        {wItems.map((item) => this.renderEntry(item))}
      </div>
    );
  }

  private renderEntry({ item, model, settings }: WrappedFootnote): ReactNode {
    const canEdit = this.props.editor.allowEdit();
    return (
      <div
        key={item.id}
        data-footnote-id={item.id}
        className={classNames("footnote-mt-container", canEdit && "hover-select")}
        onDoubleClick={canEdit ? () => this.editFootnote(item.id) : undefined}
      >
        <MathEditor
          readOnly
          className="blocks-inline mt-doc-fn"
          model={model}
          noteOf={this.props.editor.getDocumentEditor()}
          firstLinePrefix={<FootnotePrefix text={item.prefixText} settings={settings} />}
        />
        {canEdit && (
          <div className="more-option-box no-print">
            <BlockActions
              style={{ right: 0, top: 0 }}
              actions={[
                {
                  icon: "arrow-left",
                  title: "Go to reference",
                  onPress: () => this.goToReference(item.id),
                },
                {
                  icon: "settings",
                  title: "Edit footnote",
                  onPress: () => this.editFootnote(item.id),
                },
              ]}
            />
          </div>
        )}
      </div>
    );
  }

  /**
   * The entries of the list carry the same data attribute, so the selector asks for a child of
   * `.footnote-symbol`, which is the number in the text. The id is escaped because it stands
   * inside a quoted attribute value.
   */
  private findNumber(id: string): HTMLElement | null | undefined {
    const selector = `.footnote-symbol > [data-footnote-id="${CSS.escape(id)}"]`;
    return findOnWholePage(this.props.editor.getMathTypeHtmlElement(), selector);
  }

  private goToReference(id: string): void {
    const number = this.findNumber(id);
    if (number) scrollIntoView(number, { behavior: "smooth", block: "center" });
  }

  private editFootnote(id: string): void {
    this.findReference(id)?.showFootnoteSettings(true);
  }

  /**
   * The selector of `findNumber` makes sure that the parent is the `.footnote-symbol` element,
   * which holds its view in `componentInstance`. Without a number in the page this gives
   * undefined, and `editFootnote` does nothing.
   */
  private findReference(id: string): Footnote | undefined {
    return (this.findNumber(id)?.parentElement as ViewElement<Footnote> | null | undefined)
      ?.componentInstance;
  }
}
