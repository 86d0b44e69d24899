import { type KeyboardEvent, memo, type ReactNode, useEffect, useRef, useState } from "react";
import type { PageSettings } from "../model/types.ts";
import { Button } from "../ui/Button.tsx";
import { ScientificFigureDrawing } from "./ScientificFigureDrawing.tsx";
import type { DrawingTemplate, FigureShape } from "./types.ts";

interface FigureChoiceButtonProps {
  readonly figure: DrawingTemplate;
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
      <FigureThumbnail figure={key} pageSettings={pageSettings} />
      <strong>{name}</strong>
      <small>{field}</small>
    </Button>
  );
});

interface FigureThumbnailProps {
  readonly figure: string;
  readonly pageSettings: PageSettings | undefined;
}

/** Each of hundreds takes milliseconds, so it is drawn when it comes near the list's window. */
function FigureThumbnail({ figure, pageSettings }: FigureThumbnailProps): ReactNode {
  const svg = useRef<SVGSVGElement>(null);
  const [isNear, setIsNear] = useState(false);

  useEffect(() => {
    if (!svg.current) return;
    const observer = new IntersectionObserver(
      (entries) => {
        if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
        setIsNear(true);
        observer.disconnect();
      },
      { root: svg.current.closest(".scientific-figure-choices"), rootMargin: "400px" },
    );
    observer.observe(svg.current);
    return () => observer.disconnect();
  }, []);

  return (
    <svg
      ref={svg}
      viewBox="0 0 320 220"
      className="scientific-figure-thumbnail"
      aria-hidden="true"
      focusable="false"
    >
      {isNear && (
        <ScientificFigureDrawing
          shape={getThumbnailShape(figure)}
          pageSettings={pageSettings}
          style={thumbnailStyle}
        />
      )}
    </svg>
  );
}

/** Drawn at a quarter of its size */
const thumbnailStyle = { strokeWidth: 4 };

const getThumbnailShape = (figure: string): FigureShape => ({
  id: `dp-library-${figure}`,
  type: "scientific-figure",
  data: { p1: { x: 0, y: 0 }, p2: { x: 320, y: 220 }, figure, showLabels: false },
});
