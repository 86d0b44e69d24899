/*
 * Draws a palette of buttons, one for each border preset, and passes the preset of the pressed
 * button to `onAction`. Every icon shows the whole two-by-two table in the `grid` class, with the
 * preset's own lines drawn over it in the text colour. It holds no state: what a preset does to
 * cells is left to the caller.
 */
import type { BorderPreset } from "../../model/tables/tableBorders.ts";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import "./BorderPresetGrid.css";

interface BorderPresetGridProps {
  readonly onAction: (preset: BorderPreset) => void;
}

/**
 * Each piece starts with an absolute `M`, so pieces can be joined without a separator and still
 * draw separate lines.
 */
const [frame, row, column] = ["M1.5 1.5h13v13h-13z", "M1.5 8h13", "M8 1.5v13"];

/** The lines that each preset draws in a table of two rows and columns. */
const rows: readonly (readonly (readonly [preset: BorderPreset, lines: string])[])[] = [
  [
    ["full", `${frame}${row}${column}`],
    ["inside", `${row}${column}`],
    ["outside", `${frame}`],
  ],
  [
    ["top", "M1.5 1.5h13"],
    ["middle", `${row}`],
    ["bottom", "M1.5 14.5h13"],
  ],
  [
    ["left", "M1.5 1.5v13"],
    ["center", `${column}`],
    ["right", "M14.5 1.5v13"],
  ],
  [["none", ""]],
];

export function BorderPresetGrid({ onAction }: BorderPresetGridProps) {
  return (
    <div className="border-presets">
      {rows.flat().map(([preset, lines]) => (
        <button
          key={preset}
          type="button"
          title={`Borders: ${preset}`}
          {...pressOrKey(false, () => onAction(preset))}
        >
          <svg width="16" height="16" viewBox="0 0 16 16" fill="none" aria-hidden="true">
            <path d={`${frame}${row}${column}`} className="grid" />
            <path d={lines} stroke="currentColor" strokeWidth="1.4" />
          </svg>
        </button>
      ))}
    </div>
  );
}
