/*
 * Draws a footnote's number in the text and, when asked, the dialog that edits its lines. The
 * number comes from the document's numbering by way of `Numbered`. The dialog opens from the
 * button beside a selected number, from the list of notes, when `settingsOnMount` holds the id, or
 * from a draft. Such a draft is left in a map of the module by a view that unmounts with its
 * dialog open, and a view with the same id takes it up on mount.
 */
import { createRef, type ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { CompositeBlock, LineModel } from "../../model/records/types.ts";
import { settingsOnMount } from "../../symbols/settingsOnMount.ts";
import { BlockActions } from "../BlockActions.tsx";
import { Numbered } from "../numbering/Numbered.tsx";
import { type FootnoteDraft, FootnoteEditorDialog } from "./FootnoteEditorDialog.tsx";
import "./footnotes.css";
import { scrollToPart } from "../references/scrollToPart.ts";

interface FootnoteState {
  readonly showSettings: boolean;
  /** The dialog was opened from the foot of the page: caret and view stay where they are. */
  readonly ignoreFocusAfterFootnotChanged: boolean;
  /**
   * Set only when the dialog goes on from an earlier view; otherwise it begins with the lines of
   * the block.
   */
  readonly draft?: FootnoteDraft | undefined;
}

/** Another person may split the line meanwhile: the footnote is drawn anew, and its dialog goes on. */
const movedDrafts = new Map<string, FootnoteDraft>();

/** The raised number in the text. The note itself stands in the list at the end of the document. */
export class Footnote extends CompositeBlockView<CompositeBlock, FootnoteState> {
  protected override readonly containerClassName = "footnote-symbol";
  override state: FootnoteState = {
    showSettings: false,
    ignoreFocusAfterFootnotChanged: false,
  };

  private readonly dialog = createRef<FootnoteEditorDialog>();

  showFootnoteSettings = (ignoreFocusAfterFootnotChanged: boolean): void =>
    this.setState({ showSettings: true, ignoreFocusAfterFootnotChanged });

  override isInlineMode = (): boolean => false;

  override componentDidMount(): void {
    super.componentDidMount();
    const { id } = this.props.data;
    // The draft isn't removed here, since the unmount that stored it has also scheduled its
    // removal.
    const draft = movedDrafts.get(id);
    if (draft) this.setState({ showSettings: true, draft });
    if (settingsOnMount.take(id)) {
      scheduler.next(() => {
        // The view can be gone again before the scheduled call runs.
        if (!this.willComponentUnmount) this.showFootnoteSettings(false);
      });
    }
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    const { id } = this.props.data;
    // React unmounts a parent before its children, so the dialog and its editor can still be read
    // here. With no dialog open there is no draft, and nothing is stored.
    const draft = this.dialog.current?.getDraft();
    if (draft) {
      movedDrafts.set(id, draft);
      // Only a view that mounts before this runs finds the draft. A footnote that was deleted thus
      // leaves nothing behind that could open a dialog later.
      scheduler.next(() => movedDrafts.delete(id));
    }
  }

  protected override getAriaLabel(): undefined {}

  protected override renderComponent(): ReactNode {
    const { id } = this.props.data;
    return (
      <Numbered find={(findNumber) => findNumber("footnotes", id)?.number}>
        {(number) => this.renderNumber(number)}
      </Numbered>
    );
  }

  /**
   * Without a number it shows 1. The dialog takes the place of the action buttons, so the two
   * don't appear together.
   */
  private renderNumber(number = 1): ReactNode {
    const { showSettings } = this.state;
    return (
      <>
        <span
          className="footnote-number"
          data-footnote-id={this.props.data.id}
          role="img"
          aria-label={`footnote ${number}`}
        >
          {number}
        </span>
        {showSettings ? this.renderDialog(number) : this.isSelected() && this.renderActions()}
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

  /**
   * A draft goes before the lines of the block, as it can hold text that wasn't saved yet.
   */
  private renderDialog(number: number): ReactNode {
    return (
      <FootnoteEditorDialog
        ref={this.dialog}
        footnoteId={this.props.data.id}
        draft={this.state.draft ?? { lines: this.props.data.fnLines }}
        numberText={String(number)}
        editor={this.getMtFuncs()}
        onOk={this.changeLines}
        onCancel={this.closeSettings}
      />
    );
  }

  /**
   * The draft has to go as well, or the next opening would begin with its old text instead of the
   * lines of the block.
   */
  private readonly closeSettings = (): void =>
    this.setState({ showSettings: false, draft: undefined });

  private readonly changeLines = (fnLines: readonly LineModel[]): void => {
    // Read now and not in the scheduled call, because the state can have changed by then.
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
