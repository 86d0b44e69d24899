import type { ReactElement } from "react";
import type { SymbolInfo } from "../symbols/types.ts";

/** Says below the list what the selected entry is and how it can be typed. */
export function SymbolDescriptionLine({
  item,
  showLatex,
}: {
  readonly item: SymbolInfo;
  /** Where the list shows no names. */
  readonly showLatex?: boolean;
}): ReactElement | null {
  const { description, hasExpanded, shortcut } = item;
  if (!description && !hasExpanded && !shortcut) return null;
  return (
    <div className="symbol-description">
      {hasExpanded && (
        <>
          Press <kbd>Shift</kbd> to expand boxes
        </>
      )}
      {shortcut && (
        <>
          {hasExpanded && ","} Shortcut <kbd>{shortcut.char}</kbd>
        </>
      )}
      {description && (hasExpanded || shortcut) && ", "}
      {showLatex && `Name: ${item.names[0]}, `}
      {description}
    </div>
  );
}
