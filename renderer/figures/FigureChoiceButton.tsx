import {
  type KeyboardEvent,
  memo,
  type ReactNode,
  type RefObject,
  useEffect,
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
        viewBox="0 0 320 220"
        className="scientific-figure-thumbnail"
        aria-hidden="true"
        focusable="false"
      >
        {isNear && (
          <ScientificFigureDrawing
            shape={getThumbnailShape(key)}
            pageSettings={pageSettings}
            style={thumbnailStyle}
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

/** Drawn at a quarter of its size */
const thumbnailStyle = { strokeWidth: 4 };

const getThumbnailShape = (figure: string): FigureShape => ({
  id: `dp-library-${figure}`,
  type: "scientific-figure",
  data: { p1: { x: 0, y: 0 }, p2: { x: 320, y: 220 }, figure, showLabels: false },
});
