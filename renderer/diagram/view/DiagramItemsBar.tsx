/*
 * Draws the toolbar from which labels, lines, palette shapes, free drawings and scientific figures
 * are put into a diagram. It keeps no state and creates no entities: a press calls the matching
 * callback, with the kind where there are several, and the owner does the rest. Its own items act
 * on mouse down instead of click, so the editor keeps the focus. Free drawing and figures depend
 * on what compositeShapeRegistry has registered.
 */
import type { MouseEvent, ReactNode } from "react";
import { classNames } from "../../ui/classNames.ts";
import { compositeShapeRegistry } from "../compositeShapeRegistry.ts";
import "./elements.ts";
import "./diagramItemsBar.css";
import type { LabelKind, LineKind } from "./newEntities.ts";
import { type FigureInsertion, ScientificFiguresButton } from "./ScientificFiguresButton.tsx";
import { ShapePaletteItem } from "./ShapePaletteItem.tsx";
import { type PaletteEntry, shapePalettes } from "./shapePalettes.ts";

export interface DiagramItemsBarProps {
  /**
   * Lays a disabled-layer into the bar as its last child. The bar's own buttons don't get a
   * disabled attribute.
   */
  readonly isDisabled: boolean;
  readonly freeDrawingSelected: boolean;
  readonly onRequestFreeDrawing: () => void;
  readonly onInsertLabel: (kind: LabelKind) => void;
  readonly onInsertLine: (kind: LineKind) => void;
  readonly onInsertShape: (entry: PaletteEntry) => void;
  readonly figureInsertion: FigureInsertion;
}

/**
 * The path is drawn in a box of 20 by 20. Screen readers skip the icon, as the button around it
 * carries the name.
 */
const draw = (path: string): ReactNode => (
  <svg viewBox="0 0 20 20" width="20" height="20" aria-hidden="true">
    <path d={path} />
  </svg>
);

/**
 * Each entry holds kind, title and icon. The kind is also the React key, so it may occur just once
 * in the list.
 */
const lines: readonly (readonly [LineKind, string, ReactNode])[] = [
  ["straight-no-head", "Line", draw("M3 16L17 4")],
  ["cubic-no-head", "Curve", draw("M3 15C9 15 11 5 17 5")],
  ["straight", "Arrow", draw("M3 16L17 4M11 4.5L17 4L15.5 9.8")],
  ["cubic", "Curved Arrow", draw("M3 15C9 15 11 5 17 5M12.5 2L17 5L12.5 8")],
  ["polygon", "Polygon", draw("M10 3L17.5 9L14 17H5.5L2.5 9Z")],
  ["polygon-curve", "Curved Polygon", draw("M4 6C8 0 17 3 16 9S13 18 8 16S1 11 4 6Z")],
];

const pencil = draw("M3 17l.8-3.8L14 3l3 3L6.8 16.2zM12 5l3 3");

/** What can be put into the selected diagram. */
export function DiagramItemsBar(props: DiagramItemsBarProps): ReactNode {
  // The registry is asked anew at each render, so a type registered later shows up with the next
  // render and not before.
  const { freeDrawingSelected, isDisabled, onInsertLabel, onInsertLine } = props;
  return (
    <diagram-bar-region>
      <diagram-bar role="toolbar" aria-label="Draw">
        <BarItem
          title="Formula"
          className="text-field role-diagram-fx"
          onPress={() => onInsertLabel("math")}
        >
          fx
        </BarItem>
        <BarItem title="Text" className="role-diagram-text" onPress={() => onInsertLabel("text")}>
          Text
        </BarItem>
        <BarItem
          title="Text Box"
          className="role-diagram-text-bounding"
          onPress={() => onInsertLabel("text-box")}
        >
          <span>Text</span>
        </BarItem>
        {lines.map(([kind, title, icon]) => (
          <BarItem key={kind} title={title} onPress={() => onInsertLine(kind)}>
            {icon}
          </BarItem>
        ))}
        {shapePalettes.map((palette) => (
          <ShapePaletteItem
            key={palette.title}
            palette={palette}
            onInsertShape={props.onInsertShape}
          />
        ))}
        {compositeShapeRegistry.hasType("free-drawing") && (
          <BarItem
            title="Free Drawing"
            className={freeDrawingSelected ? "selected" : undefined}
            onPress={props.onRequestFreeDrawing}
          >
            {pencil}
          </BarItem>
        )}
        {compositeShapeRegistry.hasType("scientific-figure") && (
          <ScientificFiguresButton insertion={props.figureInsertion} isDisabled={isDisabled} />
        )}
        {isDisabled && <disabled-layer />}
      </diagram-bar>
    </diagram-bar-region>
  );
}

interface BarItemProps {
  readonly title: string;
  readonly className?: string | undefined;
  readonly children: ReactNode;
  readonly onPress: () => void;
}

function BarItem({ children, className, onPress, title }: BarItemProps): ReactNode {
  // Acts before the browser would take the focus from the editor.
  const press = (event: MouseEvent) => {
    // Both calls come before the test of the button, so a right or middle press doesn't move the
    // focus either, though it inserts nothing.
    event.preventDefault();
    event.stopPropagation();
    if (event.button === 0) onPress();
  };
  // The title is given twice, as tooltip and as accessible name, because some items hold nothing
  // but an icon. A tabIndex of -1 takes the button out of the tab order.
  return (
    <button
      type="button"
      className={classNames("items-bar-item hotkey-numbering-item", className)}
      title={title}
      aria-label={title}
      tabIndex={-1}
      onMouseDown={press}
    >
      {children}
    </button>
  );
}
