import { type KeyboardEvent, memo, type ReactNode } from "react";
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
      <svg
        viewBox="0 0 320 220"
        className="scientific-figure-thumbnail"
        aria-hidden="true"
        focusable="false"
      >
        <ScientificFigureDrawing
          shape={getThumbnailShape(key)}
          pageSettings={pageSettings}
          style={thumbnailStyle}
        />
      </svg>
      <strong>{name}</strong>
      <small>{field}</small>
    </Button>
  );
});

/** Drawn at a quarter of its size */
const thumbnailStyle = { strokeWidth: 4 };

const getThumbnailShape = (figure: string): FigureShape => ({
  id: `dp-library-${figure}`,
  type: "scientific-figure",
  data: { p1: { x: 0, y: 0 }, p2: { x: 320, y: 220 }, figure, showLabels: false },
});
