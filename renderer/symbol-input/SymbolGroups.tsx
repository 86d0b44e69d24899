/*
 * Shows grouped symbols in a grid nine to a line, with optional tabs and a description of the
 * selected symbol. The selection lives here and is handed to the grid, which reports moves and
 * commits back. Commits go on to onItemCommit, never as expanded. The Tab key is caught before the
 * grid can see it and changes the tab instead of the focus.
 */
import { Component, type KeyboardEvent, type ReactNode } from "react";
import { mathFontTables } from "../model/fonts/mathFontTables.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import {
  type GroupedItem,
  GroupedItemGrid,
  type ItemGroup,
} from "../ui/controls/GroupedItemGrid.tsx";
import "./elements.ts";
import { SymbolDescriptionLine } from "./SymbolDescriptionLine.tsx";
import type { SymbolListProps } from "./SymbolList.tsx";
import { findNextTab, SymbolTabStrip } from "./SymbolTabStrip.tsx";
import "./symbolList.css";

interface SymbolGroupsProps
  extends Pick<
    SymbolListProps,
    "baseMathModeFontFamily" | "onItemCommit" | "onTabSelect" | "tabItems" | "tabSelectedKey"
  > {
  /**
   * The first item of the first group is selected at the start.
   */
  readonly groups: readonly ItemGroup<SymbolInfo>[];
}

interface SymbolGroupsState {
  readonly selected: GroupedItem<SymbolInfo> | undefined;
}

/** All signs of a notation at a glance, by what they are about. */
export class SymbolGroups extends Component<SymbolGroupsProps, SymbolGroupsState> {
  override state: SymbolGroupsState = { selected: findFirst(this.props.groups) };

  /**
   * Bound to the capture phase, so it runs before any key handler inside the grid. Other keys pass
   * through untouched.
   */
  private handleTabKey = (event: KeyboardEvent): void => {
    if (event.key !== "Tab") return;
    // Done before looking for a tab, so Tab doesn't move the focus out even when there is no other
    // tab to go to.
    event.preventDefault();
    event.stopPropagation();
    const { onTabSelect, tabItems = [], tabSelectedKey } = this.props;
    const next = findNextTab(tabItems, tabSelectedKey, event.shiftKey ? -1 : 1);
    if (next) onTabSelect?.(next.key);
  };

  override render(): ReactNode {
    const { baseMathModeFontFamily, groups, onItemCommit, onTabSelect } = this.props;
    const { tabItems, tabSelectedKey } = this.props;
    const { selected } = this.state;
    // Each symbol names its own alphabet, with \mathnormal where it names none, so one grid can
    // mix several fonts.
    const getFont = (alphabet: string) =>
      mathFontTables.mathFontFamilyFromKey(alphabet, baseMathModeFontFamily);
    return (
      <div className="symbol-list" onKeyDownCapture={this.handleTabKey}>
        <ac-main>
          <div className="auto-complete-content symbol-groups">
            <GroupedItemGrid
              ariaLabel="Symbols"
              groups={groups}
              numberOfItemsPerLine={9}
              selected={selected}
              onSelect={(next) => this.setState({ selected: next })}
              onCommit={({ item }) => onItemCommit(item, false)}
              renderGroupName={({ name }) => <b>{name}</b>}
              renderItem={({ description, mathxxType, names, symbol }) => (
                <span
                  title={`${names[0]}, ${description}`}
                  className="role-symbol-item"
                  style={{ fontFamily: getFont(mathxxType ?? "\\mathnormal") }}
                >
                  {symbol}
                </span>
              )}
            />
          </div>
          {tabItems && onTabSelect && (
            <SymbolTabStrip items={tabItems} selectedKey={tabSelectedKey} onSelect={onTabSelect} />
          )}
        </ac-main>
        {selected && <SymbolDescriptionLine item={selected.item} showLatex />}
      </div>
    );
  }
}

/**
 * Looks at the first group only. Without groups, or with an empty first one, the result is
 * undefined: nothing is selected and the description line is left out.
 */
function findFirst(groups: readonly ItemGroup<SymbolInfo>[]): GroupedItem<SymbolInfo> | undefined {
  const [group] = groups;
  // The check by `?.` covers a missing group; an index past the end gives undefined by itself.
  const item = group?.items[0];
  return item && { group, item };
}
