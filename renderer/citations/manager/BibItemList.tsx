/*
 * Draws bibliography items as rows that can be ticked, expanded and filtered. The list holds no
 * ticks itself: a row sends a changed copy of its item up, the list puts it in place of the old
 * one and passes the complete new array to the owner, which hands it back as props. Entries that
 * did not change keep their identity, and rows rely on that to skip drawing. Whether a row is
 * expanded is its own state.
 */
import { Component, type ReactNode } from "react";
import type { BibItem } from "../../model/records/citationRecords.ts";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { bibtexWriter } from "./bibtexWriter.ts";
import { itemTitles } from "./itemTitles.ts";

export interface BibDisplayItem {
  readonly item: BibItem;
  /** What it is known by, and below that all its fields. Costs too much to write with each drawing. */
  readonly display: string;
  readonly checked: boolean;
}

export const toDisplayItem = (item: BibItem, checked: boolean): BibDisplayItem => ({
  item,
  display: `${itemTitles.toLine(item.cslObj)}\n${bibtexWriter.toPlainText(item.cslObj)}`,
  checked,
});

interface BibItemListProps {
  readonly items: readonly BibDisplayItem[];
  readonly height?: number | undefined;
  /** Only items with this text are shown. */
  readonly filter?: string | undefined;
  readonly onItemsChange: (items: readonly BibDisplayItem[]) => void;
}

/** The items of a database, to be ticked. */
export function BibItemList(props: BibItemListProps): ReactNode {
  const { filter = "", height = 300, items, onItemsChange } = props;
  // A blank filter becomes an empty string, which every text contains, so the whole list is shown.
  const wanted = filter.trim().toLowerCase();
  const shown = items.filter(({ display }) => display.toLowerCase().includes(wanted));
  // Works on the full list and not on the filtered one, or ticking under a filter would drop the
  // hidden items. Ids have to be unique, since this replaces whatever has the changed id.
  const change = (changed: BibDisplayItem) =>
    onItemsChange(items.map((other) => (other.item.id === changed.item.id ? changed : other)));
  return (
    <div className="bib-items" style={{ height }}>
      {shown.length === 0 && <div className="bib-note">No Items</div>}
      {shown.map((item) => (
        <BibItemRow key={item.item.id} item={item} onChange={change} />
      ))}
    </div>
  );
}

interface BibItemRowProps {
  readonly item: BibDisplayItem;
  readonly onChange: (item: BibDisplayItem) => void;
}

class BibItemRow extends Component<BibItemRowProps, { readonly isExpanded: boolean }> {
  override state = { isExpanded: false };

  /**
   * Leaves out onChange, which is a new function with each drawing of the list. React updates
   * this.props even when this returns false, so check still calls the newest one; an older one
   * would put back an outdated list.
   */
  override shouldComponentUpdate(
    next: BibItemRowProps,
    nextState: { readonly isExpanded: boolean },
  ): boolean {
    return next.item !== this.props.item || nextState.isExpanded !== this.state.isExpanded;
  }

  private readonly check = (checked: boolean): void =>
    this.props.onChange({ ...this.props.item, checked });

  /** Who selects some of the text wants to copy it. */
  private readonly handleClick = (): void => {
    // A plain click leaves a collapsed selection and toggles the tick; after dragging over text
    // the selection is not collapsed and nothing is toggled. A missing selection object counts as
    // collapsed.
    if (getSelection()?.isCollapsed ?? true) this.check(!this.props.item.checked);
  };

  private readonly toggle = (): void =>
    this.setState(({ isExpanded }) => ({ isExpanded: !isExpanded }));

  override render(): ReactNode {
    const { item } = this.props;
    const { isExpanded } = this.state;
    const [title = "", ...fields] = item.display.split("\n");
    return (
      <div className="bib-item">
        <CheckBox checked={item.checked} ariaLabel={title} onValueChanged={this.check} />
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: the box is there for the keyboard */}
        <div
          className={classNames("bib-item-text", isExpanded && "expanded")}
          onClick={this.handleClick}
        >
          <div className="bib-item-title">{title}</div>
          {fields.join("\n")}
        </div>
        <div className="bib-item-side">
          <span className="bib-item-tag">{getTag(item.item)}</span>
          <button
            type="button"
            className="bib-item-toggle"
            aria-label={isExpanded ? "Show less" : "Show all"}
            aria-expanded={isExpanded}
            onClick={this.toggle}
          >
            <Icon name={isExpanded ? "double-up" : "double-down"} size={13} />
          </button>
        </div>
      </div>
    );
  }
}

/**
 * Bib.TXT input is told apart by its format and not its type; an item without meta gets an empty
 * tag.
 */
const getTag = ({ meta }: BibItem): string | undefined =>
  meta?.dataFormat === "@bibtxt/text" ? "bibtxt" : meta?.type;
