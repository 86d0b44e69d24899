/*
 * Draws the stored citation nodes as a list, or "?" while there is no database or no nodes. Its
 * manager dialog works on the block as it was at opening, which the state keeps, while the props
 * go on receiving newer data. Saving merges three versions, the opened one, the edited one and the
 * present one, and hands the result to bibUpdateProcessor, so the drawn nodes are not touched
 * here.
 */
import type { CSSProperties, ReactNode } from "react";
import { BlockActions } from "../doc-composites/BlockActions.tsx";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { drawWholePage } from "../editor-view/lazy/drawWholePage.ts";
import { BibManagerDialog } from "./BibManagerDialog.tsx";
import { bibDocumentHelper } from "./bibDocumentHelper.ts";
import { bibMerger } from "./bibMerger.ts";
import { bibUpdateProcessor, type DocumentHolder } from "./bibUpdateProcessor.ts";
import "./citations.css";
import type { BibDb, BibLineStyle, BibliographyBlock } from "../model/records/citationRecords.ts";
import { cslNodeRenderer } from "./cslNodeRenderer.tsx";

interface BibBibliographyState {
  /** The block as it was when its manager opened; others may change it meanwhile. */
  readonly opened: BibliographyBlock | undefined;
}

/** The list of works at the end of a document, and the database that it is made from. */
export class BibBibliography extends CompositeBlockView<BibliographyBlock, BibBibliographyState> {
  /**
   * bibDocumentHelper finds the bibliographies of a page by this class, so the two must change
   * together.
   */
  protected override readonly containerClassName = "bib-bibliography";
  override state: BibBibliographyState = { opened: undefined };
  private onDialogClosed: (() => void) | undefined;

  override isInlineMode = (): boolean => false;

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.opensWithSettings()) this.showDialog();
  }

  showDialog = (onClosed?: () => void): void => {
    // Set on every opening, also to undefined, so that a callback from an earlier opening cannot
    // run again.
    this.onDialogClosed = onClosed;
    // The dialog looks for the other lists while it is drawn.
    drawWholePage(this.getMtFuncs().getMathTypeHtmlElement());
    this.setState({ opened: this.props.data });
  };
  /**
   * Runs on OK and on cancel alike, so citation settings that wait below the manager hear of both.
   */
  private readonly closeDialog = (): void =>
    this.setState({ opened: undefined }, this.onDialogClosed);
  private readonly cancelDialog = (): void => {
    this.closeDialog();
    this.takeBackInsertion();
  };

  protected override renderComponent(): ReactNode {
    const { bibDb, bibLineStyle, cslInfo } = this.props.data;
    const { opened } = this.state;
    const nodes = cslInfo?.nodes ?? [];
    const isSelected = this.isSelected();
    return (
      <div className="no-print-outline" style={isSelected ? selectedStyle : undefined}>
        {bibDb && nodes.length > 0
          ? cslNodeRenderer.toBibliography(nodes, bibLineStyle, bibDb.name ?? "")
          : "?"}
        {isSelected && this.getMtFuncs().allowEdit() && (
          <BlockActions
            style={{ left: -20, top: -21 }}
            actions={[
              {
                icon: "settings",
                title: "Manage bibliography",
                // Wrapped, so that no argument of the press can end up as onClosed.
                onPress: () => this.showDialog(),
              },
            ]}
          />
        )}
        {opened && this.renderDialog(opened)}
      </div>
    );
  }

  private renderDialog({ bibDb, bibLineStyle }: BibliographyBlock): ReactNode {
    const editor = this.getMtFuncs();
    const root = editor.getMathTypeHtmlElement();
    return (
      <BibManagerDialog
        bibDb={bibDocumentHelper.fillDefaultDb(bibDb)}
        allDbs={root ? bibDocumentHelper.findAllBibliography(root, false) : []}
        lineStyle={bibLineStyle}
        recentCslStyles={editor.getPageSettings().cites?.recentCslStyles ?? []}
        onRecentCslStyleAdded={editor.addRecentCslStyle}
        isNameTaken={this.isNameTaken}
        onOk={this.save}
        onClose={this.closeDialog}
        onCancel={this.cancelDialog}
      />
    );
  }

  /**
   * Compares views, not names, so this list's own name is free to it. If two lists are both called
   * "main", each finds the other and the name counts as taken.
   */
  private readonly isNameTaken = (name: string): boolean => {
    const root = this.getMtFuncs().getMathTypeHtmlElement();
    return Boolean(
      root && bibDocumentHelper.findBibInstances(root, name).some((view) => view !== this),
    );
  };

  private readonly save = (
    bibDb: BibDb,
    bibLineStyle: BibLineStyle,
    editor: DocumentHolder = this.getMtFuncs(),
  ): Promise<void> => {
    const { data } = this.props;
    // With no dialog open the present data is also the base, so every edited difference wins.
    const { opened = data } = this.state;
    // The merger tells untouched items by object identity. Filling in defaults keeps the item
    // objects, and the default style is one shared object, so neither looks like a change.
    const before = bibDocumentHelper.fillDefaultDb(opened.bibDb);
    const now = bibDocumentHelper.fillDefaultDb(data.bibDb);
    return bibUpdateProcessor.process(editor, data, {
      ...data,
      bibDb: bibMerger.mergeDb(before, bibDb, now),
      bibLineStyle: bibMerger.mergeFields(
        opened.bibLineStyle ?? {},
        bibLineStyle,
        data.bibLineStyle ?? {},
      ),
    });
  };
}

/**
 * An outline takes no room, so selecting the list does not shift the text.
 */
const selectedStyle: CSSProperties = { outline: "1px dotted gray" };
