import type { CSSProperties, ReactNode } from "react";
import { BlockActions } from "../doc-composites/BlockActions.tsx";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { settingsOnMount } from "../symbols/settingsOnMount.ts";
import { BibManagerDialog } from "./BibManagerDialog.tsx";
import { bibDocumentHelper } from "./bibDocumentHelper.ts";
import { bibUpdateProcessor } from "./bibUpdateProcessor.ts";
import "./citations.css";
import { cslNodeRenderer } from "./cslNodeRenderer.tsx";
import type { BibDb, BibLineStyle, BibliographyBlock } from "./types.ts";

interface BibBibliographyState {
  readonly showSettingsDialog: boolean;
}

/** The list of works at the end of a document, and the database that it is made from. */
export class BibBibliography extends CompositeBlockView<BibliographyBlock, BibBibliographyState> {
  protected override readonly containerClassName = "bib-bibliography";
  override state: BibBibliographyState = { showSettingsDialog: false };

  override isInlineMode = (): boolean => false;

  override componentDidMount(): void {
    super.componentDidMount();
    if (settingsOnMount.take(this.props.data.id)) this.showDialog();
  }

  showDialog = (): void => this.setState({ showSettingsDialog: true });
  private readonly closeDialog = (): void => this.setState({ showSettingsDialog: false });

  protected override renderComponent(): ReactNode {
    const { bibDb, bibLineStyle, cslInfo } = this.props.data;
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
            actions={[{ icon: "settings", title: "Manage bibliography", onPress: this.showDialog }]}
          />
        )}
        {this.state.showSettingsDialog && this.renderDialog()}
      </div>
    );
  }

  private renderDialog(): ReactNode {
    const editor = this.getMtFuncs();
    const { bibDb, bibLineStyle } = this.props.data;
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
      />
    );
  }

  private readonly isNameTaken = (name: string): boolean => {
    const root = this.getMtFuncs().getMathTypeHtmlElement();
    return Boolean(
      root && bibDocumentHelper.findBibInstances(root, name).some((view) => view !== this),
    );
  };

  private readonly save = (bibDb: BibDb, bibLineStyle: BibLineStyle): Promise<void> => {
    const { data } = this.props;
    return bibUpdateProcessor.process(this.getMtFuncs(), data, { ...data, bibDb, bibLineStyle });
  };
}

const selectedStyle: CSSProperties = { outline: "1px dotted gray" };
