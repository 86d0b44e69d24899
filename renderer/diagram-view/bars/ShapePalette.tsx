/*
 * Draws a palette as a menu of rows of icon buttons and supplies the icons that the bar's buttons
 * share. Entries whose type can't be drawn are filtered out first, and the numbers are then given
 * to what is left. A press hands the chosen entry to the caller, which decides what to insert.
 */
import type { ReactNode } from "react";
import { compositeShapeRegistry } from "../../diagram/entities/compositeShapeRegistry.ts";
import { walkPalette } from "../../ui/controls/optionKeys.ts";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import type { LineKind } from "../insertion/newEntities.ts";
import type { Palette, PaletteEntry } from "./shapePalettes.ts";

interface ShapePaletteProps {
  readonly palette: Palette;
  readonly onChoose: (entry: PaletteEntry) => void;
}

/** All shapes of a palette, in its rows, with the numbers that choose them while Alt is held. */
export const ShapePalette = ({ onChoose, palette }: ShapePaletteProps): ReactNode => {
  // With numbersRows a digit picks a row and a second one a shape within it. Otherwise digits run
  // through all rows: with every shape known, "Scatter Plot" follows three others and gets 4, "Bar
  // Plot" is the tenth and gets 0, and "Surface 3d" gets none.
  const { hasCaptions, numbersRows, separators } = palette;
  // Rows are filtered inside but never removed, so the index still fits the separators when a row
  // becomes empty.
  const rows = palette.rows.map((row) => row.filter(isKnown));
  // Holds the same entry objects as the rows, on which the indexOf and the tabIndex comparison
  // rely. Only the first shape can be reached by Tab.
  const shapes = rows.flat();
  return (
    <div
      className={classNames("shape-palette", hasCaptions && "with-captions")}
      role="menu"
      aria-label={palette.title}
      onKeyDown={walkPalette}
    >
      {rows.map((row, index) => (
        <div
          key={row[0]?.label}
          className="palette-row"
          data-hotkey={numbersRows ? toHotkey(index) : undefined}
        >
          {separators?.[index] !== undefined && <header>{separators[index]}</header>}
          {row.map((entry) => (
            <button
              key={entry.type + (entry.variant ?? entry.sides ?? "")}
              type="button"
              role="menuitem"
              data-hotkey={toHotkey((numbersRows ? row : shapes).indexOf(entry))}
              title={entry.label}
              aria-label={entry.label}
              tabIndex={entry === shapes[0] ? 0 : -1}
              {...pressOrKey(false, () => onChoose(entry))}
            >
              {getPaletteIcon(entry)}
              {hasCaptions && <span>{entry.label}</span>}
            </button>
          ))}
        </div>
      ))}
    </div>
  );
};

/** There are ten digits; 0 is the last of them. */
const toHotkey = (index: number): string | undefined =>
  index < 10 ? String((index + 1) % 10) : undefined;

/** A shape comes with the part of the program that draws it. */
const isKnown = ({ type }: PaletteEntry): boolean =>
  type in linePictures || compositeShapeRegistry.hasType(type);

export const hasShapes = ({ rows }: Palette): boolean => rows.flat().some(isKnown);

/**
 * Lines have a built-in picture; other types ask their registered management for the icon of the
 * variant. A polygon's number of sides is added from six up, so a hexagon shows 6 and a pentagon
 * none.
 */
export function getPaletteIcon({ sides, type, variant }: PaletteEntry): ReactNode {
  const line = linePictures[type as LineKind];
  if (line) return drawBarIcon(line);
  const management = compositeShapeRegistry.getCompositeShapeManagementFromType(type);
  return (
    <>
      {management.getIcon(variant).component}
      {sides && sides > 5 && <small>{sides}</small>}
    </>
  );
}

export const drawBarIcon = (path: string): ReactNode => (
  <svg className="bar-icon" viewBox="0 0 20 20" width="20" height="20" aria-hidden="true">
    <path d={path} />
  </svg>
);

/**
 * The keys also decide in isKnown which types need no registration. The paths are drawn for the 20
 * by 20 box of drawBarIcon.
 */
const linePictures: Readonly<Record<LineKind, string>> = {
  "straight-no-head": "M3 16L17 4",
  "cubic-no-head": "M3 15C9 15 11 5 17 5",
  straight: "M3 16L17 4M11 4.5L17 4L15.5 9.8",
  cubic: "M3 15C9 15 11 5 17 5M12.5 2L17 5L12.5 8",
  polygon: "M10 3L17.5 9L14 17H5.5L2.5 9Z",
  "polygon-curve": "M4 6C8 0 17 3 16 9S13 18 8 16S1 11 4 6Z",
};
