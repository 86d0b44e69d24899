/*
 * Draws one row of a symbol list that react-window lays out. The row looks up its entry in the
 * shared data by index and keeps no state: what is selected or expanded comes in as props, and the
 * mouse is reported back with the row's index.
 */
import type { MouseEvent, ReactElement, ReactNode } from "react";
import type { RowComponentProps } from "react-window";
import { mathFontTables } from "../model/fonts/mathFontTables.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { Icon } from "../ui/icons/icons.tsx";
import { everydayWords } from "./everydayWords.ts";

export interface SymbolRowProps {
  /**
   * Begins the DOM id of each row, as in "list-4" for index 4, so two lists on a page need
   * different ones.
   */
  readonly listId: string;
  readonly data: readonly SymbolInfo[];
  readonly selectedIndex: number;
  /** Shift is held: the selected row shows what it inserts then. */
  readonly isExpanded: boolean;
  readonly baseMathModeFontFamily: string;
  /**
   * Comes with each movement of the mouse within the row, not just once on entering it.
   */
  readonly onHover: (index: number, event: MouseEvent) => void;
  /**
   * Comes when a button goes down, before the browser moves the focus.
   */
  readonly onPress: (index: number, event: MouseEvent) => void;
}

/** A row of a symbol list: kind, name, typed shortcut and picture. */
export function SymbolListItem(props: RowComponentProps<SymbolRowProps>): ReactElement | null {
  const { data, index, style, onHover, onPress } = props;
  const info = data[index];
  // An index beyond the end of the data draws nothing.
  if (!info) return null;
  const isSelected = index === props.selectedIndex;
  return (
    <div
      id={`${props.listId}-${index}`}
      className={classNames("symbol-container", isSelected && "selected")}
      style={style}
      role="option"
      aria-selected={isSelected}
      aria-description={everydayWords[info.names[0] ?? ""]?.join(", ")}
      tabIndex={-1}
      onMouseMove={(event) => onHover(index, event)}
      onMouseDown={(event) => onPress(index, event)}
    >
      <span className="symbol-type">{renderType(info.type)}</span>
      <span className="symbol-name">{info.displayName ?? info.names.join(",")}</span>
      <span className="symbol-shortcut">
        {info.hasExpanded && <kbd>⇧</kbd>}
        {info.shortcut && `( ${info.shortcut.char} )`}
      </span>
      <span className="symbol-icon">
        {renderIcon(info, isSelected && props.isExpanded, props.baseMathModeFontFamily)}
      </span>
    </div>
  );
}

function renderType(type: SymbolInfo["type"]): ReactNode {
  switch (type) {
    case "single":
    case "composite":
      return <i className="symbol-type-dot" />;
    case "action":
      return <i className="symbol-type-ring" />;
    case "settings":
      return <Icon name="settings" />;
    // Other kinds, such as "mathxx", leave the column empty.
    default:
      return null;
  }
}

function renderIcon(info: SymbolInfo, isExpanded: boolean, fontFamily: string): ReactNode {
  // Tested first, so a renderSymbol on such an entry isn't called.
  if (info.type === "mathxx") {
    const family = mathFontTables.mathFontFamilyFromKey(info.mathxxType ?? "", fontFamily);
    return <span style={{ fontFamily: family }}>{info.symbol}</span>;
  }
  // Shift changes the picture only here; plain symbols look the same with it.
  if (info.renderSymbol) return info.renderSymbol(isExpanded);
  const { symbol = "" } = info;
  // Several words tell what the entry does.
  return <span className={symbol.includes(" ") ? "symbol-label" : undefined}>{symbol}</span>;
}
