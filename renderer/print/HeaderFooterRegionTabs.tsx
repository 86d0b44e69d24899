/*
 * Draws a vertical row of buttons, one for each page range, and reports clicks to its owner
 * through callbacks, keeping no state itself. The position in `regions` decides the key a tab
 * reports, so the owner has to pass the main region first and the further ones in their stored
 * order. The selected tab also carries the settings button, which therefore concerns the region
 * chosen last.
 */
import type { HeaderFooterRegion } from "../model/records/types.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { Icon } from "../ui/icons/icons.tsx";
import "./headerFooter.css";
import type { RegionKey } from "./PrintContext.ts";

interface HeaderFooterRegionTabsProps {
  /** The main one first. */
  readonly regions: readonly HeaderFooterRegion[];
  readonly selectedKey: RegionKey;
  readonly onSelectKey: (key: RegionKey) => void;
  readonly onSettingsClick: () => void;
  readonly onAddRegion: () => void;
}

/**
 * Counts the main region too, so up to 11 further ones can be added. At 12 the add button is left
 * out, not disabled.
 */
const mostRegions = 12;

/** One tab for each range of pages that has headers and footers of its own. */
export function HeaderFooterRegionTabs(props: HeaderFooterRegionTabsProps) {
  const { regions, selectedKey, onSelectKey, onSettingsClick, onAddRegion } = props;
  return (
    <div className="region-tabs" role="tablist" aria-label="Pages" aria-orientation="vertical">
      {regions.map(({ pageStart, pageEnd }, index) => {
        // Further regions are keyed by their index without the main one: of three regions the keys
        // are "main", 0 and 1.
        const key = index === 0 ? "main" : index - 1;
        const isSelected = key === selectedKey;
        // A start or end that is unset or 0 means open: `{}` reads "1-End", and `{ pageStart: 3,
        // pageEnd: 0 }` reads "3-End".
        const range = `${pageStart || 1}-${pageEnd || "End"}`;
        return (
          <div key={key} className={classNames("region-tab", isSelected && "selected")}>
            <button
              type="button"
              role="tab"
              aria-selected={isSelected}
              aria-label={`Pages ${range}`}
              onClick={() => onSelectKey(key)}
            >
              {range}
            </button>
            {isSelected && (
              <button
                type="button"
                className="region-settings"
                title="Header/Footer Settings"
                aria-label="Header/Footer Settings"
                onClick={onSettingsClick}
              >
                <Icon name="settings" size={12} />
              </button>
            )}
          </div>
        );
      })}
      {regions.length < mostRegions && (
        <button
          type="button"
          className="region-add"
          title="Other headers and footers for some of the pages"
          aria-label="Add headers and footers for some of the pages"
          onClick={onAddRegion}
        >
          <Icon name="add" size={12} />
        </button>
      )}
    </div>
  );
}
