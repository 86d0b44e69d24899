/*
 * Draws groups of items as one list box with a grid per group. The owner holds the highlight:
 * arrow keys, Home and End compute the next item from the rows and report it through `onSelect`,
 * and the new `selected` prop then moves the mark and scrolls to it. Enter, Space and a click go
 * to `onCommit` instead. Items are compared by identity, so an item should stand in one group only
 * and stay the same object between renders.
 */
import {
  Component,
  type CSSProperties,
  createRef,
  type KeyboardEvent,
  type ReactNode,
} from "react";
import { classNames } from "../dom/classNames.ts";
import "./GroupedItemGrid.css";

export interface ItemGroup<Item> {
  readonly name: string;
  readonly items: readonly Item[];
}

export interface GroupedItem<Item> {
  readonly group: ItemGroup<Item>;
  readonly item: Item;
}

interface GroupedItemGridProps<Item> {
  readonly groups: readonly ItemGroup<Item>[];
  /** The highlighted item. */
  readonly selected: GroupedItem<Item> | undefined;
  /** The highlight moves; nothing is chosen yet. */
  readonly onSelect: (selected: GroupedItem<Item>) => void;
  /** An item is chosen: a click, or Enter on the highlighted one. */
  readonly onCommit: (chosen: GroupedItem<Item>) => void;
  readonly renderItem: (item: Item, group: ItemGroup<Item>) => ReactNode;
  readonly renderGroupName?: (group: ItemGroup<Item>) => ReactNode;
  readonly numberOfItemsPerLine: number;
  readonly scrollToSelectedOnOpen?: boolean;
  readonly itemContainerStyle?: CSSProperties;
  readonly ariaLabel?: string;
}

/**
 * Gives each grid its own id prefix, since option ids must be unique on the page.
 */
let lastId = 0;

/** Items in groups, to choose one with the arrow keys or the mouse. It opens with the focus. */
export class GroupedItemGrid<Item> extends Component<GroupedItemGridProps<Item>> {
  private readonly id = `item-grid-${++lastId}`;
  private readonly root = createRef<HTMLDivElement>();
  /**
   * The element of the highlighted item, or null when there is none. The refs set in `renderItem`
   * keep it current.
   */
  private selectedElement: HTMLElement | null = null;

  override componentDidMount(): void {
    // The focus stays on the root, and `aria-activedescendant` names the highlighted option.
    // Without `preventScroll` the page could jump on opening.
    this.root.current?.focus({ preventScroll: true });
    if (this.props.scrollToSelectedOnOpen) this.showSelected();
  }

  override componentDidUpdate({ selected }: GroupedItemGridProps<Item>): void {
    // Compares the items and not the pairs around them, because `getRows` builds new pairs for
    // each key.
    if (this.props.selected?.item !== selected?.item) this.showSelected();
  }

  /**
   * "nearest" scrolls no further than needed, and not at all when the item is in full view.
   */
  private showSelected = (): void => this.selectedElement?.scrollIntoView({ block: "nearest" });

  private readonly handleKey = (event: KeyboardEvent): void => {
    const { onCommit, onSelect, selected } = this.props;
    const rows = this.getRows();
    if (event.key === "Enter" || event.key === " ") {
      // With nothing highlighted, Enter commits nothing, but the key is still kept from the
      // surroundings.
      if (selected) onCommit(selected);
    } else {
      const next = findNext(rows, selected?.item, event.key);
      // An unknown key, or a step past either end, goes on to the elements around the grid.
      if (!next) return;
      onSelect(next);
    }
    event.preventDefault();
    event.stopPropagation();
  };

  /** As they are seen: a group begins a line of its own. */
  private getRows(): GroupedItem<Item>[][] {
    // With 4 per line, a group of 6 gives a row of 4 and a row of 2, and the next group starts a
    // new row. An empty group gives no row, so the arrow keys pass over it.
    const { groups, numberOfItemsPerLine: perLine } = this.props;
    return groups.flatMap((group) =>
      Array.from({ length: Math.ceil(group.items.length / perLine) }, (_, row) =>
        group.items.slice(row * perLine, (row + 1) * perLine).map((item) => ({ group, item })),
      ),
    );
  }

  override render(): ReactNode {
    const { ariaLabel, groups, renderGroupName } = this.props;
    return (
      <div
        ref={this.root}
        className="grouped-item-grid"
        role="listbox"
        aria-label={ariaLabel}
        aria-activedescendant={this.findSelectedId()}
        tabIndex={0}
        onKeyDown={this.handleKey}
      >
        {groups.map((group) => (
          <div key={group.name} className="item-group">
            {renderGroupName?.(group)}
            <div
              className="item-group-items"
              style={{ gridTemplateColumns: `repeat(${this.props.numberOfItemsPerLine}, auto)` }}
            >
              {group.items.map((item, index) => this.renderItem(group, item, index))}
            </div>
          </div>
        ))}
      </div>
    );
  }

  private findSelectedId(): string | undefined {
    const { groups, selected } = this.props;
    // A highlight that is no longer in any group yields no id, so the attribute is left out.
    const group = selected && groups.find(({ items }) => items.includes(selected.item));
    return group && this.getElementId(group, group.items.indexOf(selected.item));
  }

  /**
   * Built from positions, so the root's reference and the option's own id agree within one render.
   */
  private getElementId = (group: ItemGroup<Item>, index: number): string =>
    `${this.id}-${this.props.groups.indexOf(group)}-${index}`;

  private renderItem(group: ItemGroup<Item>, item: Item, index: number): ReactNode {
    const { itemContainerStyle, onCommit, renderItem } = this.props;
    const isSelected = this.props.selected?.item === item;
    return (
      // biome-ignore lint/a11y/useKeyWithClickEvents: the grid itself hears the keys
      <div
        key={index}
        ref={(element) => {
          // This function is new at each render, so React first calls the old one with null and
          // then this one with the element. The former highlight clears the field before the new
          // one fills it, and both happen before `componentDidUpdate` scrolls.
          if (isSelected) this.selectedElement = element;
        }}
        id={this.getElementId(group, index)}
        role="option"
        tabIndex={-1}
        aria-selected={isSelected}
        className={classNames("item-container", isSelected && "selected")}
        style={itemContainerStyle}
        onClick={() => onCommit({ group, item })}
      >
        {renderItem(item, group)}
      </div>
    );
  }
}

/**
 * Left and right run through all items in order and cross from one group into the next; up and
 * down go by rows.
 */
function findNext<Item>(
  rows: readonly GroupedItem<Item>[][],
  current: Item | undefined,
  key: string,
): GroupedItem<Item> | undefined {
  const items = rows.flat();
  // Without a highlight both `index` and `row` are -1 and the column is 0, so right and down lead
  // to the first item, while left and up find nothing.
  const index = items.findIndex(({ item }) => item === current);
  const row = rows.findIndex((entries) => entries.some(({ item }) => item === current));
  const column = rows[row]?.findIndex(({ item }) => item === current) ?? 0;
  // A shorter row gives its last item: from the fourth column into a row of 2 comes its second
  // item. The old column isn't remembered, so the next step starts from the second.
  const inRow = (target: number) => rows[target]?.[column] ?? rows[target]?.at(-1);
  switch (key) {
    case "ArrowLeft":
      return items[index - 1];
    case "ArrowRight":
      return items[index + 1];
    case "ArrowUp":
      return inRow(row - 1);
    case "ArrowDown":
      return inRow(row + 1);
    case "Home":
      return items[0];
    case "End":
      return items.at(-1);
    default:
      return undefined;
  }
}
