/*
 * Renders the toolbar from which labels, shapes, pictures and scientific figures are put into the
 * selected diagram. One set of props feeds two layouts: the full view lays the palettes out as
 * collapsible sections, and the normal bar shows one button per palette that opens it on demand.
 * Which items appear depends on the shape types registered at the time of rendering and on the
 * callbacks given. Nothing is inserted here: a press only calls back to the owner with a kind or a
 * palette entry. The open sections are remembered in a set shared by the whole module, so they
 * outlive any single bar.
 */
import { type ReactNode, type RefObject, useState } from "react";
import { compositeShapeRegistry } from "../../diagram/entities/compositeShapeRegistry.ts";
import { CoveredSettings } from "../../fields/CoveredSettings.tsx";
import { CollapsibleView } from "../../ui/controls/CollapsibleView.tsx";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import "../elements.ts";
import "./diagramItemsBar.css";
import type { LabelKind } from "../insertion/newEntities.ts";
import { type FigureInsertion, ScientificFiguresButton } from "./ScientificFiguresButton.tsx";
import { drawBarIcon, hasShapes, ShapePalette } from "./ShapePalette.tsx";
import { ShapePaletteItem } from "./ShapePaletteItem.tsx";
import { linePalette, type PaletteEntry, shapePalettes } from "./shapePalettes.ts";

/** What the items do. */
export interface DiagramItemActions {
  /**
   * Only requests the mode; whether it is on comes back through freeDrawingSelected, which marks
   * the button.
   */
  readonly onRequestFreeDrawing: () => void;
  /** Nothing where no pictures can be stored. */
  readonly onRequestImage: (() => void) | undefined;
  readonly onInsertLabel: (kind: LabelKind) => void;
  /**
   * Gets the whole entry, not just its type, because entries of one type can differ in variant or
   * sides.
   */
  readonly onInsert: (entry: PaletteEntry) => void;
  readonly figureInsertion: FigureInsertion;
}

/**
 * The item groups below receive all of these props by spreading and pick what they need, so a new
 * action needs no extra wiring in the two layouts.
 */
interface DiagramItemsBarProps extends DiagramItemActions {
  /** In the full view all palettes are open, one below the other. */
  readonly isFullView: boolean;
  /**
   * Covers all items through CoveredSettings, and is also handed to the figures button, which sets
   * its own disabled attribute.
   */
  readonly isDisabled: boolean;
  readonly freeDrawingSelected: boolean;
  /**
   * Filled only while the normal bar is shown; the full view doesn't attach it, so a reader has to
   * expect null.
   */
  readonly barRef: RefObject<HTMLElement | null>;
}

/** What can be put into the selected diagram. */
export function DiagramItemsBar(props: DiagramItemsBarProps): ReactNode {
  const { barRef, isDisabled, isFullView, onInsert } = props;
  // A palette without a single known shape is dropped, so no empty section or dead button appears.
  // The lines always remain, as their pictures are built in. Their place at the front matches
  // their number 3, before 4 to 7 of the others.
  const palettes = [linePalette, ...shapePalettes].filter(hasShapes);
  return (
    <diagram-bar-region>
      <diagram-bar
        // It is too long for numbers.
        ref={isFullView ? undefined : barRef}
        role="toolbar"
        aria-label="Draw"
        className={classNames(isFullView && "full-view")}
      >
        <CoveredSettings isCovered={isDisabled}>
          {isFullView ? (
            <>
              <Section title="General">
                <LabelItems {...props} />
                <FiguresItem {...props} />
              </Section>
              {palettes.map((palette) => (
                <Section key={palette.title} title={palette.title}>
                  <ShapePalette palette={palette} onChoose={onInsert} />
                </Section>
              ))}
              <Section title="Image, Free Drawing">
                <PictureItems {...props} />
              </Section>
            </>
          ) : (
            <>
              <LabelItems {...props} />
              {palettes.map((palette) => (
                <ShapePaletteItem key={palette.title} palette={palette} onChoose={onInsert} />
              ))}
              <PictureItems {...props} />
              <FiguresItem {...props} />
            </>
          )}
        </CoveredSettings>
      </diagram-bar>
    </diagram-bar-region>
  );
}

/**
 * The numbers of the bar have to stay distinct across files: 1 and 2 are here, 3 to 7 belong to
 * the palettes and 8 and 9 to the pictures. The text box has no number, since it exists only in
 * the full view.
 */
const LabelItems = ({ isFullView, onInsertLabel }: DiagramItemsBarProps): ReactNode => (
  <>
    <BarItem
      title="Formula"
      hotkey="1"
      className="text-field role-diagram-fx"
      onPress={() => onInsertLabel("math")}
    >
      fx
    </BarItem>
    <BarItem
      title="Text"
      hotkey="2"
      className="role-diagram-text"
      onPress={() => onInsertLabel("text")}
    >
      Text
    </BarItem>
    {isFullView && (
      <BarItem
        title="Text Box"
        className="role-diagram-text-bounding"
        onPress={() => onInsertLabel("text-box")}
      >
        <span>Text</span>
      </BarItem>
    )}
  </>
);

/**
 * Each item stands on its own condition: the image needs a callback, free drawing needs its
 * registered shape type. Either can therefore be missing without moving the other's number.
 */
const PictureItems = ({
  freeDrawingSelected,
  onRequestFreeDrawing,
  onRequestImage,
}: DiagramItemsBarProps): ReactNode => (
  <>
    {onRequestImage && (
      <BarItem title="Image" hotkey="8" onPress={onRequestImage}>
        {drawBarIcon("M2.5 4h15v12h-15zM3 14l4-4.5 3.5 3.5 2.5-2.5 4 4.5M13 7.3v.01")}
      </BarItem>
    )}
    {compositeShapeRegistry.hasType("free-drawing") && (
      <BarItem
        title="Free Drawing"
        hotkey="9"
        className={freeDrawingSelected ? "selected" : undefined}
        onPress={onRequestFreeDrawing}
      >
        {drawBarIcon("M3 17l.8-3.8L14 3l3 3L6.8 16.2zM12 5l3 3")}
      </BarItem>
    )}
  </>
);

/**
 * Yields false when the type isn't registered, which React renders as nothing.
 */
const FiguresItem = ({ figureInsertion, isDisabled }: DiagramItemsBarProps): ReactNode =>
  compositeShapeRegistry.hasType("scientific-figure") && (
    <ScientificFiguresButton insertion={figureInsertion} isDisabled={isDisabled} />
  );

/** As the user has left them, for the next full view too. */
const expandedSections = new Set(["General", "Lines, Polygons", "Document Shapes, Flow Chart"]);

/**
 * The title is both the heading and the key under which the open state is remembered. The preset
 * names have to equal the palette titles exactly; a renamed palette would start collapsed.
 */
function Section({ children, title }: { readonly title: string; readonly children: ReactNode }) {
  // The function form reads the set only when the section is mounted. Later changes to the set by
  // another mounted section of the same title don't reach this one.
  const [isExpanded, setExpanded] = useState(() => expandedSections.has(title));
  const change = (expanded: boolean) => {
    // Changing the set doesn't redraw anything, and the state is lost on unmounting, so both are
    // updated: the set for the next mount, the state for this one.
    if (expanded) expandedSections.add(title);
    else expandedSections.delete(title);
    setExpanded(expanded);
  };
  return (
    <CollapsibleView
      title={title}
      expanded={isExpanded}
      onExpandedChange={change}
      content={<div className="bar-section">{children}</div>}
    />
  );
}

interface BarItemProps {
  readonly title: string;
  /** The number that presses it while Alt is held. */
  readonly hotkey?: string;
  readonly className?: string | undefined;
  readonly children: ReactNode;
  readonly onPress: () => void;
}

/**
 * The title doubles as the accessible name, because the content may be a bare icon or a short sign
 * such as "fx". Without a hotkey the data attribute is left out altogether.
 */
const BarItem = ({ children, className, hotkey, onPress, title }: BarItemProps): ReactNode => (
  <button
    type="button"
    className={classNames("items-bar-item hotkey-numbering-item", className)}
    data-hotkey={hotkey}
    title={title}
    aria-label={title}
    {...pressOrKey(false, onPress)}
  >
    {children}
  </button>
);
