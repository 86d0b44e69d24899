/*
 * Draws the tabs above the symbol lists and works out which tab is next to the selected one. The
 * selection belongs to the caller, who hears of a click through onSelect.
 */
import type { ReactElement } from "react";
import { classNames } from "../ui/dom/classNames.ts";
import type { TabItem } from "./types.ts";

interface SymbolTabStripProps {
  readonly items: readonly TabItem[];
  readonly selectedKey: string | undefined;
  readonly onSelect: (key: string) => void;
}

/** Goes round: behind the last comes the first. */
export function findNextTab(
  items: readonly TabItem[],
  selectedKey: string | undefined,
  step: 1 | -1,
): TabItem | undefined {
  const index = items.findIndex(({ key }) => key === selectedKey);
  // Of three tabs, a step back from 0 gives -1, which at() takes as the last. An unknown key has
  // index -1: a step on gives 0, but a step back would give -2, hence the case of its own.
  return items.at(index < 0 && step < 0 ? -1 : (index + step) % items.length);
}

export function SymbolTabStrip({
  items,
  selectedKey,
  onSelect,
}: SymbolTabStripProps): ReactElement {
  return (
    <div className="symbol-tabs" role="tablist" aria-label="Lists of symbols">
      {items.map(({ key, value }) => (
        <button
          key={key}
          type="button"
          role="tab"
          aria-selected={key === selectedKey}
          tabIndex={-1}
          className={classNames("role-tab-item", key === selectedKey && "selected")}
          onClick={() => onSelect(key)}
        >
          {value}
        </button>
      ))}
    </div>
  );
}
