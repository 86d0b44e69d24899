import { createRef, type ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { lineEditorIdFinder } from "../../editor-view/lines/lineEditorIdFinder.ts";
import type { CompositeViewProps } from "../../editor-view/types.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { CompositeBlock, LineModel } from "../../model/records/types.ts";
import { settingsOnMount } from "../../symbols/settingsOnMount.ts";
import { BlockActions } from "../BlockActions.tsx";
import { drawnLines } from "../references/drawnLines.ts";
import { type FootnoteDraft, FootnoteEditorDialog } from "./FootnoteEditorDialog.tsx";
import "./footnotes.css";
import { scrollToPart } from "../references/scrollToPart.ts";

interface FootnoteState {
  /** What the footnote pass has counted. */
  readonly number: number;
  readonly showSettings: boolean;
  /** The dialog was opened from the foot of the page: caret and view stay where they are. */
  readonly ignoreFocusAfterFootnotChanged: boolean;
  readonly draft?: FootnoteDraft | undefined;
}

/** Another person may split the line meanwhile: the footnote is drawn anew, and its dialog goes on. */
const movedDrafts = new Map<string, FootnoteDraft>();

/** The raised number in the text. The note itself stands in the list at the end of the document. */
export class Footnote extends CompositeBlockView<CompositeBlock, FootnoteState> {
  protected override readonly containerClassName = "footnote-symbol";
  override state: FootnoteState = {
    number: 1,
    showSettings: false,
    ignoreFocusAfterFootnotChanged: false,
  };

  private readonly dialog = createRef<FootnoteEditorDialog>();

  setNumber(number: number): void {
    if (number !== this.state.number) this.setState({ number });
  }

  showFootnoteSettings = (ignoreFocusAfterFootnotChanged: boolean): void =>
    this.setState({ showSettings: true, ignoreFocusAfterFootnotChanged });

  override isInlineMode = (): boolean => false;

  override componentDidMount(): void {
    super.componentDidMount();
    const { id } = this.props.data;
    this.notifyChange();
    const draft = movedDrafts.get(id);
    if (draft) this.setState({ showSettings: true, draft });
    if (settingsOnMount.take(id)) {
      scheduler.next(() => {
        if (!this.willComponentUnmount) this.showFootnoteSettings(false);
      });
    }
    if (this.props.isRootLine || this.props.isLineParentTextMode) return;
    lineEditorIdFinder.findLineEditorIds(this)?.then((ids) => {
      if (ids) drawnLines.keep(this.getMtFuncs(), id, ids);
    });
  }

  override componentDidUpdate(
    previous: Readonly<CompositeViewProps>,
    previousState: Readonly<FootnoteState>,
  ): void {
    super.componentDidUpdate(previous, previousState);
    if (previous.data.fnLines !== this.props.data.fnLines) this.notifyChange();
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    const { id } = this.props.data;
    const draft = this.dialog.current?.getDraft();
    if (draft) {
      movedDrafts.set(id, draft);
      scheduler.next(() => movedDrafts.delete(id));
    }
    this.getMtFuncs().notifyFootnote({ type: "delete", id });
    drawnLines.release(this.getMtFuncs(), id);
  }

  private notifyChange(): void {
    const { fnLines: lines, id } = this.props.data;
    this.getMtFuncs().notifyFootnote({ type: "change", id, lines });
  }

  protected override renderComponent(): ReactNode {
    const { number, showSettings } = this.state;
    return (
      <>
        <span className="footnote-number" data-footnote-id={this.props.data.id}>
          {number}
        </span>
        {showSettings ? this.renderDialog() : this.isSelected() && this.renderActions()}
      </>
    );
  }

  private renderActions(): ReactNode {
    const { id } = this.props.data;
    const entry = `.footnote-mt-container[data-footnote-id="${CSS.escape(id)}"]`;
    return (
      <BlockActions
        style={{ left: "-1em", top: "-1.5em" }}
        actions={[
          {
            icon: "settings",
            title: "Edit footnote",
            onPress: () => this.showFootnoteSettings(false),
          },
          {
            icon: "arrow-right",
            title: "Go to footnote",
            onPress: () => scrollToPart(this.getMtFuncs(), entry),
          },
        ]}
      />
    );
  }

  private renderDialog(): ReactNode {
    return (
      <FootnoteEditorDialog
        ref={this.dialog}
        footnoteId={this.props.data.id}
        draft={this.state.draft ?? { lines: this.props.data.fnLines }}
        numberText={String(this.state.number)}
        editor={this.getMtFuncs()}
        onOk={this.changeLines}
        onCancel={this.closeSettings}
      />
    );
  }

  private readonly closeSettings = (): void =>
    this.setState({ showSettings: false, draft: undefined });

  private readonly changeLines = (fnLines: readonly LineModel[]): void => {
    const isFromList = this.state.ignoreFocusAfterFootnotChanged;
    this.closeSettings();
    // The dialog gives the focus back first.
    scheduler.next(() =>
      this.props.onDataChanged(
        { ...this.props.data, fnLines },
        { focusAcquired: isFromList, preventScroll: isFromList },
      ),
    );
  };
}
