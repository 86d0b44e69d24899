/*
 * Lets the user tick the items of one bibliography database for a citation, with a preview of the
 * result. Ticks live in the display items in state, and a change of them also builds new render
 * data for the preview. The owner reads the result by calling extractBibCiteCslInfo, which returns
 * the original nodes of the citation while the selection is untouched and renders new ones
 * otherwise. When the owner passes other databases, the items are rebuilt and the ticks carried
 * over by id.
 */
import { Component, createRef, type ReactNode } from "react";
import type { BibDb, CslInfo } from "../../model/records/citationRecords.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { type BibDisplayItem, BibItemList, toDisplayItem } from "./BibItemList.tsx";
import type { CitationRenderData } from "./BibPreview.tsx";
import { BibRenderer } from "./BibRenderer.ts";
import { CslStyleManagerPanel } from "./CslStyleManagerPanel.tsx";
import "./manager.css";

export interface BibCitesSelectProps {
  /** The named databases of the document. */
  readonly bibDbs: readonly BibDb[];
  /** Shown first. */
  readonly bibDb: BibDb;
  /** A database as it is now: others may change it while the dialog is open. */
  readonly findBibDb: (name: string) => BibDb | undefined;
  /** What the citation holds. */
  readonly initInfo: CslInfo;
  readonly onOpenBibManager: () => void;
}

interface BibCitesSelectState {
  readonly bibDb: BibDb;
  readonly items: readonly BibDisplayItem[];
  readonly renderData: CitationRenderData;
  readonly filter: string;
}

/** What one finds without a filter. */
const mostAtOnce = 10;

/** Chooses the items that a citation cites. */
export class BibCitesSelect extends Component<BibCitesSelectProps, BibCitesSelectState> {
  /**
   * Doubles as the mark of an untouched selection: extractBibCiteCslInfo compares renderData with
   * this very object. It has to stand before state, whose initializer reads it.
   */
  private readonly initData: CitationRenderData = {
    type: "citation",
    initNodes: this.props.initInfo.nodes ?? [],
    selectedIds: this.props.initInfo.bibIds ?? [],
  };
  private readonly filterField = createRef<HTMLInputElement>();
  override state: BibCitesSelectState = {
    bibDb: this.props.bibDb,
    items: this.getItemsOf(this.props.bibDb),
    renderData: this.initData,
    filter: "",
  };

  /** The manager has been open above: what was ticked stays so. */
  override componentDidUpdate({ bibDbs: before }: BibCitesSelectProps): void {
    // Compared by identity, so the owner should pass the same array as long as nothing changed.
    // The setState below leaves the props alone, which ends the cycle of updates here.
    const { bibDbs } = this.props;
    if (bibDbs === before) return;
    const bibDb = bibDbs.find(({ name }) => name === this.state.bibDb.name) ?? this.props.bibDb;
    // Ticks come from the state and not from initInfo, or those made since opening would be
    // undone. An id that is gone from the database drops out.
    this.setState({ bibDb, items: this.getItemsOf(bibDb, getCheckedIds(this.state.items)) });
    this.filterField.current?.focus();
  }

  private getItemsOf(
    { items }: BibDb,
    checkedIds = this.props.initInfo.bibIds ?? [],
  ): readonly BibDisplayItem[] {
    return items.map((item) => toDisplayItem(item, checkedIds.includes(item.id)));
  }

  /** Renders by itself: the preview may still be waiting for further changes. */
  async extractBibCiteCslInfo(): Promise<CslInfo> {
    const { bibDb, items, renderData } = this.state;
    // In the order of the database, not of ticking: with a, b and c listed, ticking c and then a
    // gives a, c.
    const bibIds = getCheckedIds(items);
    const info = { bibIds, bibDbName: bibDb.name };
    if (renderData === this.initData) return { ...info, nodes: this.props.initInfo.nodes ?? [] };
    const renderer = new BibRenderer(this.props.findBibDb(bibDb.name) ?? bibDb);
    await renderer.load();
    return { ...info, nodes: renderer.toCite(bibIds) };
  }

  private readonly changeItems = (items: readonly BibDisplayItem[]): void =>
    this.setState({ items, renderData: this.getRenderData(items) });

  /**
   * Ticks made in the previous database are dropped; those of the original citation come back
   * where their ids occur in the chosen one. The filter is cleared because a database of ten items
   * or fewer has no filter field, and a leftover text would hide items with no way to change it.
   */
  private readonly changeDb = (dbName: string): void => {
    const bibDb = this.props.bibDbs.find(({ name }) => name === dbName);
    if (!bibDb) return;
    const items = this.getItemsOf(bibDb);
    this.setState({ bibDb, items, renderData: this.getRenderData(items), filter: "" });
  };

  /**
   * Makes a new object even for the ids it began with, so ticking an item and unticking it again
   * still counts as a change and is rendered.
   */
  private getRenderData(items: readonly BibDisplayItem[]): CitationRenderData {
    return { ...this.initData, selectedIds: getCheckedIds(items) };
  }

  override render(): ReactNode {
    const { bibDbs, onOpenBibManager } = this.props;
    const { bibDb, filter, items, renderData } = this.state;
    return (
      <div className="bib-panel bib-cites">
        {bibDbs.length > 1 && (
          <div className="bib-row">
            <span>Select Bibiliography:</span>
            <SelectBox
              ariaLabel="Bibliography"
              data={bibDbs.map(({ name }) => ({ key: name, value: name }))}
              value={bibDb.name}
              onChange={this.changeDb}
            />
          </div>
        )}
        <CslStyleManagerPanel
          key={bibDb.name}
          bibDbName={bibDb.name}
          bibDbItems={bibDb.items}
          cslStyle={bibDb.cslStyle}
          cslLocale={bibDb.cslLocale}
          renderData={renderData}
          previewHeight={50}
          delayTime={10}
        />
        <div className="bib-row">
          <span className="bib-count">
            Choose Items for Citation: {getCheckedIds(items).length} selected
          </span>
          <Button onClick={onOpenBibManager}>Manage Bibliography</Button>
        </div>
        {items.length > mostAtOnce && (
          <TextInput
            inputRef={this.filterField}
            autoFocus
            aria-label="Filter"
            placeholder="Filter"
            value={filter}
            onChange={(event) => this.setState({ filter: event.target.value })}
          />
        )}
        <BibItemList items={items} filter={filter} onItemsChange={this.changeItems} />
      </div>
    );
  }
}

const getCheckedIds = (items: readonly BibDisplayItem[]): readonly string[] =>
  items.flatMap(({ checked, item }) => (checked ? [item.id] : []));
