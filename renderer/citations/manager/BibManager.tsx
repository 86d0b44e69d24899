/*
 * Lets the user edit a bibliography: its name, style, line settings and items. A working copy
 * lives in state, and the panel, the list and the dialogs send their changes back to it through
 * the handlers here. The owner can call hasChanges and extractItems to learn the result. At most
 * one dialog is open at a time, described by the dialog field of the state, and closing it clears
 * that field.
 */
import { Component, type ReactNode } from "react";
import type {
  BibDb,
  BibItem,
  BibLineStyle,
  CslStyleRef,
} from "../../model/records/citationRecords.ts";
import { citedSources } from "../../model/records/citedSources.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { BibExportDialog } from "./BibExportDialog.tsx";
import { BibItemEditDialog } from "./BibItemEditDialog.tsx";
import { type BibDisplayItem, BibItemList, toDisplayItem } from "./BibItemList.tsx";
import type { BibRenderData } from "./BibPreview.tsx";
import { type CslStyleChange, CslStyleManagerPanel } from "./CslStyleManagerPanel.tsx";
import { isFetchedById } from "./isFetchedById.ts";
import "./manager.css";
import { moveChecked } from "./moveChecked.ts";

export interface BibManagerProps {
  readonly bibDb: BibDb;
  /** Of every bibliography in the document, this one included. */
  readonly allDbs: readonly BibDb[];
  readonly lineStyle: BibLineStyle | undefined;
  readonly recentCslStyles: readonly CslStyleRef[];
  readonly onRecentCslStyleAdded: (style: CslStyleRef) => void;
}

interface BibManagerState {
  readonly dbName: string;
  readonly cslStyle: CslStyleRef;
  readonly cslLocale: string;
  readonly lineStyle: BibLineStyle;
  readonly items: readonly BibDisplayItem[];
  readonly dialog: OpenDialog | undefined;
}

type OpenDialog =
  | { readonly type: "add" }
  | { readonly type: "edit"; readonly item: BibItem }
  | { readonly type: "export"; readonly items: readonly BibItem[] };

/**
 * One constant object, because BibPreview compares renderData by identity: one made in render
 * would start a new preview with each drawing.
 */
const renderData: BibRenderData = { type: "preview-all" };

/** Edits a copy of a bibliography database. The document changes when the dialog around it is confirmed. */
export class BibManager extends Component<BibManagerProps, BibManagerState> {
  /**
   * An unnamed database gets the default name when there is no other. With two or more the name
   * stays empty, and the name field, which is drawn in that case, lets the user enter one.
   */
  override state: BibManagerState = {
    dbName:
      this.props.bibDb.name || (this.props.allDbs.length <= 1 ? citedSources.defaultListName : ""),
    cslStyle: this.props.bibDb.cslStyle,
    cslLocale: this.props.bibDb.cslLocale,
    lineStyle: this.props.lineStyle ?? {},
    items: this.props.bibDb.items.map((item) => toDisplayItem(item, false)),
    dialog: undefined,
  };

  extractItems(): { readonly bibDb: BibDb; readonly lineStyle: BibLineStyle } {
    const { cslLocale, cslStyle, dbName, lineStyle } = this.state;
    const { bibDb } = this.props;
    // That of a style chosen here is loaded when it is taken.
    const cslXml = cslStyle === bibDb.cslStyle ? bibDb.cslXml : undefined;
    // The XML goes along while the style is the very object from the props. A style chosen since
    // then gets undefined, so that the XML of the old one is not paired with its key.
    return {
      bibDb: { name: dbName, items: this.getItems(), cslLocale, cslStyle, cslXml },
      lineStyle,
    };
  }

  /**
   * Compares the serialized result with the one from the start, so an edit that was taken back
   * counts as none, while a different order of items does count. Ticks and an open dialog are not
   * part of it.
   */
  hasChanges = (): boolean => JSON.stringify(this.extractItems()) !== this.given;

  private readonly getItems = (): readonly BibItem[] => this.state.items.map(({ item }) => item);
  /**
   * Has to follow state and getItems: extractItems uses both, and class fields are set from top to
   * bottom.
   */
  private readonly given = JSON.stringify(this.extractItems());
  private readonly changeItems = (items: readonly BibDisplayItem[]): void =>
    this.setState({ items });
  private readonly changeStyle = (change: CslStyleChange): void =>
    this.setState((state) => ({ ...state, ...change }));
  private readonly open = (dialog: OpenDialog): void => this.setState({ dialog });
  private readonly closeDialog = (): void => this.setState({ dialog: undefined });

  /**
   * New items go to the end, unticked. With hasMore the dialog stays open for the rest of its
   * text, while the items found so far are already in the list.
   */
  private readonly addItems = (added: readonly BibItem[], hasMore: boolean): void =>
    this.setState(({ dialog, items }) => ({
      items: [...items, ...added.map((item) => toDisplayItem(item, false))],
      dialog: hasMore ? dialog : undefined,
    }));

  /**
   * Finds the old entry by id, so the edited item must have kept its id; with another id, or no
   * item at all, the list stays as it was and the dialog still closes. The tick is carried over.
   */
  private readonly replaceItem = ([edited]: readonly BibItem[]): void =>
    this.setState(({ items }) => ({
      items: items.map((old) =>
        edited && old.item.id === edited.id ? toDisplayItem(edited, old.checked) : old,
      ),
      dialog: undefined,
    }));

  override render(): ReactNode {
    const { allDbs, onRecentCslStyleAdded, recentCslStyles } = this.props;
    const { cslLocale, cslStyle, dbName, items, lineStyle } = this.state;
    return (
      <div className="bib-panel bib-manager">
        {allDbs.length > 1 && (
          <div className="bib-row">
            <span>Name:</span>
            <TextInput
              aria-label="Name"
              spellCheck={false}
              value={dbName}
              onChange={(event) => this.setState({ dbName: event.target.value })}
            />
          </div>
        )}
        <CslStyleManagerPanel
          bibDbName={dbName}
          bibDbItems={this.getItems()}
          cslStyle={cslStyle}
          cslLocale={cslLocale}
          lineStyle={lineStyle}
          renderData={renderData}
          previewHeight={130}
          editing={{ recentCslStyles, onRecentCslStyleAdded, onChange: this.changeStyle }}
        />
        {this.renderCommands()}
        <BibItemList items={items} height={260} onItemsChange={this.changeItems} />
        {this.renderDialog()}
      </div>
    );
  }

  private renderCommands(): ReactNode {
    const { items } = this.state;
    const checked = items.filter((item) => item.checked);
    const [first] = checked;
    // Set when exactly one item is ticked, as the editor takes a single one. The button also needs
    // that item to have meta; without a single item it reads View and is disabled.
    const only = checked.length === 1 ? first?.item : undefined;
    const hasNone = checked.length === 0;
    // Exporting falls back on the whole list: of five items with two ticked it takes two, with
    // none ticked all five.
    const exported = (hasNone ? items : checked).map(({ item }) => item);
    return (
      <div className="bib-row bib-commands">
        <CheckBox
          ariaLabel="Select all"
          checked={!hasNone}
          onValueChanged={(all) =>
            this.changeItems(items.map((item) => ({ ...item, checked: all })))
          }
        />
        <span className="bib-count">{checked.length} selected</span>
        <Button
          disabled={items.length === 0}
          onClick={() => this.open({ type: "export", items: exported })}
        >
          Export
        </Button>
        <Button disabled={hasNone} onClick={() => this.changeItems(moveChecked(items, "up"))}>
          Move Up
        </Button>
        <Button disabled={hasNone} onClick={() => this.changeItems(moveChecked(items, "down"))}>
          Move Down
        </Button>
        <Button
          disabled={hasNone}
          onClick={() => this.changeItems(items.filter((item) => !item.checked))}
        >
          Delete
        </Button>
        <Button
          disabled={!only?.meta}
          onClick={() => only && this.open({ type: "edit", item: only })}
        >
          {only && !isFetchedById(only) ? "Edit" : "View"}
        </Button>
        <Button onClick={() => this.open({ type: "add" })}>Add</Button>
      </div>
    );
  }

  private renderDialog(): ReactNode {
    const { dialog } = this.state;
    if (!dialog) return null;
    if (dialog.type === "export") {
      return <BibExportDialog dbItems={dialog.items} onClose={this.closeDialog} />;
    }
    // Decides the mode of the dialog: an item means editing and replaceItem, none means adding and
    // addItems. The existing items are collected with each drawing, so a second save after a
    // partial one sees those added before.
    const item = dialog.type === "edit" ? dialog.item : undefined;
    return (
      <BibItemEditDialog
        item={item}
        existingItems={this.getItems()}
        onOk={item ? this.replaceItem : this.addItems}
        onClose={this.closeDialog}
      />
    );
  }
}
