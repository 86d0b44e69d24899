/*
 * Shows a table of contents whose entries are stored in its own block, and replaces them through
 * onDataChanged when a new list is wanted. What is shown comes from the stored lines, which get a
 * dotted leader and a page number for display and go to a read-only EditArea. The first mount, the
 * pointer, the buttons, printing and the settings dialog all lead to build, which has tocBuilder
 * make a list from the current root model. That list is either compared with the stored one or
 * handed on by update.
 */
import type { CSSProperties, MouseEvent, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import type { ChangeInfo } from "../../editor-view/types.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { Block, EditorModel, LineModel } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import { CursorEventInfoBuilder } from "../../ui/dom/cursorEventInfo.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { Icon, type IconName } from "../../ui/icons/icons.tsx";
import "../elements.ts";
import { scrollToPart } from "../references/scrollToPart.ts";
import { TocSettingsDialog } from "./TocSettingsDialog.tsx";
import { tocBuilder } from "./tocBuilder.ts";
import {
  emptyListHint,
  type TableOfContentBlock,
  type TocPageNumberBlock,
  type TocSettings,
  tocDefaults,
} from "./tocRecords.ts";
import "./tableOfContents.css";

interface TableOfContentState {
  readonly showSettings: boolean;
  /** The document has changed since the list was made. */
  readonly isOutdated: boolean;
}

/** What an entry leads to, by the attribute of its prefix. */
const targets: readonly (readonly [attribute: string, place: string])[] = [
  ["data-line-id", "line.root"],
  ["data-caption-block-id", ".role-caption-container"],
  ["data-toc-block-id", ".toc-item-symbol > "],
];

/** The first press has led to the heading, whose word a double click would select. */
const stayAtEntry = (event: MouseEvent): void => event.stopPropagation();

/**
 * The list of headings and captions. Its entries are kept in the block, and made anew only when the
 * user asks for it or prints; the pointer over the list is when it looks whether they are right.
 */
export class TableOfContent extends CompositeBlockView<TableOfContentBlock, TableOfContentState> {
  protected override readonly containerClassName = "table-of-content no-cursor-selected no-editor";
  protected override readonly showSelectedEvenNotDescendant = true;
  protected override readonly ignoreLtrDirection = true;
  override state: TableOfContentState = { showSettings: false, isOutdated: false };
  /**
   * The root model that the list was last compared with under the pointer. Models are told apart
   * by identity, so moving over the list costs one build for each new model and not one for each
   * mouse event. Nothing shown depends on it, so it is not part of the state.
   */
  private checkedModel: EditorModel | undefined;

  /** The newest list that was made for a document without it. */
  static newListId: string | undefined;

  override isInlineMode = (): boolean => false;

  /** An empty heading that it took the place of was counted when it was made. */
  override componentDidMount(): void {
    super.componentDidMount();
    // The symbol's getModel leaves the id there when it builds a list for a known document. A list
    // with another id, such as one from a stored document, keeps its entries as they are.
    if (this.props.data.id !== TableOfContent.newListId) return;
    TableOfContent.newListId = undefined;
    // Soon enough to be one step with the insertion.
    scheduler.next(() => {
      // The component may be gone by the time this runs, and a list that already fits must not
      // cause a change of the document.
      if (!this.willComponentUnmount && this.isOutdated()) this.refresh();
    });
  }

  protected override renderComponent(): ReactNode {
    const { data } = this.props;
    // A block without a list is treated as one with no entries: there is no EditArea then, and the
    // hint takes its place where editing is allowed.
    const { id = data.id, lines = [] } = data.tableOfContent ?? {};
    const { lineHeight = tocDefaults.lineHeight, style } = data.tocSettings ?? {};
    // Without it neither the buttons nor the hint are rendered, so isOutdated has no visible
    // effect for somebody who can't update the list.
    const allowEdit = this.getMtFuncs().allowEdit();
    return (
      <>
        <toc-wrapper
          onMouseMove={this.checkEntries}
          onMouseDown={this.handlePress}
          onDoubleClick={stayAtEntry}
        >
          {allowEdit && (
            <toc-setting-icons className="no-print">
              {this.renderButton("icon-refresh", "refresh", "Update the list", this.refresh)}
              {this.renderButton("icon-settings", "settings", "Settings", this.openSettings)}
            </toc-setting-icons>
          )}
          {lines.length > 0 && (
            <EditArea
              data={{ id, lines: this.getShownLines(lines) }}
              className="toc-ea"
              isTextMode
              inTableOfContent
              readOnly
              lineStyle={{ lineHeight }}
              style={blockStyles.getHtmlFromBlockStyle(style) as CSSProperties}
            />
          )}
          {allowEdit && this.renderHint(lines.length === 0)}
        </toc-wrapper>
        {this.state.showSettings && this.renderDialog()}
      </>
    );
  }

  private renderButton(
    className: string,
    icon: IconName,
    title: string,
    onPress: () => void,
  ): ReactNode {
    return (
      <button
        type="button"
        className={className}
        title={title}
        aria-label={title}
        {...pressOrKey(false, onPress)}
      >
        <Icon name={icon} size={14} />
      </button>
    );
  }

  /**
   * Shown for an empty list and for an outdated one. If both hold, the text about the changed
   * document wins over the general hint.
   */
  private renderHint(isEmpty: boolean): ReactNode {
    if (!isEmpty && !this.state.isOutdated) return null;
    return (
      <toc-refresh className="no-print">
        {this.state.isOutdated
          ? "The document has changed since this list was made."
          : emptyListHint}
        {this.renderButton("toc-update", "refresh", "Update the list", this.refresh)}
      </toc-refresh>
    );
  }

  /** Entries end with the page number, which only printing knows, and dots that lead to it. */
  private getShownLines(lines: readonly LineModel[]): readonly LineModel[] {
    const { tableOfContent, tocSettings } = this.props.data;
    const { pageNumberConnectLine, showPageNumberOnPrint } = { ...tocDefaults, ...tocSettings };
    // With both parts turned off the stored array itself is handed on, without copies.
    if (!pageNumberConnectLine && !showPageNumberOnPrint) return lines;
    return lines.map((line, index) => {
      // The id is made of the line's id and the command, so it stays the same from one render to
      // the next and differs between the two parts of a line.
      const part = (command: string) =>
        ({ type: "composite", id: line.id + command, text: command, elements: {} }) as const;
      // Made even if page numbers are turned off: DottedLeader draws up to the element that
      // follows its placeholder and gives up when there is none. A preview has no printed pages,
      // so its entries are numbered 1, 2, 3 by their position.
      const pageNumber: TocPageNumberBlock = {
        ...part("\\system-toc-page-number"),
        disabled: !showPageNumberOnPrint,
        placeholderText: tableOfContent?.isPreview ? String(index + 1) : undefined,
      };
      // The placeholder has to stand directly before the number, because the leader takes its next
      // sibling as the target.
      const end: readonly Block[] = pageNumberConnectLine
        ? [part("\\system-toc-underline-placeholder"), pageNumber]
        : [pageNumber];
      // Copied rather than extended, since the stored line belongs to the document and these parts
      // must not get into it.
      return { ...line, blocks: [...line.blocks, ...end] };
    });
  }

  // The pointer

  private readonly handlePress = (event: MouseEvent): void => {
    const entry = (event.target as Element).closest("line");
    const prefix = entry?.querySelector(":scope > blocks > .prefix-block > span");
    // The attribute found on the prefix gives the id and also tells where to look for it: a
    // data-line-id of x7 leads to line.root[data-line-id="x7"]. Presses beside an entry, on a
    // prefix without an id or with another button than the left one run through the loop and go on
    // to the selection below.
    for (const [attribute, place] of targets) {
      const id = prefix?.getAttribute(attribute);
      if (!id || !pointerEvents.isLeftButton(event)) continue;
      event.preventDefault();
      event.stopPropagation();
      // The second press of a double click hits whatever the page has brought there meanwhile.
      const selector = `${place}[${attribute}="${CSS.escape(id)}"]`;
      // The detail of a mouse event counts the presses, so it is 1 for a single press and 2 for
      // the second one of a double click. That second press is still swallowed above, but doesn't
      // scroll.
      if (event.detail < 2) scrollToPart(this.getMtFuncs(), selector);
      return;
    }
    // The press has hit no entry that leads anywhere, so it selects the list as a whole, except in
    // a read-only editor.
    if (this.getMtFuncs().isReadOnly()) return;
    const info = CursorEventInfoBuilder.getBuilder(pointerEvents.getCustomEventInfo(event));
    pointerEvents.setCustomInfo(event, info.withHandledCursorSelected().build());
    this.props.onSelectedChanged({ controlled: true });
  };

  private readonly checkEntries = (): void => {
    const editor = this.getMtFuncs();
    const model = editor.getCurrentRootModel();
    // Editing is asked about before the model is remembered. A model that was seen while editing
    // was not allowed is therefore still checked once it is.
    if (model === this.checkedModel || !editor.allowEdit()) return;
    this.checkedModel = model;
    const isOutdated = this.isOutdated();
    // Works in both directions: the notice also goes away when the document is back to what the
    // list says. An unchanged answer causes no render.
    if (isOutdated !== this.state.isOutdated) this.setState({ isOutdated });
  };

  /**
   * Costs a complete build with the stored settings. A missing list on either side is compared as
   * an empty one.
   */
  private isOutdated(): boolean {
    const { tableOfContent, tocSettings } = this.props.data;
    const current = this.build(tocSettings).tableOfContent;
    return !tocBuilder.haveSameText(tableOfContent?.lines ?? [], current?.lines ?? []);
  }

  // Making the list

  /** Nobody looks at the list before it is printed. */
  updateForPrint(): void {
    if (!this.getMtFuncs().allowEdit() || !this.isOutdated()) return;
    // Uses the stored settings like refresh, but passes undo as none, since no action of the user
    // stands behind the change.
    this.update(this.props.data.tocSettings, { undo: "none" });
  }

  /** One that came in with a text was made before the text was there. */
  fillWhenEmpty(): void {
    // A missing list and one with 0 lines both count as empty. A list with entries is left alone
    // here, even if it is outdated.
    if (!this.props.data.tableOfContent?.lines.length) this.updateForPrint();
  }

  /**
   * Stores nothing, which lets the comparison, the dialog's preview and update share it. The given
   * settings take the place of the block's own in a copy, so the dialog can try some out without
   * touching the document.
   */
  private build(tocSettings: TocSettings = {}): TableOfContentBlock {
    const editor = this.getMtFuncs();
    const block = { ...this.props.data, tocSettings };
    const document = editor.getCurrentRootModel();
    return tocBuilder.build(block, document, tocSettings, editor.getBaseTextModeFont());
  }

  private readonly refresh = (): void => this.update(this.props.data.tocSettings);

  /**
   * The caller's info is spread last and can therefore override preventScroll. The built block
   * carries the settings too, so entries and settings change together.
   */
  private update(settings: TocSettings | undefined, info?: ChangeInfo): void {
    this.setState({ isOutdated: false });
    this.props.onDataChanged(this.build(settings), { preventScroll: true, ...info });
  }

  private readonly openSettings = (): void => this.setState({ showSettings: true });

  private renderDialog(): ReactNode {
    const editor = this.getMtFuncs();
    return (
      <TocSettingsDialog
        settings={this.props.data.tocSettings ?? {}}
        pageSettings={editor.getPageSettings()}
        requestPickerSettings={editor.requestColorPickerSettings}
        isDarkMode={this.context.fixedContextHandler.isDarkMode()}
        buildPreview={(settings) => this.build(settings)}
        onClose={(settings) => {
          // Closes after cancelling as well. Only when settings come back is the list built with
          // them and handed on.
          this.setState({ showSettings: false });
          if (settings) this.update(settings);
        }}
      />
    );
  }
}
