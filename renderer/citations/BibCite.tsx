import type { ReactNode } from "react";
import { BlockActions } from "../doc-composites/BlockActions.tsx";
import { scrollToPart } from "../doc-composites/references/scrollToPart.ts";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import type { ZoomRect } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { bibDocumentHelper } from "./bibDocumentHelper.ts";
import { CitationSettingsDialog } from "./CitationSettingsDialog.tsx";
import "./citations.css";
import { blockContents } from "../model/records/blockContents.ts";
import type { BibDb, CiteBlock, CslInfo } from "../model/records/citationRecords.ts";
import { citedSources } from "../model/records/citedSources.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { cslNodeRenderer } from "./cslNodeRenderer.tsx";
import { importedCitations } from "./importedCitations.ts";

interface BibCiteState {
  readonly showDialog: ShownDatabases | undefined;
}

interface ShownDatabases {
  /** Shown first; none when the document has no bibliography. */
  readonly bibDb: BibDb | undefined;
  readonly bibDbs: readonly BibDb[];
}

/** A citation in the text, as it was rendered last. */
export class BibCite extends CompositeBlockView<CiteBlock, BibCiteState> {
  protected override readonly containerClassName = "bib-cite";
  override state: BibCiteState = { showDialog: undefined };

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.opensWithSettings()) this.openSettings();
  }

  /** Undo may bring it back as it was typed. */
  protected override afterViewRenderWhenDataChanged(): void {
    const { bibIds = [], nodes } = this.props.data.cslInfo ?? {};
    if (!nodes && bibIds.length > 0) void this.renderTyped();
  }

  private async renderTyped(): Promise<void> {
    const editor = this.getMtFuncs();
    // In a document that opens, its list may come below.
    await editor.getBatchUpdater().waitFree();
    const page = editor.getDocumentEditor();
    const root = page.getMathTypeHtmlElement();
    const cslInfo = root && (await importedCitations.renderTyped(root, this.props.data));
    const { data, onDataChanged } = this.props;
    if (!cslInfo || !this.compositeBlock) return;
    // By now its user may be typing in the suggestion box.
    const info = { undo: "none", focusAcquired: true, preventScroll: true } as const;
    const rendered: CiteBlock = { ...data, cslInfo };
    if (editor.isReadOnly()) {
      // The foot of the page only shows the notes that the document holds.
      const model = blockContents.mapBlocks(page.getModel(), (block) =>
        block.id === data.id ? rendered : block,
      );
      page.change({ ...info, model });
    } else {
      // At once: the next citation builds on the document that was drawn last.
      batchedUpdates.in(() => onDataChanged(rendered, info));
    }
  }

  /** It wraps like text, so selection and outline follow its lines. */
  getWraplineRects(): ZoomRect[] {
    return this.compositeBlock
      ? zoomRectGeometry.getBCRects(this.compositeBlock, this.getDzContainer())
      : [];
  }

  private getDbName = (): string => citedSources.getListName(this.props.data.cslInfo);

  protected override renderComponent(): ReactNode {
    const { bibIds, nodes = [] } = this.props.data.cslInfo ?? {};
    const isSelected = this.isSelected();
    const { showDialog } = this.state;
    return (
      <>
        {nodes.length > 0 ? (
          <div
            className="csl-context csl-cite no-print-outline"
            style={{ outline: isSelected ? "1px dotted gray" : undefined }}
            data-cite-to={bibDocumentHelper.constructLinkId(bibIds?.[0], this.getDbName())}
          >
            {nodes.map((node, index) => cslNodeRenderer.toView(node, index))}
          </div>
        ) : (
          <div>?</div>
        )}
        {isSelected && this.renderActions()}
        {showDialog && this.renderDialog(showDialog)}
      </>
    );
  }

  private renderActions(): ReactNode {
    const settings = {
      icon: "settings",
      title: "Citation settings",
      onPress: () => this.openSettings(this.getDbName()),
    } as const;
    const goToEntry = {
      icon: "arrow-right",
      title: "Go to bibliography",
      onPress: this.goToEntry,
    } as const;
    return (
      <BlockActions
        style={{ left: -15, top: -21 }}
        actions={this.getMtFuncs().allowEdit() ? [settings, goToEntry] : [goToEntry]}
      />
    );
  }

  private readonly goToEntry = (): void => {
    const [itemId] = this.props.data.cslInfo?.bibIds ?? [];
    if (!itemId) return;
    const id = bibDocumentHelper.constructLinkId(itemId, this.getDbName());
    scrollToPart(this.getMtFuncs(), `[data-id="${CSS.escape(id)}"]`);
  };

  private findBibDbs(): readonly BibDb[] {
    const root = this.getMtFuncs().getMathTypeHtmlElement();
    return root ? bibDocumentHelper.findAllBibliography(root, true) : [];
  }

  private readonly findBibDb = (name: string): BibDb | undefined =>
    this.findBibDbs().find((bibDb) => bibDb.name === name);

  /** Without the name of a list they begin with the first. */
  openSettings(dbName?: string): void {
    const bibDbs = this.findBibDbs();
    const bibDb = bibDbs.find(({ name }) => name === dbName) ?? bibDbs[0];
    this.setState({ showDialog: { bibDb, bibDbs } });
  }

  private renderDialog({ bibDb, bibDbs }: ShownDatabases): ReactNode {
    return (
      <CitationSettingsDialog
        bibDb={bibDb}
        bibDbs={bibDbs}
        findBibDb={this.findBibDb}
        info={this.props.data.cslInfo ?? { bibDbName: this.getDbName() }}
        onOpenBibManager={this.openBibManager}
        onOk={this.save}
        onClose={this.cancelSettings}
      />
    );
  }

  private readonly closeSettings = (): void => {
    this.keepInsertion();
    this.setState({ showDialog: undefined });
  };
  private readonly cancelSettings = (): void => {
    this.takeBackInsertion();
    this.closeSettings();
  };

  /** The manager has changed its list meanwhile. */
  protected override removeInsertion(): void {
    this.getMtFuncs().removeNewCitation?.(this.props.data.id);
  }

  /** The settings wait below the manager, and have its list when it closes. */
  private readonly openBibManager = (): void => {
    const shown = this.state.showDialog?.bibDb?.name;
    const root = this.getMtFuncs().getMathTypeHtmlElement();
    if (!root) return;
    // A new citation names no list yet that an import brought
    const list =
      bibDocumentHelper.findBibInstance(root, this.getDbName()) ??
      (shown && bibDocumentHelper.findBibInstance(root, shown));
    if (list) list.showDialog(() => this.openSettings(list.getModel().bibDb?.name));
  };

  private readonly save = (cslInfo: CslInfo): void => {
    this.closeSettings();
    this.props.onDataChanged({ ...this.props.data, cslInfo });
  };
}
