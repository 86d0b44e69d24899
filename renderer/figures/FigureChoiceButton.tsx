/*
 * Shows one figure as a button with a small drawing, its name and its field. The drawing is left
 * out until the button comes near the visible area. Mounting it then triggers a measurement, and
 * the measured box becomes the `viewBox`, so that parts outside the usual box still show. Clicks
 * and key presses go to the owner together with the figure's key, and a button is in the Tab order
 * while it is selected.
 */
import {
  type KeyboardEvent,
  memo,
  type ReactNode,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import type { PageSettings } from "../model/types.ts";
import { Button } from "../ui/Button.tsx";
import type { TemplateHead } from "./drawingTemplateRegistry.ts";
import { ScientificFigureDrawing } from "./ScientificFigureDrawing.tsx";
import type { FigureShape } from "./types.ts";

interface FigureChoiceButtonProps {
  readonly figure: TemplateHead;
  readonly selected: boolean;
  readonly pageSettings: PageSettings | undefined;
  readonly onSelect: (key: string) => void;
  readonly onNavigate: (key: string, event: KeyboardEvent<HTMLElement>) => void;
}

/** A template of the library, as it looks with its own values. */
export const FigureChoiceButton = memo(function FigureChoiceButton({
  figure,
  onNavigate,
  onSelect,
  pageSettings,
  selected,
}: FigureChoiceButtonProps): ReactNode {
  const { field, key, name } = figure;
  const paper = useRef<SVGSVGElement>(null);
  const isNear = useIsNear(paper);
  const frame = useFrame(paper, isNear);
  return (
    <Button
      className="scientific-figure-choice"
      data-figure={key}
      aria-label={name}
      aria-pressed={selected}
      tabIndex={selected ? 0 : -1}
      onClick={() => onSelect(key)}
      onKeyDown={(event) => onNavigate(key, event)}
    >
      <svg
        ref={paper}
        viewBox={`${frame.x} ${frame.y} ${frame.width} ${frame.height}`}
        className="scientific-figure-thumbnail"
        aria-hidden="true"
        focusable="false"
      >
        {isNear && (
          <ScientificFigureDrawing
            shape={getThumbnailShape(key)}
            pageSettings={pageSettings}
            // As wide as a line of 1 px once it is as small as a thumbnail
            style={{ strokeWidth: frame.width / 80 }}
          />
        )}
      </svg>
      <strong>{name}</strong>
      <small>{field}</small>
    </Button>
  );
});

/** From when it first comes near the window: all figures at once would keep the dialog waiting. */
function useIsNear(element: RefObject<Element | null>): boolean {
  const [isNear, setNear] = useState(false);
  useEffect(() => {
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry?.isIntersecting) return;
        // This never goes back to false: the observer stops here, so a drawing once made stays
        // when the button scrolls away.
        setNear(true);
        observer.disconnect();
      },
      { scrollMargin: "300px" } as IntersectionObserverInit,
    );
    if (element.current) observer.observe(element.current);
    return () => observer.disconnect();
  }, [element]);
  return isNear;
}

/**
 * The same box as `p1` and `p2` span in `getThumbnailShape`; the two have to change together.
 */
const usualFrame = { x: 0, y: 0, width: 320, height: 220 };

/** Some figures reach beyond their box, since their parts move apart to have room for their names. */
function useFrame(paper: RefObject<SVGSVGElement | null>, isDrawn: boolean): typeof usualFrame {
  const [frame, setFrame] = useState(usualFrame);
  // A layout effect, so that the wider frame is set before the browser paints the new drawing.
  useLayoutEffect(() => {
    if (!isDrawn || !paper.current) return;
    const { height, width, x, y } = paper.current.getBBox();
    // The frame can grow but not shrink. A drawing from x = -20 to 350 gives left -24 and right
    // 354, so a width of 378; one within the box keeps 0 and 320.
    const [left, top] = [Math.min(0, x - 4), Math.min(0, y - 4)];
    const right = Math.max(usualFrame.width, x + width + 4);
    const bottom = Math.max(usualFrame.height, y + height + 4);
    setFrame({ x: left, y: top, width: right - left, height: bottom - top });
  }, [isDrawn, paper]);
  return frame;
}

const getThumbnailShape = (figure: string): FigureShape => ({
  id: `dp-library-${figure}`,
  type: "scientific-figure",
  data: { p1: { x: 0, y: 0 }, p2: { x: 320, y: 220 }, figure, showLabels: false },
});
