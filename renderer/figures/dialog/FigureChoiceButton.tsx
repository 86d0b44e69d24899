import {
  type KeyboardEvent,
  memo,
  type ReactNode,
  type RefObject,
  startTransition,
  useEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { geometry } from "../../model/geometry/geometry.ts";
import type { PageSettings } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { ScientificFigureDrawing } from "../ScientificFigureDrawing.tsx";
import { showFigureGeometry } from "../showFigureGeometry.ts";
import type { TemplateHead } from "../templates/drawingTemplateRegistry.ts";
import type { FigureGeometry, FigureShape } from "../types.ts";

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
  const shape = useMemo(() => getThumbnailShape(key), [key]);
  const frame = useMemo(
    () => (isNear ? getFrame(showFigureGeometry(shape, pageSettings)) : usualFrame),
    [isNear, shape, pageSettings],
  );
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
            shape={shape}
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

/**
 * From when it first comes near the window: all figures at once would keep the dialog waiting. As a
 * transition, since figures are read and computed one by one then, and scrolling goes on meanwhile.
 */
function useIsNear(element: RefObject<Element | null>): boolean {
  const [isNear, setNear] = useState(false);
  useEffect(() => {
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry?.isIntersecting) return;
        startTransition(() => setNear(true));
        observer.disconnect();
      },
      { scrollMargin: "300px" } as IntersectionObserverInit,
    );
    if (element.current) observer.observe(element.current);
    return () => observer.disconnect();
  }, [element]);
  return isNear;
}

const usualFrame = { x: 0, y: 0, width: 320, height: 220 };

/** Some figures reach beyond their box, since their parts move apart to have room for their names. */
function getFrame({ paths }: FigureGeometry): typeof usualFrame {
  const { p1, p2 } = geometry.genericLinesBbox(paths.flatMap(({ lines }) => lines));
  const [x, y] = [Math.min(0, p1.x - 4), Math.min(0, p1.y - 4)];
  const right = Math.max(usualFrame.width, p2.x + 4);
  const bottom = Math.max(usualFrame.height, p2.y + 4);
  return { x, y, width: right - x, height: bottom - y };
}

const getThumbnailShape = (figure: string): FigureShape => ({
  id: `dp-library-${figure}`,
  type: "scientific-figure",
  data: { p1: { x: 0, y: 0 }, p2: { x: 320, y: 220 }, figure, showLabels: false },
});
